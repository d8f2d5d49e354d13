/*
 * Declares the keeper of the archive levels. It reads star ranks from the hero manager and the
 * needs of each level from the shared tables, and stores only a level and a flag per archive type.
 */
#pragma once

#include "data/InfoMgr.h"
#include "player/PlayerRecords.h"
#include <map>

class CharacterMgr;
struct ST_HistoricalArchiveInfo;

// The hero collection: the current level of each archive and whether it is complete.
class CHistoricalArchiveMgr {
public:
    // Keeps a reference, not a copy, so the hero manager has to outlive this object.
    explicit CHistoricalArchiveMgr(const CharacterMgr& owned)
        : owned_(owned)
    {
    }

    // Forgets the progress but keeps the tables, so SetInitLevel can follow directly.
    void Init()
    {
        statuses_.clear();
        completed_.clear();
    }
    void setInfos(std::shared_ptr<const CInfos> infos) { infos_ = std::move(infos); }
    void SetInitLevel();

    bool Set_HistoricalArchive_CompleteStatus(int type);
    void AddHistoricalArchiveStatus(const ST_HistoricalArchiveStatus& status);
    ST_HistoricalArchiveStatus* GetHistoricalArchiveStatus(int type);
    const ST_HistoricalArchiveStatus* GetHistoricalArchiveStatus(int type) const;

    void SetHistoricalArchiveComplete(int type, int level, bool isComplete);
    bool GetHistoricalArchiveComplete(int type, int level) const;
    // Returns false and sets level to 0 when the archive has no record.
    bool GetCompleteHistoricalArchiveLevel(int type, int& level) const;
    bool IsCompleteHistoricalArchiveLevel(int type, int level) const; // true while the level is not reached
    bool IsHistoricalArchiveComplete() const; // some level waits to be claimed

    int GetPercentHistoricalArchive(int type) const;
    int GetTotalPercentHistoricalArchive() const;

private:
    const ST_HistoricalArchiveInfo* findInfo(int type, int level) const;
    int firstLevel(int type) const;

    const CharacterMgr& owned_;
    std::map<int, ST_HistoricalArchiveStatus> statuses_;
    // Set apart from the level, because a level can be filled without being marked complete yet.
    std::map<int, bool> completed_;
    std::shared_ptr<const CInfos> infos_;
};
