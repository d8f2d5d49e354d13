/*
 * Works out which files the start-up has to fetch and where each is stored, and steps through them
 * as a batch. Parts of the full set, patches and banner pictures all become the same kind of
 * record, so one batch class serves them all. Nothing is downloaded here; the records only
 * describe what to fetch.
 */
#include "game/system/start/InitDownload.h"

#include "AbsLayer.h"
#include "GameContext.h"
#include "engine/storage/Files.h"
#include "lib/Edition.h"
#include "lib/TextFormat.h"
#include "net/Banners.h"

void DownloadBatch::begin(E_DOWNLOAD_KIND kind, std::vector<ST_PATCH_INFO> files)
{
    kind_ = kind;
    files_ = std::move(files);
    // Set after the move, since total() counts files_. Three files give index 2 and started() 1;
    // an empty list gives -1, so the batch is over at once.
    index_ = total() - 1;
}

std::vector<std::string> listEntries(const std::string& text)
{
    std::vector<std::string> entries;
    const auto add = [&entries](const std::string& entry) {
        if (!entry.empty())
            entries.push_back(entry);
    };
    std::size_t begin = 0;
    std::size_t end = text.find('\r');
    if (end == text.npos)
        add(text);
    // For "a\r\nb\r\n" the ends are 1 and 4, and begin moves to 3 and then to 6, the size, where
    // the search finds nothing more. The cap matters when the text stops at a CR.
    for (; end != text.npos; end = text.find('\r', begin)) {
        add(text.substr(begin, end - begin));
        begin = std::min(end + 2, text.size());
    }
    return entries;
}

// A part for one language lies in a folder of its own on the server, but not here.
ST_PATCH_INFO fullSetPart(const std::string& baseUrl, const std::string& entry)
{
    const std::size_t folderEnd = entry.find('/');
    std::string name = folderEnd == entry.npos ? entry : entry.substr(folderEnd + 1);
    // Cuts at a further slash, if there is one. "en/pictures.zip" is stored as "pictures.zip",
    // while its address keeps the folder.
    name = name.substr(0, name.find('/'));
    return {kBaseVersion, text::format("%sfull_patch/%lld/%s", baseUrl, kBaseVersion, entry), entry,
        engine::files().writableFolder() + name};
}

ST_PATCH_INFO patch(const std::string& baseUrl, std::int64_t version)
{
    const std::string name = std::to_string(version) + ".zip";
    return {version, baseUrl + "patch/" + name, name, engine::files().writableFolder() + name};
}

// --- Banners

namespace {

constexpr struct {
    int position;
    const char* name;
} kSmallPictures[] = {
    {BANNER_TOWN_BAR, "mini_top.jpg"},
    {BANNER_TOWN_BUTTON, "mini_town.jpg"},
    {BANNER_CRYSTAL_SHOP_BAR, "mini_crystal_shop.jpg"},
    {BANNER_SUMMON_VIP, "mini_gacha.jpg"},
    {BANNER_PACKAGES, "pack.jpg"},
    {BANNER_ATTENDANCE, "mini_dailybonus.jpg"},
    {BANNER_DURATION, "pack.jpg"},
    {BANNER_TOWN_ICON, "icon.png"},
};

std::vector<std::string> picturesAt(int position)
{
    std::vector<std::string> names;
    // In the global version the two positions for packages get only "pack.jpg"; everywhere else
    // the big picture comes first.
    if (!IS_GLOBAL_VERSION || (position != BANNER_PACKAGES && position != BANNER_DURATION))
        names.emplace_back("big.jpg");
    for (const auto& row : kSmallPictures)
        if (row.position == position)
            names.emplace_back(row.name);
    return names;
}

}

void addMissingPictures(const ST_Banner& banner, std::vector<ST_PATCH_INFO>& files)
{
    const std::string address = banner.image;
    if (address.empty())
        return;
    const std::string place = AbsLayer::GetBannerSavePath(address);
    const std::string folder = address + AbsLayer::hub().getLocaleString() + "/";
    for (int position = 1; position <= Banners::kPositions; ++position) {
        // Position n is bit n - 1, so a value of 5 opens positions 1 and 3.
        if (!(banner.openPositions >> (position - 1) & 1))
            continue;
        for (const std::string& name : picturesAt(position)) {
            const ST_PATCH_INFO file{banner.uniqueNumber, folder + name, name, place + name};
            // Positions share pictures, "big.jpg" above all, so the address decides whether a file
            // is already listed.
            const bool isListed = std::any_of(
                files.begin(), files.end(), [&file](const ST_PATCH_INFO& other) { return other.url == file.url; });
            if (!isListed && !engine::files().exists(file.path))
                files.push_back(file);
        }
    }
}
