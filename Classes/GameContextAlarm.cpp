/*
 * Turns a notification id into a planned or withdrawn notification on the phone. alarm_Process has
 * alarmOf work out an Alarm from the clock, the settings and the player, and plan either hands it
 * to the push service or removes the id when the delay is below 1. Restaurant foods take their own
 * path, with one notification for each food and a stored flag for those already planned. Delays
 * count from the moment of the call, so a change in stamina, forest or settings takes effect only
 * when the id is processed again.
 */
#include "GameContext.h"

#include "data/PlayerInfoMgr.h"
#include "data/RestaurantFoodInfoMgr.h"
#include "engine/storage/Settings.h"
#include "lib/CLocalTimer.h"
#include "lib/ServerWallClock.h"
#include "lib/TextFormat.h"
#include "manager/StringManager.h"
#include "platform/PushNotificationBridge.h"
#include "player/Player.h"

// The local notifications that the phone shows while the game is closed.

namespace {

constexpr int kDay = 86400;
// 5 is not assigned, so alarmOf returns an empty alarm for it.
constexpr int kFullStamina = 6;
constexpr int kFirstGathering = 7; // one for each slot of the forest
// Food 12 gets notification 1012. The bare 1000 asks alarm_Process to go through all foods.
constexpr int kRestaurant = 1000; // a food's own notification has this and its id

// Parts of the setting and text keys, not the hours used for the calculation; staminaHour reads
// those from the texts. The position fixes the id: "8" is 1 and "21" is 4.
constexpr const char* kStaminaHours[] = {"8", "12", "18", "21"}; // notifications 1 to 4

// A default Alarm has delay 0, so returning {} is how the functions below withdraw a notification
// that is switched off or doesn't apply.
struct Alarm {
    std::int64_t delay = 0; // below 1: withdrawn
    // A day in seconds for the stamina hours, 0 for the others.
    int repeat = 0;
    std::string texts; // "ui.alarm." and this: ticker and title
    std::string message;
};

std::string localized(const std::string& key)
{
    return StringManager::getStringManager()->getStringValue(key);
}

bool isWanted(const std::string& setting)
{
    // Counts as wanted until the player has switched it off.
    return engine::settings().getBool(setting, true);
}

void plan(int id, const Alarm& alarm)
{
    if (alarm.delay < 1)
        return PushNotificationBridge::sharedPNS().remove(id);
    const std::string texts = "ui.alarm." + alarm.texts;
    // The delay has 64 bits and the service takes an int, so it is capped before the cast; a plain
    // cast could turn a very long delay negative.
    PushNotificationBridge::sharedPNS().add(id, static_cast<int>(std::min<std::int64_t>(alarm.delay, INT32_MAX)),
        alarm.repeat, localized(texts + ".ticker").c_str(), localized(texts + ".title").c_str(), alarm.message.c_str());
}

// Stamina is handed out at fixed hours of the server; the phone reminds a minute before.
Alarm staminaHour(const std::string& hour)
{
    const std::string setting = "Get" + hour + "StaminaAlarmSetting";
    if (!isWanted(setting))
        return {};
    const int serverHour = std::atoi(localized("ui.settings." + setting + ".H").c_str());
    const std::time_t now = Player::getCurrentTimeT();
    // Puts the meal on today's date at the server. It may already be over; the remainder taken
    // below moves it to its next occurrence.
    std::tm meal = serverWallClock(now);
    meal.tm_hour = serverHour;
    meal.tm_min = meal.tm_sec = 0;
    std::tm device{};
    // The meal's distance from the server's now, added to the device's time, gives what the
    // phone's clock shows at the meal, even if that clock is wrong.
    GetTM(fromServerWallClock(meal) + CLocalTimer::deviceTime() - now, device);
    const auto hourBegins = GameContext::alarm_getDelayTimeInSec(static_cast<std::uint8_t>(device.tm_hour));
    // Suppose the meal falls at 12:30 on the phone and it is 12:10. Hour 12 has begun, so
    // hourBegins is 85800; adding 1800 gives 87600, the remainder is 1200, and the delay 1140 ends
    // at 12:29. In the last minute before a meal the result is not positive, and a day is added
    // below.
    const std::int64_t delay = (hourBegins + device.tm_min * 60) % kDay - 60;
    const int told = (device.tm_hour + (device.tm_min > 0)) % 24; // half-hour time zones are told the next whole hour
    const std::string message = localized("ui.alarm.Stamina" + hour + "AlarmSetting.message");
    // The text gets the hour and the one two hours later, wrapped at midnight: 23 is followed by
    // 1.
    return {delay > 0 ? delay : delay + kDay, kDay, "StaminaAlarmSetting",
        text::format(message, told, (told + 2) % 24)};
}

Alarm fullStamina(const Player& player)
{
    if (!isWanted("FullStaminaAlarmSetting"))
        return {};
    return {player.staminaTimes().untilFull, 0, "FullStaminaAlarmSetting",
        localized("ui.alarm.FullStaminaAlarmSetting.message")};
}

Alarm gatheringEnd(const Player& player, std::size_t slot)
{
    // The player may have fewer slots than there are ids; the surplus ids are withdrawn.
    if (slot >= player.forest.gatherSlots.size() || !isWanted("FinishMineAlarmSetting"))
        return {};
    // A gathering that has ended gives 0 or less, which plan takes as a withdrawal.
    return {player.forest.gatherSlots[slot].endTime - Player::getCurrentTimeT(), 0, "FinishMineAlarmSetting",
        localized("ui.alarm.FinishMineAlarmSetting.message")};
}

Alarm alarmOf(int id, const Player* player)
{
    // The stamina hours need no player. The other ids do, and without one they end in the empty
    // alarm.
    if (id >= 1 && id <= static_cast<int>(std::size(kStaminaHours)))
        return staminaHour(kStaminaHours[id - 1]);
    if (id == kFullStamina && player)
        return fullStamina(*player);
    if (id >= kFirstGathering && id < kFirstGathering + kForestSlots && player)
        return gatheringEnd(*player, static_cast<std::size_t>(id - kFirstGathering));
    return {};
}

}

