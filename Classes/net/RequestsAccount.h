// Account, profile, community, mail, rewards, restaurant and the rest. A base of GameContext.
#pragma once

class RequestsAccount {
public:
    void ZYRPlayer_PACKET_REQ_GAME_DATALOAD(); // everything about the player anew
    void ZYRPlayer_PACKET_REQ_QA_LIST();
};
