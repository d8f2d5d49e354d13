/*
 * Lets other screens ask about heroes while this one is closed: install() hands hasNotice() and
 * the loading of the hero effects to screenServices(). hasNotice() works from the player's data
 * and the tables alone and stops at the first reason it finds. It looks first at gear for the
 * heroes owned, then at soul stones for the heroes in the table.
 */
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "manager/EffectManager.h"
#include "net/ScreenServices.h"
#include "player/Player.h"

void CharacterListLayer::install()
{
    screenServices().heroesHaveNotice = hasNotice;
    screenServices().loadHeroEffects = [] { loadEffects(true); };
}

void CharacterListLayer::loadEffects(bool load)
{
    for (const char* file : {"e/effect_char_summons.xml", "e/effect_char_evolution.xml", "e/effect_char_upgrade.xml"}) {
        if (load)
            effects().LoadXML(file);
        else
            effects().RemoveXML(file);
    }
}

static bool hasGearToPutOn(const Player& player, const ST_Character& hero)
{
    int items[kEquipSlots];
    int states[kEquipSlots];
    player.Get_character_equiped(hero.id, items, states);
    for (int slot = 0; slot < kEquipSlots; ++slot) {
        // A place can be without an item, so the item is tested before its level is read.
        const ST_ItemInfo* item = player.GetItemInfoMgr()->GetItemInfo(items[slot]);
        if (item && (states[slot] == EQUIP_OWNED || states[slot] == EQUIP_COMPOSABLE)
            && item->slEquipMinLevel <= hero.level)
            return true;
    }
    return false;
}

static bool hasStonesForNextStep(const Player& player, int heroId)
{
    int soulStone = 0;
    int owned = 0;
    EvolutionParam next;
    player.ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(heroId, soulStone, owned, next);
    // Without the first test, 0 stones owned against 0 needed would count as a notice.
    return next.needed > 0 && owned >= next.needed;
}

bool CharacterListLayer::hasNotice()
{
    const Player* me = player();
    const CharacterInfoMgr* heroes = me ? me->GetCharacterInfoMgr() : nullptr;
    if (!heroes || !me->GetItemInfoMgr())
        return false;
    for (int i = 0; i < me->characters().GetCharacterCount(); ++i) {
        const ST_Character& hero = me->characters().GetCharacterList()[i];
        if (heroes->GetCharacterInfo(hero.id) && hasGearToPutOn(*me, hero))
            return true;
    }
    // Runs over the table and not over the player's list, so that heroes who can be summoned count
    // too. Those without a soul stone of their own are passed over.
    for (const ST_CharacterInfo& info : heroes->GetCharacterInfoList())
        if (info.slSoulUniqueNumber != 0 && hasStonesForNextStep(*me, info.slCharacterUniqueNumber))
            return true;
    return false;
}
