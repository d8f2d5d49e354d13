// What has happened in the guild, day by day.
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/GuildInfoMgr.h"
#include "data/GuildRaidInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/RaidMapInfo.h"
#include "game/system/guild/GuildMainLayer.h"
#include "game/system/guild/GuildParts.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "ui/CustomRichText.h"

#include <json/json.h>

namespace {

// Turns the guild's log records into lines of text and stacks them in a scroll panel, grouped by
// day. getGuildLogString finds the entry's type in kTypes, checks that the JSON holds the listed
// fields, turns ids into names and puts them into the localized text. updateGuildRecordPopup walks
// log_.records from the last to the first, builds and measures the lines, and only then places
// them from the top down. showGuildRecordPopup opens the popup and requests the list.
constexpr const char* kLog = "GuildMainRecordPopup.xml";
constexpr float kWidth = 980;
constexpr engine::Color3 kMarked{255, 127, 23};

std::tm localTime(std::time_t time)
{
    std::tm parts{};
    // localtime_r fills this method's own struct, where localtime would hand out a shared one that
    // the next call overwrites. Hours and days are in the device's time zone.
    localtime_r(&time, &parts);
    return parts;
}

// --- One entry: the fields that its type has, and what the tables call them

enum Field { END, TEXT, NUMBER, POSITION, HOUSE, RAID, BUFF, ITEM, HERO };

// The defaults matter: a type with fewer than four fields gets END in the remaining places, and
// the loops over the fields rely on it.
struct FieldRow {
    Field kind = END;
    const char* name = nullptr;
};

struct TypeRow {
    std::uint8_t type;
    FieldRow fields[4];
};

// The order of the fields is the order in which their words go into the text. NUMBER goes in
// separately, so a new type with a NUMBER must also be handled where getGuildLogString picks the
// arguments by type.
constexpr TypeRow kTypes[] = {
    {1, {{TEXT, "strNickName"}}},
    {2, {{TEXT, "strToNickName"}}},
    {3, {{TEXT, "strNickName"}}},
    {4, {{TEXT, "strFromNickName"}, {TEXT, "strToNickName"}}},
    {5, {{TEXT, "strNickName"}, {POSITION, "ucGuildPosition"}}},
    {6, {{NUMBER, "ssGuildLevel"}}},
    {7, {{HOUSE, "ucReinforcementType"}, {NUMBER, "ssReinforcementLevel"}}},
    {8, {{TEXT, "strNotice"}}},
    {9, {{TEXT, "strBeforeGuildMasterNickName"}, {TEXT, "strAfterGuildMasterNickName"}}},
    {10, {{TEXT, "strNickName"}, {RAID, "ucSpotID"}}},
    {11, {{RAID, "ucSpotID"}}},
    {12, {{POSITION, "ucGuildPosition"}, {TEXT, "strNickName"}, {RAID, "ucSpotID"}}},
    {13, {{TEXT, "strNickName"}, {RAID, "ucSpotID"}}},
    {14, {{TEXT, "strNickName"}, {ITEM, "siItemUniqueNumber"}}},
    {15, {{POSITION, "ucGuildPosition"}, {TEXT, "strNickName"}, {RAID, "ucSpotID"}, {BUFF, "ucBuffType"}}},
    {16, {{TEXT, "strGuildName"}}},
    {17, {{TEXT, "strFromNickName"}, {TEXT, "strToNickName"}, {HERO, "siUseCharacterUniqueNumber"}}},
};

std::string raidName(int spot)
{
    const CMapInfoMgr* maps = AbsLayer::player()->GetMapInfoMgr();
    const CRaidMapInfo* map = maps ? maps->findRaidMapInfoBySpotID(static_cast<std::uint8_t>(spot)) : nullptr;
    return map ? ui::localized(map->getEngName()) : "";
}

std::string buffName(int type)
{
    const CGuildRaidInfoMgr* raids = AbsLayer::player()->GetGuildRaidInfoMgr();
    const ST_GuildRaidBuffInfo* buff = raids ? raids->GetGuildRaidBuffInfo(type) : nullptr;
    return buff ? ui::localized(buff->cstrEngName) : "";
}

std::string houseName(int type, const Json::Value& data)
{
    // A house's name is looked up by type and level together, so this needs a second field of the
    // entry besides the type.
    const Json::Value& level = data["ssReinforcementLevel"];
    const ST_GuildReinforcementInfo* house = level.isInt() ? guild::houseInfo(type, level.asInt()) : nullptr;
    return house ? ui::localized(house->cstrEngName) : "";
}

// Empty: the tables don't have it.
std::string nameOf(Field kind, int number, const Json::Value& data)
{
    switch (kind) {
    case POSITION:
        return guild::positionName(number);
    case HOUSE:
        return houseName(number, data);
    case RAID:
        return raidName(number);
    case BUFF:
        return buffName(number);
    case ITEM:
        return ui::itemName(number);
    // Only HERO gets here: the caller handles TEXT and NUMBER itself and stops at END.
    default:
        return ui::heroName(number);
    }
}

Json::Value parse(const std::string& json)
{
    Json::CharReaderBuilder builder;
    builder["stackLimit"] = 16; // entries are flat; a deeper one would throw
    const std::unique_ptr<Json::CharReader> reader(builder.newCharReader());
    Json::Value data;
    try {
        // Valid JSON that isn't an object, such as a list or a bare number, is turned down too,
        // because looking up a field by name in it would be an error.
        if (!reader->parse(json.data(), json.data() + json.size(), &data, nullptr) || !data.isObject())
            return {};
    } catch (const Json::Exception&) {
        return {};
    }
    return data;
}

}

