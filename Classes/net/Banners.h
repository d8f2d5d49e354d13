// The promotion banners, by their number and by the place of the game where they open. A base of GameContext.
#pragma once

#include "lib/PacketReader.h"

#include <cstdint>
#include <map>
#include <vector>

#pragma pack(push, 1)

struct ST_Banner {
    std::int64_t uniqueNumber = 0;
    std::uint8_t kind = 0; // 7: about a set of packages, in the town
    std::uint64_t openPositions = 0; // bit p - 1: opens at position p
    std::uint8_t unread17[5] = {};
    std::int32_t endTime = 0;
    std::uint8_t displayKind = 0; // 0 may be hidden for a day, 1 never, 2 for a week
    std::uint8_t linkKind = 0; // 1 to 3 a tab of the crystal shop, 4 buys the linked product, others open the link
    char image[260] = {}; // an address that ends in "/"
    char link[260] = {};
    std::uint8_t listOrder = 0;
    std::int32_t conditionValue = 0;
    std::uint8_t unread553[4] = {};
    std::uint8_t packageByte = 0; // 0: nothing to buy
    std::uint8_t unread558 = 0;
    std::uint8_t viewLimit = 0; // 0: none
    std::uint8_t iconOrder = 0;

    void endTexts()
    {
        terminate(image);
        terminate(link);
    }
};

#pragma pack(pop)

static_assert(sizeof(ST_Banner) == 561);

class Banners {
public:
    static constexpr int kPositions = 31;
    static constexpr int kIconRow = 31; // of the town

    // A new list: cleared, filled one by one, then laid out by position.
    void clearBanners();
    void storeBanner(const ST_Banner& banner);
    void arrangeBanners();

    void addBanner(const ST_Banner& banner);
    void sortIconBanner();
    void removeBannerByTypeNUniqueNumber(std::uint8_t position, std::int64_t uniqueNumber);

    const ST_Banner* getBannerByUniqueNumber(std::int64_t uniqueNumber) const;
    int getBannerListSizeByOpenPosition(std::uint8_t position) const;
    const ST_Banner* getBannerByTypeNIndex(std::uint8_t position, int index) const;
    bool IsBannerInPosition(std::uint8_t position, int uniqueNumber) const;

private:
    std::map<std::int64_t, ST_Banner> byNumber_;
    std::map<std::uint8_t, std::vector<ST_Banner>> byPosition_;
};
