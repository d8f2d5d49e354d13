/*
 * Tracks how far the player's hero collection has come. Each archive type has one record with its
 * current level, and the data table says which heroes that level asks for and at how many stars.
 * Percentages are worked out afresh from the owned heroes at each call, so a hero who gains a star
 * counts at once. A separate flag per type tells whether the current level has been marked
 * complete. The tables have to be set before SetInitLevel, and stored records added after it.
 */
#include "player/CHistoricalArchiveMgr.h"

#include "data/HistoricalArchiveInfoMgr.h"
#include "data/Lookup.h"
#include "player/CharacterMgr.h"

constexpr int kArchiveLevels = 5;

struct ArchiveSlots {
    int asked = 0;
    int filled = 0;
};

// A needed star of 0 marks an unused slot, which counts on neither side. A hero the player lacks
// has star rank 0 and so can't meet a need of 1 or more. Needs of 3, 0 and 5 against heroes at 4,
// 1 and 2 stars give asked 2 and filled 1. A null info gives 0 and 0.
static ArchiveSlots countSlots(const ST_HistoricalArchiveInfo* info, const CharacterMgr& owned)
{
    ArchiveSlots slots;
    for (std::size_t i = 0; info && i < info->need_star.size(); ++i) {
        if (info->need_star[i] == 0)
            continue;
        ++slots.asked;
        slots.filled += owned.GetStarRank(info->char_id[i]) >= info->need_star[i];
    }
    return slots;
}

const ST_HistoricalArchiveInfo* CHistoricalArchiveMgr::findInfo(int type, int level) const
{
    return infos_ ? infos_->historicalArchive->GetHistoricalArchiveInfo(
               static_cast<std::uint8_t>(type), static_cast<std::uint8_t>(level))
                  : nullptr;
}

// An archive may begin above level 0: the first level whose first slot asks for a star wins. If
// none of the levels does, the answer is 0.
int CHistoricalArchiveMgr::firstLevel(int type) const
{
    for (int level = 0; level < kArchiveLevels; ++level) {
        const ST_HistoricalArchiveInfo* info = findInfo(type, level);
        if (info && info->need_star[0] > 0)
            return level;
    }
    return 0;
}

void CHistoricalArchiveMgr::SetInitLevel()
{
    if (!infos_)
        return;
    // Replaces the record of each archive in the table, so a call after the stored records were
    // added would throw their levels away.
    for (const auto& [type, levels] : infos_->historicalArchive->GetHistoricalArchiveInfoMap()) {
        AddHistoricalArchiveStatus({type, static_cast<std::uint8_t>(firstLevel(type))});
        completed_[type] = false;
    }
}

bool CHistoricalArchiveMgr::Set_HistoricalArchive_CompleteStatus(int type)
{
    ST_HistoricalArchiveStatus* status = GetHistoricalArchiveStatus(type);
    if (!status) {
        AddHistoricalArchiveStatus({static_cast<std::uint8_t>(type), static_cast<std::uint8_t>(firstLevel(type))});
        return true;
    }
    // The table decides where an archive ends. Without an entry for the next level the record
    // stays as it is and the caller gets false.
    if (!findInfo(type, status->level + 1))
        return false;
    ++status->level;
    return true;
}

void CHistoricalArchiveMgr::AddHistoricalArchiveStatus(const ST_HistoricalArchiveStatus& status)
{
    statuses_[int{status.type}] = status;
}

ST_HistoricalArchiveStatus* CHistoricalArchiveMgr::GetHistoricalArchiveStatus(int type)
{
    return entryOf(statuses_, type);
}

const ST_HistoricalArchiveStatus* CHistoricalArchiveMgr::GetHistoricalArchiveStatus(int type) const
{
    return entryOf(statuses_, type);
}

void CHistoricalArchiveMgr::SetHistoricalArchiveComplete(int type, int, bool isComplete)
{
    // The flag belongs to the archive, not to one level, and is kept only for an archive that has
    // a record.
    if (GetHistoricalArchiveStatus(type))
        completed_[type] = isComplete;
}

// Answers for the current level only; an archive at level 2 gives false for level 1, whatever its
// flag says.
bool CHistoricalArchiveMgr::GetHistoricalArchiveComplete(int type, int level) const
{
    const ST_HistoricalArchiveStatus* status = GetHistoricalArchiveStatus(type);
    const auto flag = completed_.find(type);
    return status && status->level == level && flag != completed_.end() && flag->second;
}

bool CHistoricalArchiveMgr::GetCompleteHistoricalArchiveLevel(int type, int& level) const
{
    const ST_HistoricalArchiveStatus* status = GetHistoricalArchiveStatus(type);
    // An unknown archive also reports level 0, so only the return value tells it from one that
    // really stands at 0.
    level = status ? status->level : 0;
    return status != nullptr;
}

bool CHistoricalArchiveMgr::IsCompleteHistoricalArchiveLevel(int type, int level) const
{
    const ST_HistoricalArchiveStatus* status = GetHistoricalArchiveStatus(type);
    return !status || status->level < level;
}

bool CHistoricalArchiveMgr::IsHistoricalArchiveComplete() const
{
    return std::any_of(statuses_.begin(), statuses_.end(), [&](const auto& entry) {
        return GetPercentHistoricalArchive(entry.first) == 100
            && !GetHistoricalArchiveComplete(entry.first, entry.second.level);
    });
}

int CHistoricalArchiveMgr::GetPercentHistoricalArchive(int type) const
{
    const ST_HistoricalArchiveStatus* status = GetHistoricalArchiveStatus(type);
    const ArchiveSlots slots = countSlots(status ? findInfo(type, status->level) : nullptr, owned_);
    // Rounds down, so 2 of 3 gives 66 and 100 is reached only with every asked slot filled.
    // IsHistoricalArchiveComplete compares with exactly 100.
    return slots.asked > 0 ? slots.filled * 100 / slots.asked : 0;
}

int CHistoricalArchiveMgr::GetTotalPercentHistoricalArchive() const
{
    const int all = infos_ ? infos_->historicalArchive->GetHistoricalArchiveAllCharacterCount() : 0;
    int filled = 0;
    // Levels already passed count along with the current one, measured against the character count
    // of all archives.
    for (const auto& [type, status] : statuses_)
        for (int level = 0; level <= status.level; ++level)
            filled += countSlots(findInfo(type, level), owned_).filled;
    return all > 0 ? filled * 100 / all : 0;
}