std::string getGuildLogString(std::uint8_t type, std::time_t time, const std::string& json)
{
    const std::tm clock = localTime(time);
    const std::string prefix = text::format("%02d:%02d  ", clock.tm_hour, clock.tm_min);
    // Being const, data gives a null value for a field that is absent and doesn't add it, so the
    // isString and isInt checks below simply fail.
    const Json::Value data = parse(json);
    const auto row =
        std::find_if(std::begin(kTypes), std::end(kTypes), [&](const auto& each) { return each.type == type; });
    if (!data.isObject() || row == std::end(kTypes))
        return prefix;

    std::string key = text::format("ui.guild.log.type.%d", type);
    // Type 16 has two texts. 1 gives the key ui.guild.log.type.16.win, and any other number the
    // one ending in .lose. The field isn't in kTypes because it picks the text and isn't a word in
    // it.
    if (type == 16) {
        if (!data["ucIsWin"].isInt())
            return prefix;
        key += data["ucIsWin"].asInt() == 1 ? ".win" : ".lose";
    }
    // Without a field there is only the time; what the tables don't know isn't told at all.
    for (const FieldRow& field : row->fields)
        if (field.kind != END && !(field.kind == TEXT ? data[field.name].isString() : data[field.name].isInt()))
            return prefix;
    std::string words[4];
    int level = 0;
    std::size_t count = 0;
    for (const FieldRow& field : row->fields) {
        if (field.kind == END)
            break;
        const Json::Value& value = data[field.name];
        // A number takes no place among the words: type 7 ends with the house's name in words[0]
        // and its level in level.
        if (field.kind == NUMBER) {
            level = value.asInt();
            continue;
        }
        std::string& word = words[count++];
        word = field.kind == TEXT ? value.asString() : nameOf(field.kind, value.asInt(), data);
        // An empty text from the entry itself is accepted; only a failed lookup ends here. An
        // unknown hero still leaves the time, other unknown names leave an empty line.
        if (word.empty() && field.kind != TEXT)
            return field.kind == HERO ? prefix : "";
    }
    const bool hasLevel = type == 6 || type == 7; // it stands last
    if (type == 6)
        return prefix + ui::words(key, level);
    if (hasLevel)
        return prefix + ui::words(key, words[0], level);
    // Places without a word are passed as empty strings: type 4 fills the first two and leaves the
    // last two empty.
    return prefix + ui::words(key, words[0], words[1], words[2], words[3]);
}

