/*
 * Unpacks entries of the data archive, parses them as XML and finds attributes in their elements.
 * getDataFileDocument goes through readEntry to unzip, which uses the archive held open by
 * OpenArchive or else goes by the current path for each read. The path source, the last entry name
 * and the open archive are shared by all callers.
 */
#include "data/TableReader.h"

#include "lib/LZlibPackager.h"
#include "lib/TextFormat.h"
#include "lib/ZipIndex.h"

#include <cstring>
#include <utility>

namespace {

std::function<std::string()> s_archivePath;
std::string s_lastEntry;
std::unique_ptr<LQuindle::ZipIndex> s_openArchive;

// Names may share a bit, which costs just a needless search. For "ab": 2 * 37 + 98 * 5 + 98 = 662,
// so bit 150.
std::size_t nameBit(const char* name)
{
    const std::size_t length = std::strlen(name);
    const std::size_t last = length > 0 ? static_cast<unsigned char>(name[length - 1]) : 0;
    const std::size_t middle = static_cast<unsigned char>(name[length / 2]);
    return (length * 37 + last * 5 + middle) % 256;
}

char* unzip(const char* entryName, int* size)
{
    if (s_openArchive)
        return s_openArchive->UnzipToMemory(entryName, size, DATA_ARCHIVE_PASSWORD);
    return LQuindle::LZlibPackager().UnzipToMemory(
        table::archivePath().c_str(), entryName, size, DATA_ARCHIVE_PASSWORD);
}

}

bool getDataFileDocument(pugi::xml_document& document, const char* entryName)
{
    if (!entryName || !*entryName) {
        s_lastEntry += ", followed by an empty file name"; // most likely in the table that was just read
        return false;
    }
    // Set before reading, so that an entry that fails is the one named by lastEntry.
    s_lastEntry = entryName;
    const table::Content content = table::readEntry(s_lastEntry.c_str());
    return content.size > 0 && document.load_buffer(content.bytes.get(), content.size);
}

namespace table {

void setArchivePath(std::function<std::string()> path)
{
    s_archivePath = std::move(path);
}

std::string archivePath()
{
    return s_archivePath ? s_archivePath() : "data.zip";
}

Content readEntry(const char* entryName)
{
    int size = 0;
    std::unique_ptr<char[]> bytes(unzip(entryName, &size));
    return {std::move(bytes), static_cast<std::size_t>(size)};
}

OpenArchive::OpenArchive()
{
    // All instances share this one archive, so keep one at a time: the end of any closes it.
    s_openArchive = std::make_unique<LQuindle::ZipIndex>(archivePath().c_str());
}

OpenArchive::~OpenArchive()
{
    s_openArchive.reset();
}

const std::string& lastEntry()
{
    return s_lastEntry;
}

pugi::xml_attribute Record::find(const char* attribute) const
{
    // A clear bit proves the name absent; a set bit proves nothing, so the search goes on.
    if (m_presentKnown && !m_present[nameBit(attribute)])
        return {};
    if (std::strcmp(m_next.name(), attribute) == 0)
        return std::exchange(m_next, m_next.next_attribute());
    // pugixml starts at the hint, wraps round to the first attribute and moves the hint behind a
    // hit.
    const pugi::xml_attribute found = m_node.attribute(attribute, m_next);
    if (!found && !m_presentKnown) {
        for (const pugi::xml_attribute& present : m_node.attributes())
            m_present.set(nameBit(present.name()));
        m_presentKnown = true;
    }
    return found;
}

bool Record::readList(const char* attribute, std::vector<std::int32_t>& list) const
{
    constexpr std::size_t kMost = 16;
    list.clear();
    const pugi::xml_attribute found = find(attribute);
    if (!found)
        return true;
    for (const char* piece = found.value();; ++piece) {
        if (*piece == '\0')
            return false;
        // "5:0:7" gives 5 and 7. "5:" stores 5 but still returns false.
        const long value = std::strtol(piece, nullptr, 10);
        if (value >= 1 && list.size() < kMost)
            list.push_back(static_cast<std::int32_t>(value));
        piece = std::strchr(piece, ':');
        if (!piece)
            return true;
    }
}

void Record::copyText(char* field, std::size_t size, const char* value)
{
    // One byte is kept for the closing zero, which the + 1 below copies along.
    const std::string fitting = text::cut(value, size - 1);
    std::memcpy(field, fitting.c_str(), fitting.size() + 1);
}

ST_Point makePoint(int type, std::int32_t value, std::int32_t param)
{
    // Checked before the cast to 8 bits, where a type of 256 would turn into 0.
    if (type < 0 || type > POINT_TYPE_MAX || value == 0)
        return {};
    return {static_cast<std::uint8_t>(type), value, param};
}

}
