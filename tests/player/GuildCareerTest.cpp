/*
 * Plays twenty seeded random careers of 1000 turns around guilds, the restaurant, the forest and
 * the exchange. Each turn moves the clock and grants an item, then everything() writes the watched
 * state into a string and step() tries one random action. If it is refused, the string must come
 * out the same again. agree() also holds each check against the action it announces, so a check
 * that is too strict or too lax fails the test. At the end each kind of action must have succeeded
 * at least once.
 */
#include "GuildWorld.h"
#include "data/ExchangeInfoMgr.h"
#include <random>

// Random weeks in guilds, forest, kitchen and exchange of the sample world: whatever is refused must leave everything
// as it was.
class GuildCareer : public GuildWorld {
protected:
    // Copies the record's memory as it lies, padding included, so it suits plain records that are
    // compared with an earlier state of themselves.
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
        // A braced list in a for loop needs a single element type, hence the conversions to
        // std::int64_t.
        for (const std::int64_t amount : {player.purse.gameMoney, std::int64_t{player.purse.crystals},
                 std::int64_t{player.purse.stamina.stored}, std::int64_t{player.purse.forestStamina.stored},
                 player.guild.uniqueNumber, std::int64_t{player.guild.blessingsGiven}, std::int64_t{player.foodStamina},
                 std::int64_t{player.restaurantFood().GetRestaurantMakeFoodCount()}})
            all += std::to_string(amount) + " ";
        // Of the guilds only the player's own is watched: its whole data record and the number of
        // heroes lent to it. Without a guild the string ends with the player's values.
        const CGuildCommon* own = guilds.FindGuild(player.guild.uniqueNumber);
        return own ? all + bytes(own->data()) + std::to_string(own->mercenaries().size()) : all;
    }

    // Yields 0 to limit - 1; the limit must be at least 1.
    int below(int limit) { return std::uniform_int_distribution(0, limit - 1)(random); }

    // Starts a new player for the seed, but neither the clock nor lastGuild goes back, so time and
    // guild numbers run on from one career to the next.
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
        // These are the three heroes that step() draws from, and found() lends out a copy of hero
        // 4.
        for (int id = 4; id <= 6; ++id)
            own(id);
        guilds.Init_GuildMember(kGuild); // a guild that the player can join, not lead
        add(member(1, GUILD_MASTER));
    }

    // Founds a guild and, if that is allowed, fills it with members 1 to 3, each lending a copy of
    // the player's hero 4. step() picks its other member from the same three ids and hires hero 4,
    // so these actions have someone to work on.
    bool found()
    {
        ST_GuildData data;
        // Raised even if the founding is then refused, so a number is not tried twice.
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

    // What a check allows must succeed, and nothing else.
    template <class Rule>
    static bool agree(bool isAllowed, Rule&& rule)
    {
        // The check was evaluated as an argument, before this line, and so saw the state still
        // untouched. The action runs even when it was refused, to prove that it refuses too and
        // leaves everything as it was.
        const bool isDone = rule();
        EXPECT_EQ(isDone, isAllowed);
        return isDone;
    }

    bool exchange()
    {
        constexpr std::int64_t id = 3;
        ST_ExchangeInfo_Client offer;
        offer.id = id;
        offer.kind = 1;
        offer.materialCount = 1;
        offer.materials[0] = {POINT_ITEM, 10, 0};
        offers.SetExchangeInfo(id, offer);
        offers.SetExchangeCostInfo(id, {id, 1, {POINT_GAME_MONEY, 500, 0}});
        // The two stacks sum to the 10 pieces that the offer asks for, such as 4 and 6. With some
        // at 10 the second stack is empty, and both may draw the same id.
        const int some = 1 + below(10);
        player.selections.exchangeMaterials = {
            {POINT_ITEM, some, 1301 + below(30)}, {POINT_ITEM, 10 - some, 1301 + below(30)}};
        ST_Point cost;
        return player.Exchange(id, offers, cost, {ST_Point{POINT_CRYSTAL, 1, 0}}) == 1;
    }

    // Returns whether the action was done. The parameters are drawn before the switch, so that a
    // check and its action work with the same values.
    bool step(int action)
    {
        // Null while the player has no guild. The actions that call own test it first and then
        // count as refused.
        CGuildCommon* own = guilds.FindGuild(player.guild.uniqueNumber);
        const int food = 1 + below(14);
        const int hero = 4 + below(3);
        const int spot = 1 + below(3);
        const int other = 1 + below(3);
        const int kind = below(5);
        // Whole hours from 0 to 6.
        const int duration = 3600 * below(7);
        int amount = 0;
        std::int64_t money = 0;
        std::time_t start = 0;
        ItemPlan parts;
        CGuildCommon::EmblemPrices prices;
        // The third part comes from one of two ranges, 22001 to 22012 or 23001 to 23012.
        const EmblemIds emblems{20001 + below(12), 21001 + below(16), 22001 + below(12) + 1000 * below(2)};
        switch (action) {
        case 0:
            return found();
        case 1:
            return guilds.Guild_KickOut(player, other);
        case 2:
            return guilds.Guild_Withdrawal(player);
        case 3:
            return own && agree(own->Can_Guild_Reinforcement(player, kind, amount), [&] {
                return guilds.Guild_Reinforcement(player, kind);
            });
        case 4:
            return own && agree(own->Can_Guild_Church_Bless(player, other, kind, amount), [&] {
                return guilds.Guild_Church_Bless(player, other, kind);
            });
        case 5:
            return own && agree(own->Can_Guild_Emblem_Change(player, emblems, prices), [&] {
                return guilds.Guild_Emblem_Change(player, emblems);
            });
        case 6:
            // With the check placed before agree(true, ...), a refused action is not attempted at
            // all; only the promise of an allowed one is tested.
            return own && own->Can_Guild_Mercenary_Register(player, hero)
                && agree(true, [&] { return guilds.Guild_Mercenary_Register(player, hero, now); });
        case 7: {
            // Drawn once and kept, since a draw inside the call would give the check and the
            // action different values.
            const int use = below(3);
            return agree(guilds.Can_Guild_MercenaryUse(player, other, 4, use, amount),
                [&] { return guilds.Guild_MercenaryUse(player, other, 4, use); });
        }
        case 8:
            // The check fills amount, and the action is then given that same amount; && guarantees
            // this order.
            return own && own->Can_Guild_Mercenary_Reward_Receive(player, hero, now, amount)
                && agree(true, [&] { return guilds.Guild_Mercenary_Reward_Receive(player, hero, now, amount); });
        case 9:
            return own && agree(own->Can_Guild_RaidMap_Open(player, spot, now, amount) == 1, [&] {
                return guilds.Guild_Raid_Map_Open(player, spot);
            });
        case 10:
            return agree(guilds.Can_Guild_Raid_Use_Buff(player, spot, kind, duration) == 1,
                [&] { return guilds.Guild_Raid_Use_Buff(player, player.guild.uniqueNumber, spot, kind, duration); });
        case 11:
            return own && own->Can_GuildWar_Stamina_Buy(player, own->data().warStaminaPurchases, amount)
                && agree(true, [&] { return own->GuildWar_Stamina_Buy(player, amount); });
        case 12:
            return agree(player.Can_Quick_CookingStart_RestaurantFood(food, parts, money),
                [&] { return player.Quick_CookingStart_RestaurantFood(food); });
        case 13: {
            const int point = below(2) ? POINT_STAMINA : POINT_GAME_MONEY;
            return agree(player.Can_RestaurantFood_RewardReceive(food, point, amount),
                [&] { return player.RestaurantFood_RewardReceive(food, point); });
        }
        case 14:
            return agree(player.Can_Revival_RestaurnatFood(food, amount, start),
                [&] { return player.Revival_RestaurnatFood(food); });
        case 15:
            return agree(player.Can_Init_RestaurantFood(food), [&] { return player.Init_RestaurantFood(food); });
        case 16:
            // canPay() needs the amount that the first check has just filled in, so the two must
            // not change places.
            return agree(player.CanMysteriousForestStaminaCharge(amount) && player.canPay(POINT_CRYSTAL, amount),
                [&] { return player.MysteriousForestStaminaCharge(amount); });
        case 17:
            // Joining is also attempted by a player who already has a guild, and must then be
            // refused.
            return agree(
                !own && guild().Can_Guild_Join(player) == 1, [&] { return guilds.Guild_Join(player, kGuild); });
        default:
            return exchange();
        }
    }

    std::mt19937 random;
    CExchangeInfoMgr offers;
    // The first guild founded is number 1001, and each further attempt takes the next one.
    std::int64_t lastGuild = 1000;
};