std::int64_t GameContext::alarm_getDelayTimeInSec(std::uint8_t hour)
{
    const std::time_t now = CLocalTimer::deviceTime();
    std::tm clock{};
    GetTM(now, clock);
    // An hour that has already begun means tomorrow: at 21:30, hour 8 is 37800 seconds away, and
    // at exactly 8:00 it is a full day. mktime carries a day past the end of the month into the
    // next one.
    if (clock.tm_hour >= hour)
        ++clock.tm_mday;
    clock.tm_hour = hour;
    clock.tm_min = clock.tm_sec = 0;
    // Lets mktime decide whether daylight saving time applies on the target day, which may differ
    // from today.
    clock.tm_isdst = -1;
    return std::mktime(&clock) - now;
}

void GameContext::alarm_Process(int id)
{
    if (id == kRestaurant)
        alarm_Process_Restaurant();
    plan(id, alarmOf(id, player_.get()));
}

void GameContext::alarm_Process_Restaurant()
{
    const CRestaurantFoodInfoMgr* foods = player_ && dataVersion_ > 0 ? player_->GetRestaurantFoodInfoMgr() : nullptr;
    if (!foods)
        return;
    for (const auto& [food, info] : foods->GetRestaurantFoodInfoMap()) {
        const std::string sent = "RestaurantAlarmSend." + std::to_string(food);
        // The flag is in the settings and outlasts the run, so a notification from an earlier run
        // is withdrawn too. This comes before the checks below, so it also goes when the food is
        // finished or the setting is off.
        if (engine::settings().getBool(sent))
            PushNotificationBridge::sharedPNS().remove(food + kRestaurant);
        const std::int64_t left = player_->Get_RestaurantFood_CompleteLeftTime(food);
        if (left <= 0 || !isWanted("RestaurantAlarmSetting"))
            continue;
        const std::string message = localized("ui.alarm.RestaurantAlarmSetting.message");
        plan(food + kRestaurant,
            {left, 0, "RestaurantAlarmSetting", text::format(message, localized(info.cstrEngName))});
        engine::settings().setBool(sent, true);
    }
}
