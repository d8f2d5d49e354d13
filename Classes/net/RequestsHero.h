// Heroes, items, shops and summons. A base of GameContext.
#pragma once

class RequestsHero {
};
