// What the start-up loads from the web, without its screen: the files of one batch, and the lists that they come from.
#pragma once

#include "lib/Edition.h"

#include <cstdint>
#include <string>
#include <vector>

struct ST_Banner;

// The resources that this build is packaged with, and the first full set of downloads.
inline constexpr std::int64_t kBaseVersion = kBuildVersion;

enum E_DOWNLOAD_KIND : std::uint16_t {
    DOWNLOAD_NOTHING = 0,
    DOWNLOAD_FONT = 1,
    DOWNLOAD_PATCH = 2,
    DOWNLOAD_ZIP = 3, // a part of the first full set
    DOWNLOAD_BANNER = 4,
};

// One file to download.
struct ST_PATCH_INFO {
    std::int64_t version = 0; // a banner's number where it is one's picture
    std::string url;
    std::string name; // for messages
    std::string path; // where it goes
};

// Files of one kind, taken from the last of the list to its first.
class DownloadBatch {
public:
    void begin(E_DOWNLOAD_KIND kind, std::vector<ST_PATCH_INFO> files);
    void next() { --index_; }

    E_DOWNLOAD_KIND kind() const { return kind_; }
    bool isRunning() const { return index_ >= 0; }
    const ST_PATCH_INFO& current() const { return files_[static_cast<std::size_t>(index_)]; } // while it runs
    int total() const { return static_cast<int>(files_.size()); }
    int started() const { return total() - index_; } // the current one included

private:
    E_DOWNLOAD_KIND kind_ = DOWNLOAD_NOTHING;
    std::vector<ST_PATCH_INFO> files_;
    int index_ = -1;
};

// Each line of a list ends with CR LF; what stands behind the last one is no entry, unless it is all there is.
std::vector<std::string> listEntries(const std::string& text);

ST_PATCH_INFO fullSetPart(const std::string& baseUrl, const std::string& entry); // "en/pictures.zip" or "sounds.zip"
ST_PATCH_INFO patch(const std::string& baseUrl, std::int64_t version);
void addMissingPictures(const ST_Banner& banner, std::vector<ST_PATCH_INFO>& files);
