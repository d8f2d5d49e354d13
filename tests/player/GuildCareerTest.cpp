#include "GuildWorld.h"
#include <random>

// Random weeks in guild, forest and kitchen of the sample world: whatever is refused must leave everything as it was.
class GuildCareer : public GuildWorld {
protected:
    template <class Record>
    static std::string bytes(const Record& record)
    {
        return {reinterpret_cast<const char*>(&record), sizeof(record)};
    }

    std::string everything()
    {
        std::string all;
        for (const auto& [item, count] : bag())
            all += std::to_string(item) + "x" + std::to_string(count) + " ";
        for (const std::int64_t amount : {player.purse.gameMoney, std::int64_t{player.purse.crystals},
                 std::int64_t{player.purse.stamina.stored}, std::int64_t{player.purse.forestStamina.stored},
                 player.guild.uniqueNumber, std::int64_t{player.guild.blessingsGiven}, std::int64_t{player.foodStamina},
                 std::int64_t{player.restaurantFood().GetRestaurantMakeFoodCount()}})
            all += std::to_string(amount) + " ";
        const CGuildCommon* own = guilds.FindGuild(player.guild.uniqueNumber);
        return own ? all + bytes(own->data()) + std::to_string(own->mercenaries().size()) : all;
    }

    int below(int limit) { return std::uniform_int_distribution(0, limit - 1)(random); }

    void begin(unsigned seed)
    {
        random.seed(seed);
        srand48(static_cast<long>(seed));
        player.init();
        player.SetDataVersion(2);
        player.profile.uniqueNumber = kSelf;
        player.SetNickName("Mina");
        player.purse.level = 20 + below(60);
        player.purse.gameMoney = below(20000000);
        player.purse.crystals = below(20000);
        player.purse.chargedCrystals = below(180000);
        for (int id = 4; id <= 6; ++id)
            own(id);
    }

    bool found()
    {
        ST_GuildData data;
        data.uniqueNumber = ++lastGuild;
        data.level = 1;
        data.joinLevel = 1;
        data.guildPoint = below(kGuildPointLimit);
        copyText(data.name, "Wrens");
        const int marks[] = {20001, 21003, 22004};
        for (int part = 0; part < kEmblemParts; ++part)
            data.emblems[part] = marks[part];
        if (!guilds.Guild_Create(player, data))
            return false;
        for (int id = 1; id <= 3; ++id) {
            EXPECT_TRUE(guilds.Register_GuildMember(lastGuild, member(id, GUILD_MEMBER, below(80) + 1), true));
            ST_GuildMercenaryData lent;
            lent.character = *player.GetCharacter(4);
            lent.registerTime = static_cast<std::int32_t>(now);
            EXPECT_TRUE(guilds.Register_GuildMercenaryData(lastGuild, id, lent));
        }
        return true;
    }

    bool step(int action)
    {
        CGuildCommon* own = guilds.FindGuild(player.guild.uniqueNumber);
        const int food = 1 + below(14);
        const int hero = 4 + below(3);
        const int spot = 1 + below(3);
        int amount = 0;
        switch (action) {
        case 0:
            return found();
        case 1:
            return guilds.Guild_KickOut(player, 1 + below(3));
        case 2:
            return guilds.Guild_Withdrawal(player);
        case 3:
            return guilds.Guild_Reinforcement(player, below(5));
        case 4:
            return guilds.Guild_Church_Bless(player, 1 + below(3), below(4));
        case 5:
            return guilds.Guild_Emblem_Change(
                player, {20001 + below(12), 21001 + below(16), 22001 + below(12) + 1000 * below(2)});
        case 6:
            return own && own->Can_Guild_Mercenary_Register(player, hero)
                && guilds.Guild_Mercenary_Register(player, hero, now);
        case 7:
            return guilds.Guild_MercenaryUse(player, 1 + below(3), 4, below(4));
        case 8:
            return own && own->Can_Guild_Mercenary_Reward_Receive(player, hero, now, amount)
                && guilds.Guild_Mercenary_Reward_Receive(player, hero, now, amount);
        case 9:
            return guilds.Guild_Raid_Map_Open(player, spot);
        case 10:
            return guilds.Guild_Raid_Use_Buff(player, player.guild.uniqueNumber, spot, below(6), 3600 * below(7));
        case 11:
            return own && own->Can_GuildWar_Stamina_Buy(player, own->data().warStaminaPurchases, amount)
                && own->GuildWar_Stamina_Buy(player, amount);
        case 12:
            return player.Quick_CookingStart_RestaurantFood(food);
        case 13:
            return player.RestaurantFood_RewardReceive(food, below(2) ? POINT_STAMINA : POINT_GAME_MONEY);
        case 14:
            return player.Revival_RestaurnatFood(food);
        case 15:
            return player.Init_RestaurantFood(food);
        default:
            return player.MysteriousForestStaminaCharge(amount);
        }
    }

    std::mt19937 random;
    std::int64_t lastGuild = 1000;
};

TEST_F(GuildCareer, ARefusalChangesNothing)
{
    useWorld();
    ASSERT_TRUE(CInfoMgr::GetInstance()->Req_Load(2));
    constexpr int actions = 17;
    std::array<int, actions> done{};
    for (unsigned seed = 1; seed <= 20; ++seed) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        begin(seed);
        for (int turn = 0; turn < 1000; ++turn) {
            now += below(7200);
            if (turn % 20 == 0)
                player.SCHEDULE_EACH_05_AM_A_DAY();
            player.grantUpToCap(POINT_ITEM, 1 + below(9), 1301 + below(30));
            const int action = below(actions);
            const std::string before = everything();
            if (step(action))
                ++done[static_cast<std::size_t>(action)];
            else
                ASSERT_EQ(everything(), before) << "action " << action;
            ASSERT_GE(player.purse.gameMoney, 0);
            ASSERT_GE(player.purse.crystals, 0);
            if (const CGuildCommon* own = guilds.FindGuild(player.guild.uniqueNumber)) {
                ASSERT_GE(own->GetGuildPoint(), 0);
                ASSERT_EQ(int{own->data().memberCount}, own->GetGuildMemberNum());
            }
        }
    }
    for (int action = 0; action < actions; ++action)
        EXPECT_GT(done[static_cast<std::size_t>(action)], 0) << "never succeeded: " << action;
}
