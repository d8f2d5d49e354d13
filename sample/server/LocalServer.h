// The front server, the game server and the downloads of one small world on this machine.
// It does its work in step and nowhere else, so a test can run it between the frames of a client.
#pragma once

#include "FrontServer.h"
#include "GameServer.h"
#include "HttpServer.h"

#include <chrono>

namespace server {

struct Ports {
    std::uint16_t front = 0; // 0 takes a free one
    std::uint16_t game = 0;
    std::uint16_t downloads = 0;
    std::uint16_t koreanFront = 0;
};

class LocalServer {
public:
    // The game tables must be loaded. Without a state file everything is forgotten in the end.
    LocalServer(Ports ports, const std::string& downloadFolder, Beginning beginning, std::string stateFile = {});
    ~LocalServer();

    void step(int milliseconds = 0); // waits at most that long for something to do

    HttpServer http;
    Accounts accounts;
    World world;
    GameServer game;
    FrontServer front;
    FrontServer koreanFront; // who signs in here plays the Korean edition

private:
    bool restore();
    void keep();

    std::string stateFile_;
    std::string kept_;
    std::chrono::steady_clock::time_point keptAt_;
};

}
