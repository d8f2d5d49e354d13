// Account, profile, community, mail, rewards, restaurant and the rest. A base of GameContext.
#pragma once

class RequestsAccount {
};
