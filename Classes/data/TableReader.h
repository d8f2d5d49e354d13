#pragma once

#include "data/Records.h"

#include <bitset>
#include <cstdint>
#include <cstdlib>
#include <functional>
#include <iterator>
#include <memory>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// How every table manager reads its XML documents out of the data archive. A loader looks like this:
//
//     return table::forEachRecord(file, "root", [&](const table::Record& r) {
//         ST_Thing thing;
//         r.read(FIELD(thing, slExp));                      // absent: the field keeps its value
//         r.read("siPriceValue", thing.price);              // for a field of another name
//         r.readFamily(FIELD(thing, ssNeedExp));            // ssNeedExp1, ssNeedExp2, ...
//         if (!r.require(FIELD(thing, ucLevel)))            // absent: the table is refused
//             return false;
//         things.push_back(thing);
//         return true;                                      // a loader that never refuses returns nothing
//     });

#define FIELD(record, name) #name, (record).name

// Fills the document from an archive entry; false when it is missing, empty, damaged or not well formed.
bool getDataFileDocument(pugi::xml_document& document, const char* entryName);

namespace table {

// Where the archive lies; the hub sets the path that its file lookup finds. Default: "data.zip".
void setArchivePath(std::function<std::string()> path);
std::string archivePath();

// The bytes of an archive entry; none when it can't be read.
struct Content {
    std::unique_ptr<char[]> bytes;
    std::size_t size = 0;
};
Content readEntry(const char* entryName);

// While one lives, the archive stays open: for reading many tables in a row.
class OpenArchive {
public:
    OpenArchive();
    ~OpenArchive();
    OpenArchive(const OpenArchive&) = delete;
    OpenArchive& operator=(const OpenArchive&) = delete;
};

// The table that was asked for last: it names the culprit when a table is refused.
const std::string& lastEntry();

// One element of a table. Attribute types follow the field: wider numbers keep their low bits,
// texts are cut to the field.
class Record {
public:
    explicit Record(pugi::xml_node node)
        : m_node(node)
        , m_next(node.first_attribute())
    {
    }

    const char* name() const { return m_node.name(); }
    pugi::xml_node node() const { return m_node; }
    bool has(const char* attribute) const { return !find(attribute).empty(); }

    // Both leave the field alone and give false when the attribute is absent.
    template <class T>
    bool read(const char* attribute, T& field) const
    {
        return assign(find(attribute), field);
    }
    template <class T>
    [[nodiscard]] bool require(const char* attribute, T& field) const
    {
        return read(attribute, field);
    }

    // Stem + number for each field of an array, absent ones stay. The result counts the attributes found.
    template <class Array>
    int readFamily(const char* stem, Array&& fields, int first = 1) const
    {
        int found = 0;
        for (auto& field : fields)
            found += read(numbered(stem, first++).c_str(), field);
        return found;
    }

    // Integers joined by ':'. Pieces below 1 are skipped and 16 are kept; false for an empty last piece.
    // An absent attribute is an empty list.
    [[nodiscard]] bool readList(const char* attribute, std::vector<std::int32_t>& list) const;

    static std::string numbered(const char* stem, int number) { return stem + std::to_string(number); }

private:
    pugi::xml_attribute find(const char* attribute) const;

    template <class T>
    static bool assign(pugi::xml_attribute found, T& field)
    {
        if (!found)
            return false;
        if constexpr (std::is_same_v<T, bool>)
            field = found.as_bool();
        else if constexpr (std::is_same_v<T, std::string>)
            field = found.value();
        else if constexpr (std::is_array_v<T>)
            copyText(field, sizeof(field), found.value());
        else if constexpr (std::is_floating_point_v<T>)
            field = static_cast<T>(found.as_double());
        else if constexpr (sizeof(T) == 8)
            field = static_cast<T>(found.as_llong());
        else
            field = static_cast<T>(found.as_int());
        return true;
    }
    static void copyText(char* field, std::size_t size, const char* text);

