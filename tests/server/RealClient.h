// The client's hub and the local server in one thread: the server works between the frames.
#pragma once

#include "net/HubFixture.h"
#include "sample/server/LocalServer.h"

// On top of a fixture with a hub, with or without screens
template <class Fixture>
class AtLocalServer : public Fixture {
protected:
    void start(server::Beginning beginning = server::Beginning::Newcomer)
    {
        this->enterWorld();
        this->hub->setRegionString("us");
        setEdition("us"); // as the server takes its players
        local = std::make_unique<server::LocalServer>(server::Ports{}, downloadFolder(), beginning);
        install(&this->screens);
        this->hub->setFrontServerIP("127.0.0.1");
        this->hub->setFrontServerPort(local->front.port());
        this->hub->Network_ConnectTry();
        ASSERT_TRUE(hears(5));
        this->hub->FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN(nullptr, nullptr);
        ASSERT_TRUE(hears(27));
        this->hub->Network_ConnectTry("127.0.0.1", local->game.port());
        ASSERT_TRUE(hears(31));
    }

    // Runs until the screens are told of that packet.
    bool hears(int id)
    {
        const std::string line = "packet " + std::to_string(id) + ",";
        std::string told;
        return eventually([&] {
            local->step();
            this->frame();
            told += this->screens.told() + ",";
            return told.find(line) != std::string::npos;
        });
    }

    Player& mine() { return *this->hub->GetPlayer(); }
    Player& theirs() { return local->world.find(mine().profile.uniqueNumber)->player; }

    std::unique_ptr<server::LocalServer> local;
};

class RealClient : public AtLocalServer<HubTest> { };
