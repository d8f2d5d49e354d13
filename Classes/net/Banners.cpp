/*
 * Keeps each banner by its number, and copies of it in a list for each position where it opens.
 * storeBanner fills only the first map and arrangeBanners builds the lists from it by appending,
 * so without clearBanners before a new list the old copies would stay.
 */
#include "net/Banners.h"

#include <algorithm>

namespace {

template <class List>
auto findNumber(List& list, std::int64_t uniqueNumber)
{
    return std::find_if(
        list.begin(), list.end(), [&](const ST_Banner& banner) { return banner.uniqueNumber == uniqueNumber; });
}

// Stable, so banners with equal order keep their sequence; in arrangeBanners that is by ascending
// number.
template <class List>
void sortBy(List& list, std::uint8_t ST_Banner::*order)
{
    std::stable_sort(
        list.begin(), list.end(), [order](const ST_Banner& a, const ST_Banner& b) { return a.*order < b.*order; });
}

}

void Banners::clearBanners()
{
    byNumber_.clear();
    byPosition_.clear();
}

void Banners::storeBanner(const ST_Banner& banner)
{
    // The braces copy the number out of the packed struct, as operator[] takes a reference and the
    // field may be unaligned. A repeated number replaces the earlier banner.
    ST_Banner& kept = byNumber_[std::int64_t{banner.uniqueNumber}] = banner;
    kept.image[sizeof kept.image - 1] = '\0';
    kept.link[sizeof kept.link - 1] = '\0';
}

void Banners::arrangeBanners()
{
    std::vector<ST_Banner> inOrder;
    for (const auto& [number, banner] : byNumber_)
        inOrder.push_back(banner);
    sortBy(inOrder, &ST_Banner::listOrder);
    for (const ST_Banner& banner : inOrder)
        addBanner(banner);
    sortIconBanner();
}

void Banners::addBanner(const ST_Banner& banner)
{
    // With openPositions 5, bits 0 and 2 are set, so the banner joins positions 1 and 3.
    for (std::uint8_t position = 1; position <= kPositions; ++position)
        if (banner.openPositions >> (position - 1) & 1)
            byPosition_[position].push_back(banner);
}

void Banners::sortIconBanner()
{
    sortBy(byPosition_[kIconRow], &ST_Banner::iconOrder);
}

// Takes the banner from one position only; getBannerByUniqueNumber still finds it.
void Banners::removeBannerByTypeNUniqueNumber(std::uint8_t position, std::int64_t uniqueNumber)
{
    const auto list = byPosition_.find(position);
    if (uniqueNumber < 0 || list == byPosition_.end())
        return;
    const auto found = findNumber(list->second, uniqueNumber);
    if (found != list->second.end())
        list->second.erase(found);
}

const ST_Banner* Banners::getBannerByUniqueNumber(std::int64_t uniqueNumber) const
{
    const auto found = byNumber_.find(uniqueNumber);
    return found == byNumber_.end() ? nullptr : &found->second;
}

int Banners::getBannerListSizeByOpenPosition(std::uint8_t position) const
{
    const auto list = byPosition_.find(position);
    return list == byPosition_.end() ? 0 : static_cast<int>(list->second.size());
}

const ST_Banner* Banners::getBannerByTypeNIndex(std::uint8_t position, int index) const
{
    if (index < 0 || index >= getBannerListSizeByOpenPosition(position))
        return nullptr;
    // Points into the list, so it holds only until that position changes.
    return &byPosition_.at(position)[static_cast<std::size_t>(index)];
}

bool Banners::IsBannerInPosition(std::uint8_t position, int uniqueNumber) const
{
    const auto list = byPosition_.find(position);
    return uniqueNumber >= 0 && list != byPosition_.end()
        && findNumber(list->second, uniqueNumber) != list->second.end();
}