    pugi::xml_node m_node;
    // Readers ask in about the order of the file, so the search goes on behind the last hit.
    mutable pugi::xml_attribute m_next;
    // Most tables leave most attributes out: after the first miss, a bit for each name that is there spares nearly
    // all further searches in vain.
    mutable std::bitset<256> m_present;
    mutable bool m_presentKnown = false;
};

// Calls fn(Record) for each child element, of one name or (null) of any, until it returns false.
template <class Fn>
bool forEachChild(pugi::xml_node parent, const char* name, Fn&& fn)
{
    for (pugi::xml_node node : parent.children()) {
        if (node.type() != pugi::node_element || (name && std::string_view(node.name()) != name))
            continue;
        if constexpr (std::is_void_v<std::invoke_result_t<Fn, Record>>)
            fn(Record(node));
        else if (!fn(Record(node)))
            return false;
    }
    return true;
}
template <class Fn>
bool forEachChild(const Record& parent, const char* name, Fn&& fn)
{
    return forEachChild(parent.node(), name, std::forward<Fn>(fn));
}

// The same for the records of a whole document. False when it can't be read or fn refuses a record;
// a document without that document element is an empty table.
template <class Fn>
bool forEachRecord(const char* entryName, const char* documentElement, const char* recordName, Fn&& fn)
{
    pugi::xml_document document;
    return getDataFileDocument(document, entryName)
        && forEachChild(document.child(documentElement), recordName, std::forward<Fn>(fn));
}
template <class Fn>
bool forEachRecord(const char* entryName, const char* documentElement, Fn&& fn)
{
    return forEachRecord(entryName, documentElement, nullptr, std::forward<Fn>(fn));
}

// A reward read from a table: kept whole when its type is at most 50 and its value is not 0, else all zero.
ST_Point makePoint(int type, std::int32_t value, std::int32_t param);

// In all of the following `chance` names the member that holds the chance (&ST_Thing::probability).

// Brings chances that don't sum to 1000 to that sum; the last entry takes what rounding leaves.
// Chances that sum to 0 stay as they are.
template <class Range, class Chance>
void rescaleTo1000(Range& entries, Chance chance)
{
    int sum = 0;
    for (const auto& entry : entries)
        sum += std::invoke(chance, entry);
    if (sum == 1000 || sum == 0)
        return;
    int rest = 1000;
    for (auto it = std::begin(entries); it != std::end(entries); ++it) {
        auto& value = std::invoke(chance, *it);
        const bool last = std::next(it) == std::end(entries);
        value = static_cast<std::remove_reference_t<decltype(value)>>(
            last ? rest : static_cast<int>(static_cast<float>(value) * 1000.0f / static_cast<float>(sum)));
        rest -= value;
    }
}

// Writes to `total` of each entry the sum of the chances up to it. Gives the sum of all (10000 in sound data).
template <class Range, class Chance, class Total>
int runningSums(Range& entries, Chance chance, Total total)
{
    int sum = 0;
    for (auto& entry : entries) {
        sum += std::invoke(chance, entry);
        auto& field = std::invoke(total, entry);
        field = static_cast<std::remove_reference_t<decltype(field)>>(sum);
    }
    return sum;
}

// The four weighted picks differ in where the roll starts and in what counts as a hit, and the odds that players
// know depend on it. Each takes a raw random number and gives the entry hit, or null.

namespace detail {
template <class Range, class Hit>
auto firstHit(Range& entries, Hit hit) -> decltype(&*std::begin(entries))
{
    for (auto& entry : entries)
        if (hit(entry))
            return &entry;
    return nullptr;
}
}

// Roll 0 to 999, hit when roll <= chance: the first entry has one in a thousand more than its chance.
template <class Range, class Chance>
auto pickShopEntry(Range& entries, Chance chance, long random = lrand48())
{
    int roll = static_cast<int>(random % 1000);
    return detail::firstHit(entries, [&](const auto& entry) {
        const int weight = std::invoke(chance, entry);
        return roll <= weight || (roll -= weight, false);
    });
}

// Roll 1 to 1000, hit when roll <= chance.
template <class Range, class Chance>
auto pickForestEntry(Range& entries, Chance chance, long random = lrand48())
{
    int roll = static_cast<int>(random % 1000) + 1;
    return detail::firstHit(entries, [&](const auto& entry) {
        const int weight = std::invoke(chance, entry);
        return roll <= weight || (roll -= weight, false);
    });
}

// Roll 1 to 10000, hit when nothing of the roll is left.
template <class Range, class Chance>
auto pickTowerEntry(Range& entries, Chance chance, long random = lrand48())
{
    int roll = static_cast<int>(random % 10000) + 1;
    return detail::firstHit(entries, [&](const auto& entry) { return (roll -= std::invoke(chance, entry)) <= 0; });
}

// Roll 0 to 9999, hit when roll < running sum (see runningSums).
template <class Range, class Total>
auto pickByRunningSum(Range& entries, Total total, long random = lrand48())
{
    const int roll = static_cast<int>(random % 10000);
    return detail::firstHit(entries, [&](const auto& entry) { return roll < std::invoke(total, entry); });
}
}
