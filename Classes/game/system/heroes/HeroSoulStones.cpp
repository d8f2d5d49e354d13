/*
 * Opens the soul stone exchange for the screen's current hero and hands replies to it, updating
 * the info popup whenever it reports a change.
 */
#include "game/system/heroes/HeroSoulStones.h"

#include "game/system/heroes/CharacterListLayer.h"
#include "player/Player.h"

// The callback keeps a reference to owner, which must outlive this object.
HeroSoulStones::HeroSoulStones(CharacterListLayer& owner)
    : HeroGrowth(owner)
    , change_(owner, [&owner](int stones, const EvolutionParam& next, int left) {
        owner.showStones(stones, next);
        owner.showWildStones(left);
    })
{
}

bool HeroSoulStones::press(Node& button)
{
    constexpr int change = 5007011;
    if (button.tag() != change)
        return false;
    change_.open(screen.heroId());
    return true;
}

void HeroSoulStones::hear(const Packet& packet)
{
    if (change_.hear(packet))
        screen.updateCharacterInfoPopup();
}
