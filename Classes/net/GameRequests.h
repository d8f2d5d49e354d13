// Requests to the game server, by family. A base of GameContext.
#pragma once

#include "net/RequestsAccount.h"
#include "net/RequestsBattle.h"
#include "net/RequestsGuild.h"
#include "net/RequestsHero.h"
#include "net/RequestsMap.h"

class GameRequests : public RequestsHero,
                     public RequestsMap,
                     public RequestsGuild,
                     public RequestsAccount,
                     public RequestsBattle {
};
