/*
 * Builds a world of small guild tables and seats the player in one guild as its master, so that
 * guild tests start from known prices, levels and points. The constructor loads the tables first,
 * hands the two managers to the player, names the player, registers the guild and then calls
 * joinAs. Membership has two sides, the player's own and the manager's list, and joinAs sets both
 * with the same position. Derived tests add further members through member and add, and read the
 * result from guild.
 */
#pragma once

#include "GrowthWorld.h"
#include "player/CEventMgr.h"
#include "player/CGuildMgr.h"

// A player of level 10 who leads a guild of small numbers.
class GuildWorld : public GrowthWorld {
protected:
    static constexpr std::int64_t kSelf = 100;
    static constexpr std::int64_t kGuild = 7;

    GuildWorld()
    {
        // The level ranges adjoin without a gap: 999 still belongs to level 1 and 1000 begins
        // level 2. VIP level 0 has no extras, while level 1, at 100 charged crystals, carries them
        // all.
        enter({
            {"guild_emblem.xml", emblems()},
            {"guild_reinforcement.xml",
                "<root><r ucType='0' siNeedGuildPoint='300' ucGrowValue1='10'/>"
                "<r ucType='1' siNeedGuildPoint='300' ucGrowValue1='1' ucGrowValue2='2' ucGrowValue3='3'/></root>"},
            {"guild_level.xml",
                "<root><l ssLevel='1' siEndExp='999'/><l ssLevel='2' siStartExp='1000' siEndExp='1999'/>"
                "<l ssLevel='3' siStartExp='2000' siEndExp='2999'/></root>"},
            {"guild_bless.xml",
                "<root><b ssRewardStaminaValue='10'/>"
                "<b ucFeePointType='4' ssFeePointValue='500' ssRewardStaminaValue='20'/>"
                "<b ucFeePointType='3' ssFeePointValue='50' ssRewardStaminaValue='60'/></root>"},
            {"raidmap_link_info.xml", raidSpots()},
            {"vip_info.xml",
                "<VIPINFO><v ucVIPLevel='0' cstrEngScriptName='a' slChargeCrystalCount='0'/>"
                "<v ucVIPLevel='1' cstrEngScriptName='b' slChargeCrystalCount='100' ucGuildMercenaryIncreaseCount='1'"
                " ucGuildBlessCount='2' ucIsGuildCrystalBlessOpen='1' ucMysteryForestIncreaseCount='1'"
                " ucRestaurantFoodIncreaseCount='1'/></VIPINFO>"},
        });
        // The fixture owns both managers; the player is given their addresses.
        player.setEventMgr(&events);
        player.setGuildMgr(&guilds);
        // Number and nickname have to be set before joinAs, which copies the player's basic data
        // into the member row.
        player.profile.uniqueNumber = kSelf;
        player.SetNickName("Mina");

        ST_GuildData data;
        data.uniqueNumber = kGuild;
        data.level = 1;
        // 1000 points pay for three things at 300 and leave 100, too little for a fourth.
        data.guildPoint = 1000;
        data.joinLevel = 5;
        copyText(data.name, "Larks");
        EXPECT_TRUE(guilds.Register_Guild(data, {}));
        joinAs(GUILD_MASTER);
    }

    void joinAs(int position)
    {
        player.Guild_Join(kGuild, position);
        guilds.Init_GuildMember(kGuild);
        // The made-up name "m100" does not last: the next line replaces it with the player's real
        // data, leaving the position and the times.
        ST_GuildMember self = member(kSelf, position);
        self.player = player.GetPlayerBasic();
        EXPECT_TRUE(guilds.Register_GuildMember(kGuild, self, true));
    }

    // Member 5 is named "m5" and has just joined and just been online. A test that needs older
    // times must change the returned copy before it calls add.
    ST_GuildMember member(std::int64_t id, int position = GUILD_MEMBER, int level = 10) const
    {
        ST_GuildMember member;
        member.player.Set(id, ("m" + std::to_string(id)).c_str(), 1, 1, level);
        member.position = static_cast<std::uint8_t>(position);
        member.joinTime = member.lastConnectionTime = static_cast<std::int32_t>(now);
        return member;
    }

    // A failed ASSERT leaves add alone, not the test that called it.
    void add(const ST_GuildMember& member) { ASSERT_TRUE(guilds.Register_GuildMember(kGuild, member, true)); }

    // The guild must still be registered, because the result of the search is dereferenced at
    // once.
    CGuildCommon& guild() { return *guilds.FindGuild(kGuild); }

    CEventMgr events;
    CGuildMgr guilds;

private:
    // Emblem n0 of part n is the guild's for 300 guild points, n1 for 100 crystals, n2 for nothing.
    static std::string emblems()
    {
        // Parts count from 0 but the numbers start at 10: part 0 has emblems 10, 11 and 12, part 1
        // has 20, 21 and 22.
        std::string rows;
        for (int part = 0; part < kEmblemParts; ++part)
            for (int i = 0; i < 3; ++i)
                rows += "<e siEmblemUniqueNumber='" + std::to_string(10 * (part + 1) + i) + "' ucEmblemPartsType='"
                    + std::to_string(part) + "' "
                    + std::array{"ucEmblemPriceType='50' siEmblemPriceValue='300'",
                        "ucEmblemPriceType='3' siEmblemPriceValue='100'", ""}[i]
                    + "/>";
        return "<root>" + rows + "</root>";
    }

    static std::string raidSpots()
    {
        // Spot 2 asks for level 6 and spot 3 for level 9, so a level 10 player meets them all.
        // Opening the three costs 903 of the guild's 1000 points.
        std::string rows;
        for (int spot = 1; spot <= 3; ++spot)
            rows += "<map fileName='Kelda/data/map_700" + std::to_string(spot) + ".xml' spotID='" + std::to_string(spot)
                + "' enterPlayerMinLevel='" + std::to_string(3 * spot)
                + "' openGuildPoint='301' initGuildpoint='201'/>";
        return "<root>" + rows + "</root>";
    }
};
