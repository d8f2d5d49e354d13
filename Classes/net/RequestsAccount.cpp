#include "net/RequestsAccount.h"

#include "GameContext.h"
#include "net/RequestBuilder.h"

void RequestsAccount::ZYRPlayer_PACKET_REQ_GAME_DATALOAD()
{
    const PlayerIdentity player = PlayerIdentity::current().obscured();
    GameContext::getCtx()->Network_SendPacket({8, PacketWriter().i64(player.unique).i64(player.gameKey)});
}

void RequestsAccount::ZYRPlayer_PACKET_REQ_QA_LIST()
{
    Request(351, 20, Rule::Zeros).send();
}
