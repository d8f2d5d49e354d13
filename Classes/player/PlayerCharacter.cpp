#include "data/CharacterInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "player/Player.h"

int Player::Get_Character_MaxLevel(int id) const
{
    const ST_Character* hero = GetCharacter(id);
    const CharacterInfoMgr* heroes = GetCharacterInfoMgr();
    const PlayerInfoMgr* levels = GetPlayerInfoMgr();
    const auto* star = hero && heroes ? heroes->GetCharacterEvolutionInfo(hero->star) : nullptr;
    const auto* level = levels ? levels->GetPlayerLevelInfo(static_cast<std::int16_t>(purse.level)) : nullptr;
    return star && level ? std::min(star->ssMaxCharacterLevel, level->ssCharacterLevelMax) : 0;
}
