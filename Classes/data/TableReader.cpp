#include "data/TableReader.h"

#include "lib/LZlibPackager.h"
#include "lib/TextFormat.h"

#include <cstring>

namespace {

std::function<std::string()> s_archivePath;
std::string s_lastEntry;

}

bool getDataFileDocument(pugi::xml_document& document, const char* entryName)
{
    s_lastEntry = entryName ? entryName : "";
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
    std::unique_ptr<char[]> bytes(
        LQuindle::LZlibPackager().UnzipToMemory(archivePath().c_str(), entryName, &size, DATA_ARCHIVE_PASSWORD));
    return {std::move(bytes), static_cast<std::size_t>(size)};
}

const std::string& lastEntry()
{
    return s_lastEntry;
}

pugi::xml_attribute Record::find(const char* attribute) const
{
    return m_node.attribute(attribute, m_next);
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
    const std::string fitting = text::cut(value, size - 1);
    std::memcpy(field, fitting.c_str(), fitting.size() + 1);
}

ST_Point makePoint(int type, std::int32_t value, std::int32_t param)
{
    if (type < 0 || type > POINT_TYPE_MAX || value == 0)
        return {};
    return {static_cast<std::uint8_t>(type), value, param};
}

}
