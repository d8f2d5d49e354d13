#include "RealClient.h"

#include "sample/server/SaveFile.h"

namespace {

// Everything that a data load tells about a player.
std::string allOf(Player& player)
{
    server::StateWriter out;
    server::describeBasics(out, player);
    server::describeManagers(out, player);
    return out.bytes();
}

}

TEST_F(RealClient, TheVeteranLoadsWhatTheServerKnows)
{
    start(server::Beginning::Veteran);
    EXPECT_EQ(hex(allOf(mine())), hex(allOf(theirs())));
}