TEST_F(GuildCareer, ARefusalChangesNothing)
{
    useWorld();
    ASSERT_TRUE(CInfoMgr::GetInstance()->Req_Load(2));
    // Cases 0 to 17 of step() and its default, the exchange.
    constexpr int actions = 19;
    std::array<int, actions> done{};
    for (unsigned seed = 1; seed <= 20; ++seed) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        begin(seed);
        for (int turn = 0; turn < 1000; ++turn) {
            // Moves on by up to two hours, about one on average, so a career of 1000 turns spans
            // some forty days.
            now += below(7200);
            // The daily reset is called by hand every 20 turns, which is roughly 20 hours of the
            // moving clock.
            if (turn % 20 == 0)
                player.SCHEDULE_EACH_05_AM_A_DAY();
            // Grants from the same 30 ids that exchange() offers as material. It comes before the
            // snapshot, as does the reset, so neither is taken for an effect of the action.
            player.grantUpToCap(POINT_ITEM, 1 + below(9), 1301 + below(30));
            const int action = below(actions);
            const std::string before = everything();
            if (step(action))
                ++done[static_cast<std::size_t>(action)];
            else
                ASSERT_EQ(everything(), before) << "action " << action;
            ASSERT_GE(player.purse.gameMoney, 0);
            ASSERT_GE(player.purse.crystals, 0);
            // Looked up again after the step, which may have founded, joined or left a guild.
            if (const CGuildCommon* own = guilds.FindGuild(player.guild.uniqueNumber)) {
                ASSERT_GE(own->GetGuildPoint(), 0);
                // The stored member count must keep pace with the actual list through every
                // joining, leaving and expulsion.
                ASSERT_EQ(int{own->data().memberCount}, own->GetGuildMemberNum());
            }
        }
    }
    // An action that is refused each time would satisfy the comparison above, so at least one
    // success of each is required.
    for (int action = 0; action < actions; ++action)
        EXPECT_GT(done[static_cast<std::size_t>(action)], 0) << "never succeeded: " << action;
}