// --- The popup

void GuildMainLayer::showGuildRecordPopup()
{
    pushPopup(kLog);
    log_.await();
    hub().ZYRPlayer_PACKET_REQ_GUILD_LOG_LIST();
}

namespace {

bool isSameDay(const std::tm& a, const std::tm& b)
{
    // The day of the year is enough beside the year, and the year keeps the same date in two years
    // apart.
    return a.tm_year == b.tm_year && a.tm_yday == b.tm_yday;
}

// The header and divider belong to the popup's layout and are null when it has none for that day.
// The lines are new and are held here until they are added to the panel.
struct Day {
    engine::Node* header;
    engine::Node* divider;
    std::vector<engine::RefPtr<CustomRichText>> lines;
};

engine::RefPtr<CustomRichText> makeLine(const ST_GuildLog& entry)
{
    constexpr float margin = 20;
    const auto line = CustomRichText::create();
    line->setAnchor(0.5f, 0.5f);
    line->setAdaptSize(false);
    // The width is fixed at 980 - 2 * 20 = 940. The height starts at 0 and is settled by layout(),
    // which has to run before the caller adds up the heights.
    line->setContentSize({kWidth - 2 * margin, 0});
    LayoutManager::makeRichTextUI(
        line, getGuildLogString(entry.type, entry.time, entry.json), nullptr, guild::kNoticeColor, kMarked, 20);
    line->layout();
    return line;
}

}

void GuildMainLayer::updateGuildRecordPopup()
{
    constexpr float dayEnd = 36;
    auto* view = ui::find<engine::ScrollPanel>(rootOf(kLog), {20000});
    Node* inner = ui::find(view, {10000});
    if (!inner)
        return;

    // Two passes are needed: y grows upwards, so the first line can't be placed until the total
    // height is known.
    std::vector<Day> days;
    std::tm lastDay{};
    int number = 0; // of the day, with or without a header
    float height = 0;
    for (auto entry = log_.records.rbegin(); entry != log_.records.rend(); ++entry) {
        const std::tm day = localTime(entry->time);
        // The first entry has no earlier day to be compared with, as lastDay is still all zeros;
        // number == 0 makes it open a day.
        if (number == 0 || !isSameDay(day, lastDay)) {
            lastDay = day;
            // Headers have tags 10000, 20000 and so on, dividers 8000, 8001 and so on.
            Node* header = ui::find(inner, {(number + 1) * 10000});
            days.push_back({header, ui::find(inner, {8000 + number}), {}});
            ++number;
            if (header) {
                ui::setText(header, {9000}, text::format("%d/%d", day.tm_mon + 1, day.tm_mday));
                height += header->height() + dayEnd;
            }
        }
        // Once the layout has no header for a day, that day's entries are left out and add no
        // height.
        if (!days.back().header)
            continue;
        days.back().lines.push_back(makeLine(*entry));
        height += days.back().lines.back()->height();
    }

    // A short log still fills the visible height, so that it starts at the top of the view and not
    // at its bottom.
    height = std::max(height, view->viewSize().height);
    inner->setContentSize({kWidth, height});
    view->setInnerSize({kWidth, height});
    // y is the upper edge of the space still free. With a height of 500 and a header of 40, the
    // header's centre is at 480 and y falls to 460; a line of 24 then goes to 460 - 10 - 12 = 438,
    // and y to 436.
    float y = height;
    int tag = 0;
    for (const Day& day : days) {
        if (!day.header)
            continue;
        day.header->setVisible(true);
        day.header->setY(y - day.header->height() / 2);
        y -= day.header->height();
        for (const auto& line : day.lines) {
            line->setPosition(kWidth / 2, y - 10 - line->height() / 2);
            inner->add(line, 0, ++tag);
            y -= line->height();
        }
        if (day.divider) {
            day.divider->setVisible(true);
            day.divider->setY(y - dayEnd / 2);
        }
        // The same gap was counted once per header in the first pass; the two must agree or the
        // last lines miss the panel's lower edge.
        y -= dayEnd;
    }
}
