#include "player/CharacterMgr.h"

#include "player/PlayerRecords.h"

CharacterMgr::CharacterMgr()
{
    characters_.reserve(kMaxOwnedHeroes);
}

void CharacterMgr::init()
{
    characters_.clear();
    byId_.clear();
}

ST_Character* CharacterMgr::GetCharacter(int id)
{
    const auto it = id > 0 ? byId_.find(id) : byId_.end();
    return it == byId_.end() ? nullptr : it->second;
}

const ST_Character* CharacterMgr::GetCharacter(int id) const
{
    return const_cast<CharacterMgr*>(this)->GetCharacter(id);
}

void CharacterMgr::SetCharacter(ST_Character* record, int id)
{
    byId_[id] = record;
}

bool CharacterMgr::addCharacterData(const ST_Character& record)
{
    if (characters_.size() >= kMaxOwnedHeroes)
        return false;
    characters_.push_back(record);
    SetCharacter(&characters_.back(), record.id);
    return true;
}

void CharacterMgr::SetCharacterData(const ST_Character* records, int count)
{
    if (!records || count < 1 || characters_.size() + count > kMaxOwnedHeroes)
        return;
    for (int i = 0; i < count; ++i)
        addCharacterData(records[i]);
}

std::int64_t CharacterMgr::GetExp(int id) const
{
    const ST_Character* hero = GetCharacter(id);
    return hero ? hero->exp : 0;
}
