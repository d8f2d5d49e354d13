// Friends. Strangers accept at once and answer every call.
#include "Families.h"

#include "Words.h"
#include "data/DefineInformation.h"

namespace server {
namespace {

constexpr std::size_t kMostFriends = 50;
constexpr int kCallAgain = 3 * 3600;

enum Answer { DONE = 1, OWN_LIST_FULL = 2, OTHER_LIST_FULL = 3, ALREADY_FRIENDS = 4 };

std::vector<std::int64_t> numbersIn(const Request& r, std::size_t countAt)
{
    // A count byte stands at countAt and the numbers follow right behind it; at most 50 are read.
    return r.in.records<std::int64_t>(countAt, countAt + 1, 50);
}

// Two strangers of three are there; the others were, up to two weeks ago.
struct Presence {
    // The defaults describe somebody who is there now. presenceOf returns them for real players
    // too, not just for strangers.
    std::uint8_t isOnline = 1;
    std::int32_t lastLogin = now();
};
Presence presenceOf(std::int64_t number)
{
    constexpr std::int64_t twoWeeks = 14 * 86400;
    if (!Strangers::isStranger(number) || number % 3 != 0)
        return {};
    // The absence is derived from the number, so a stranger keeps the same one at every request.
    // Number 3 gives 233331 + 60 seconds, about 2.7 days; the remainder keeps it within two weeks
    // and a minute.
    return {0, static_cast<std::int32_t>(now() - number * 77777 % twoWeeks - 60)};
}

// Who has thanked may be called again after the pause.
void rest(Friend& state)
{
    // No timer does this: listFriends and call bring a state up to date when they touch it. A
    // reward that still waits is left as it is, however old the call.
    if (state.reward == Friend::REWARD_TAKEN && now() - state.lastCall >= kCallAgain)
        state.reward = Friend::NO_REWARD;
}

void countFriends(const Request& r)
{
    r.reply(PacketWriter().u8(static_cast<std::uint8_t>(r.save.friends.size())));
}

void listFriends(const Request& r)
{
    PacketWriter list;
    list.u8(static_cast<std::uint8_t>(r.save.friends.size()));
    for (auto& [number, state] : r.save.friends) {
        // This must come before the state is written, or the list would still show a reward as
        // taken after the pause is over.
        rest(state);
        const Presence presence = presenceOf(number);
        list.put(r.world.basicOf(number)).u8(presence.isOnline).i32(presence.lastLogin);
        list.i32(state.lastCall).u8(state.reward);
    }
    r.send(574);
    r.send(575, list);
    r.send(576);
}

void writeFound(PacketWriter& list, const Request& r, std::int64_t number)
{
    const auto& asked = r.save.askedFriends;
    // Both flags are seen from the asking player: whether he has proposed to this number, and
    // whether it is already a friend.
    const bool isAsked = std::find(asked.begin(), asked.end(), number) != asked.end();
    const Presence presence = presenceOf(number);
    list.put(r.world.basicOf(number)).u8(isAsked).u8(r.save.friends.contains(number));
    list.u8(presence.isOnline).i32(presence.lastLogin);
}

void listApplicants(const Request& r)
{
    PacketWriter list;
    list.u8(static_cast<std::uint8_t>(r.save.applicants.size()));
    for (const std::int64_t number : r.save.applicants)
        writeFound(list, r, number);
    r.send(564);
    r.send(565, list);
    r.send(566);
}

// Without a name: a few players of about the same level who aren't friends yet.
void search(const Request& r)
{
    constexpr std::size_t proposals = 10;
    const std::string name = r.in.text(16, 32);
    std::vector<std::int64_t> found;
    // A number of 0 means that nobody bears the name, and the list stays empty. A name that is
    // found is listed even if its owner is a friend already; writeFound marks him as such.
    if (const std::int64_t number = name.empty() ? 0 : r.world.findByName(name))
        found.push_back(number);
    const std::int64_t first = Strangers::nearLevel(r.player.purse.level);
    // The search widens from the player's level to both sides: from 100 it tries 100, 99, 101, 98
    // and so on, so no number comes twice. Numbers beyond either end fail isStranger, and the
    // bound on distance ends the loop when too few are left.
    for (int distance = 0; name.empty() && distance < Strangers::kCount && found.size() < proposals; ++distance)
        for (const std::int64_t number : {first + distance, first - distance - 1})
            if (Strangers::isStranger(number) && !r.save.friends.contains(number))
                found.push_back(number);
    PacketWriter list;
    list.u8(static_cast<std::uint8_t>(found.size()));
    for (const std::int64_t number : found)
        writeFound(list, r, number);
    r.send(560);
    r.send(561, list);
    r.send(562);
}

void befriend(Save& save, std::int64_t number)
{
    // An existing friend keeps his last call and his reward, because try_emplace leaves an entry
    // alone that is already there.
    save.friends.try_emplace(number);
    // Proposals in both directions are settled, so two players who have asked each other don't
    // stay on each other's lists.
    std::erase(save.applicants, number);
    std::erase(save.askedFriends, number);
}

void propose(const Request& r)
{
    const auto numbers = numbersIn(r, 16);
    for (const std::int64_t number : numbers) {
        // A refusal ends the whole request, but what was done before it stands. With 49 friends
        // and two strangers proposed, the first is added and the second gets OWN_LIST_FULL.
        if (r.save.friends.size() >= kMostFriends)
            return r.reply(r.result(OWN_LIST_FULL));
        if (r.save.friends.contains(number))
            return r.reply(r.result(ALREADY_FRIENDS));
        if (Strangers::isStranger(number)) {
            // A stranger becomes a friend at once. A real player only gets an application, and the
            // friendship begins when he accepts it.
            befriend(r.save, number);
        } else if (Save* other = r.world.find(number); other && other != &r.save) {
            // Erasing first leaves one application from this player, now at the end of the list,
            // however often he asks.
            std::erase(other->applicants, r.player.profile.uniqueNumber);
            other->applicants.push_back(std::int64_t{r.player.profile.uniqueNumber});
            r.save.askedFriends.push_back(number);
        }
    }
    r.reply(r.result(numbers.empty() ? 0 : DONE));
}

void acceptApplicants(const Request& r)
{
    const std::size_t before = r.save.friends.size();
    int refusal = DONE;
    // The loop runs over the numbers of the request and not over the applicants, since befriend
    // removes entries from that list on the way.
    for (const std::int64_t number : numbersIn(r, 16)) {
        const auto& waiting = r.save.applicants;
        // Only somebody who has really applied can be accepted; other numbers are passed over
        // without changing the result.
        if (std::find(waiting.begin(), waiting.end(), number) == waiting.end())
            continue;
        Save* other = r.world.find(number);
        if (r.save.friends.size() >= kMostFriends) {
            refusal = OWN_LIST_FULL;
        } else if (other && other->friends.size() >= kMostFriends) {
            refusal = OTHER_LIST_FULL;
        } else {
            befriend(r.save, number);
            // Friendship is kept in both saves, so both limits are tested above before either side
            // is changed.
            if (other)
                befriend(*other, r.player.profile.uniqueNumber);
        }
    }
    const std::size_t friends = r.save.friends.size();
    // One new friend is enough for DONE. From 49 friends, accepting two adds the first, refuses
    // the second, and still answers DONE with a count of 50.
    r.reply(r.result(friends > before ? DONE : refusal).u8(static_cast<std::uint8_t>(friends)));
}

void rejectApplicants(const Request& r)
{
    // The count stands at 24 in this request, not at 16 as in the others that carry numbers.
    for (const std::int64_t number : numbersIn(r, 24)) {
        std::erase(r.save.applicants, number);
        // The proposal is taken back on the other side too, so writeFound no longer shows it there
        // as asked.
        if (Save* other = r.world.find(number))
            std::erase(other->askedFriends, r.player.profile.uniqueNumber);
    }
    r.replyIf(true);
}

void part(const Request& r)
{
    const std::int64_t number = r.in.i64(16);
    // The friendship is ended in both saves, or the other player would keep a friend who no longer
    // has him.
    if (Save* other = r.world.find(number))
        other->friends.erase(r.player.profile.uniqueNumber);
    r.reply(r.result(r.save.friends.erase(number) > 0 ? 2 : 0));
}

void showProfile(const Request& r)
{
    const std::int64_t number = r.in.i64(16);
    constexpr std::int32_t lastMap = 1;
    const auto team = r.world.teamOf(number);
    PacketWriter out;
    const auto rankIn = [number](const std::vector<std::int64_t>& ladder) {
        const auto place = std::find(ladder.begin(), ladder.end(), number);
        // Ranks count from 1, so the third in a ladder gets 3, and 0 means that the number isn't
        // in it.
        return place == ladder.end() ? 0 : static_cast<std::int32_t>(place - ladder.begin()) + 1;
    };
    const Presence presence = presenceOf(number);
    out.put(r.world.basicOf(number)).i32(lastMap).i32(0);
    out.i32(rankIn(r.world.ladders[0])).i32(rankIn(r.world.ladders[1]));
    out.u8(presence.isOnline).i32(presence.lastLogin).u8(r.save.friends.contains(number)).i16(0);
    const std::string guild = r.world.guildNameOf(number);
    r.reply(out.u8(!guild.empty())
                .text(guild, 32)
                .text(inLanguage(r.save.isKorean ? kKorean : 0, "Hello there!"), 128)
                .put(team));
}

// A friend who was called thanks with a reward.
void call(const Request& r)
{
    bool isAnyCalled = false;
    for (const std::int64_t number : numbersIn(r, 16)) {
        const auto found = r.save.friends.find(number);
        if (found == r.save.friends.end())
            continue;
        // Without this a friend whose reward was taken long ago would fail the next test, as only
        // NO_REWARD may be called.
        rest(found->second);
        if (found->second.reward != Friend::NO_REWARD || now() - found->second.lastCall < kCallAgain)
            continue;
        // The friend now stays at REWARD_WAITS until takeThanks collects it, so he can't be called
        // again before that, even when three hours have passed.
        found->second = {now(), Friend::REWARD_WAITS};
        isAnyCalled = true;
    }
    r.reply(r.result(isAnyCalled ? 1 : 2));
}

// What the day has no room for waits for the next.
void takeThanks(const Request& r)
{
    int room = 0;
    r.player.CanReceiveTodayConnectRequestReward(kMostFriends, room);
    bool isThanked = false;
    int taken = 0;
    for (const std::int64_t number : numbersIn(r, 16)) {
        const auto found = r.save.friends.find(number);
        if (found == r.save.friends.end() || found->second.reward != Friend::REWARD_WAITS)
            continue;
        // This is set before the room is tested. A full day is thus answered with 1 and a count of
        // 0, while a request in which nobody's reward waits gets 0.
        isThanked = true;
        // With room for 2 and three rewards waiting, two are marked as taken and the third keeps
        // REWARD_WAITS for a later request.
        if (taken == room)
            break;
        found->second.reward = Friend::REWARD_TAKEN;
        ++taken;
    }
    if (taken > 0)
        r.player.ReceiveTodayConnectRequestReward(taken);
    r.reply(r.result(isThanked).u8(static_cast<std::uint8_t>(taken)));
}

// --- Invitations to the game

constexpr ST_AppLinkReward kInvitations[] = {
    {1, 0, 1, 0, {POINT_GAME_MONEY, 10000, 0}},
    {2, 0, 5, 0, {POINT_CRYSTAL, 100, 0}},
};

void listInvitations(const Request& r)
{
    // The table goes out as it lies in memory, so the layout of ST_AppLinkReward is also the
    // layout of the packet.
    r.reply(PacketWriter().i16(0).u8(std::size(kInvitations)).raw(kInvitations, sizeof kInvitations));
}

constexpr RequestRow kRows[] = {
    {request::FindStrangers, reply::StrangersEnd, search},
    {request::ListFriendRequests, reply::FriendRequestsEnd, listApplicants},
    {request::RequestFriend, reply::FriendRequested, propose},
    {request::AcceptFriend, reply::FriendAccepted, acceptApplicants},
    {request::RejectFriend, reply::FriendRejected, rejectApplicants},
    {request::ListFriends, reply::FriendsEnd, listFriends}, {request::RemoveFriend, reply::FriendRemoved, part},
    {request::LoadFriendInfo, reply::FriendInfo, showProfile},
    {request::RewardFriend, reply::FriendRewarded, takeThanks},
    {request::AskFriendToConnect, reply::FriendConnectAsked, call},
    {request::CountFriends, reply::FriendCounts, countFriends},
    {request::LoadInvitations, reply::FriendInvitations, listInvitations},
    {600, 601, [](const Request& r) { r.refuse(); }}, // nobody has been invited from here
};

}

RequestRows friendRequests()
{
    return kRows;
}

}
