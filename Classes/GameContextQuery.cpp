/*
 * Connects the hub to notices from effects and the tutorial. Plain notices just trigger a
 * callback, while questions carry a Query object: the callback reads what it is about, looks it up
 * in the player's data or the settings, and writes the answer into the same object. Questions
 * about a hero share heroOf and get 0 when the player or the hero is missing, except that having
 * no hero is itself the answer for nc_qeury_have_char.
 */
#include "GameContext.h"

#include "data/CharacterInfoMgr.h"
#include "engine/event/NotificationCenter.h"
#include "engine/storage/Settings.h"
#include "manager/SoundManager.h"
#include "lib/TextFormat.h"
#include "net/Query.h"
#include "net/RequestBuilder.h"
#include "net/Screens.h"
#include "player/Player.h"

// What effects and the tutorial tell and ask by notice.

void GameContext::observeNotices()
{
    // Drops the notice's object, so these callbacks get no data from it; the sound callback has to
    // fetch its text from screens().
    const auto hear = [this](const char* notice, void (GameContext::*callback)()) {
        engine::notifications().observe(this, notice, [this, callback](engine::Object*) { (this->*callback)(); });
    };
    hear("nc_PLAY_SOUND_EFF", &GameContext::CB_EffMgr_PlaySoundEffect);
    hear("nc_CHANGE_COUNT", &GameContext::CB_EffMgr_ChangeCount);
    hear("nc_CHANGE_STATE", &GameContext::CB_EffMgr_ChangeState);
    hear("nc_CHANGE_HP", &GameContext::CB_EffMgr_ChangeHP);

    // Notices are matched by their text, so the spelling counts: six of these say qeury and the
    // last two query. Changing one here alone would cut it off from its senders.
    answer("nc_qeury_char_put_item", &GameContext::CB_QueryCharPutItem);
    answer("nc_qeury_char_level", &GameContext::CB_QueryCharLevel);
    answer("nc_qeury_char_star", &GameContext::CB_QueryCharStar);
    answer("nc_qeury_char_upgrade", &GameContext::CB_QueryCharUpgrade);
    answer("nc_qeury_have_char", &GameContext::CB_QueryHaveChar);
    answer("nc_qeury_pve_normal_deck_set", &GameContext::CB_QueryPveNormalDeckSet);
    answer("nc_query_char_skill_upgrade", &GameContext::CB_QueryCharSkillUpgrade);
    answer("nc_query_tutorial_is_on", &GameContext::CB_QueryTutorialIsOn);
}

void GameContext::answer(const char* question, void (GameContext::*callback)(Query& query))
{
    engine::notifications().observe(this, question, [this, callback](engine::Object* object) {
        // A notice with no object, or with one that isn't a Query, is ignored and stays
        // unanswered.
        if (auto* query = dynamic_cast<Query*>(object))
            (this->*callback)(*query);
    });
}

void GameContext::CB_EffMgr_PlaySoundEffect()
{
    sounds().playEffect(screens().effectNoticeText(0));
}

const ST_Character* GameContext::heroOf(const Query& query) const
{
    // as_const selects the const lookup, so asking a question cannot go through a modifying
    // overload.
    return player_ ? std::as_const(*player_).GetCharacter(static_cast<int>(query.about)) : nullptr;
}

void GameContext::CB_QueryCharPutItem(Query& query)
{
    const ST_Character* hero = heroOf(query);
    // Counts filled slots: item ids 301, 0 and 305 give 2.
    query.answer(hero ? std::count_if(std::begin(hero->equips), std::end(hero->equips),
                     [](const ST_EquipItem& slot) { return slot.itemId > 0; })
                      : 0);
}

void GameContext::CB_QueryCharLevel(Query& query)
{
    const ST_Character* hero = heroOf(query);
    query.answer(hero ? hero->level : 0);
}

void GameContext::CB_QueryCharStar(Query& query)
{
    const ST_Character* hero = heroOf(query);
    query.answer(hero ? hero->star : 0);
}

void GameContext::CB_QueryCharUpgrade(Query& query)
{
    const ST_Character* hero = heroOf(query);
    query.answer(hero ? hero->reinforcementRank : 0);
}

void GameContext::CB_QueryHaveChar(Query& query)
{
    query.answer(heroOf(query) ? 1 : 0);
}

// The team that was saved for the story maps.
void GameContext::CB_QueryPveNormalDeckSet(Query& query)
{
    // The key contains the player's number, so accounts on one phone keep separate teams. Empty
    // slots are skipped: heroes 5, 0 and 7 add 5 and 7, and the answer is 2. A position in numbers
    // therefore doesn't tell the slot. The list is appended to, not cleared, so the query should
    // arrive with it empty.
    for (int slot = 0; slot < kDeckSize; ++slot) {
        const int hero = engine::settings().getInt(text::format(
            "unique.%lld.%s.%d", PlayerIdentity::current().unique, battles().deckKey(0), slot));
        if (hero > 0)
            query.numbers.push_back(hero);
    }
    query.answer(static_cast<std::int64_t>(query.numbers.size()));
}

// Whether one of the two skills that the tutorial teaches was raised; at level 1 there is nothing to teach yet.
void GameContext::CB_QueryCharSkillUpgrade(Query& query)
{
    constexpr int taughtSkills[] = {9001, 9002};
    const ST_Character* hero = heroOf(query);
    const CharacterInfoMgr* heroes = player_ ? player_->GetCharacterInfoMgr() : nullptr;
    const ST_CharacterInfo* info = hero && heroes ? heroes->GetCharacterInfo(hero->id) : nullptr;
    // A hero at level 1 answers 1 even if its table record is missing. A missing hero stays at
    // false, and the loop is then skipped because info is null.
    bool isRaised = hero && hero->level <= 1;
    for (int slot = 0; info && slot < kSkillSlots; ++slot) {
        // exSkill and skillLevels share the slot index. If slot 2 holds skill 9002 and its level
        // is 3, the answer is 1; at level 1 it doesn't count.
        const bool isTaught = std::count(std::begin(taughtSkills), std::end(taughtSkills), info->exSkill[slot]) > 0;
        isRaised = isRaised || (isTaught && hero->skillLevels[slot] > 1);
    }
    query.answer(isRaised ? 1 : 0);
}

void GameContext::CB_QueryTutorialIsOn(Query& query)
{
    query.answer(guidance().IsPlayingTutorial() ? 1 : 0);
}
