/*
 * Runs the downloads, the game server and both front servers of one world from a single poll loop.
 * Each step gathers the sockets of all four, waits once, lets each server work in turn, passes the
 * game's time and saves if the last save is over five seconds old. The constructor reads the state
 * file back and the destructor writes it a last time. Reading and writing must name accounts first
 * and the world's saves second, since the same describe serves both.
 */
#include "LocalServer.h"

#include "StateFile.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace server {
namespace {

constexpr auto kKeepEvery = std::chrono::seconds(5);

}

// game takes the address of http, and the fronts take the port of game, so those members must stay
// declared in this order.
LocalServer::LocalServer(Ports ports, const std::string& downloadFolder, Beginning beginning, std::string stateFile)
    : http(ports.downloads, downloadFolder)
    , world(beginning)
    , game(ports.game, accounts, world, http.address())
    , front(ports.front, http, game.port(), accounts, [this](std::int64_t account) { return world.playersOf(account); })
    , koreanFront(
          ports.koreanFront, http, game.port(), accounts,
          [this](std::int64_t account) { return world.playersOf(account); }, true)
    , stateFile_(std::move(stateFile))
    , keptAt_(std::chrono::steady_clock::now())
{
    if (!restore())
        std::fprintf(stderr, "%s is not a state of this server: it begins anew\n", stateFile_.c_str());
}

LocalServer::~LocalServer()
{
    keep();
}

void LocalServer::step(int milliseconds)
{
    std::vector<pollfd> handles;
    http.watch(handles);
    front.watch(handles);
    koreanFront.watch(handles);
    game.watch(handles);
    // Only ends the wait; what poll reports about the sockets is not read here.
    poll(handles.data(), handles.size(), milliseconds);
    http.serve();
    front.serve();
    koreanFront.serve();
    game.serve();
    game.passTime();
    if (std::chrono::steady_clock::now() - keptAt_ > kKeepEvery)
        keep();
}

// A missing file is a new world.
bool LocalServer::restore()
{
    if (stateFile_.empty() || !std::filesystem::exists(stateFile_))
        return true;
    std::ostringstream content;
    content << std::ifstream(stateFile_, std::ios::binary).rdbuf();
    const std::string bytes = content.str();
    StateReader file(bytes);
    std::string saves;
    accounts.describe(file);
    file.text(saves);
    // Another world tries it first, for a damaged state would leave its half in this one.
    if (file.isWhole() && World(Beginning::Newcomer).restore(saves) && world.restore(saves))
        return true;
    // The accounts were read before the saves were tested, so they are emptied again. The file
    // moves aside so that the next keep doesn't overwrite it.
    accounts = {};
    std::filesystem::rename(stateFile_, stateFile_ + ".unreadable");
    return false;
}

void LocalServer::keep()
{
    keptAt_ = std::chrono::steady_clock::now();
    if (stateFile_.empty())
        return;
    StateWriter file;
    accounts.describe(file);
    file.text(world.state());
    std::string now = file.bytes();
    if (now == kept_)
        return;
    // Written beside the old file and then renamed over it, so an interrupted write leaves the
    // last whole state in place.
    const std::string unfinished = stateFile_ + ".new";
    std::ofstream out(unfinished, std::ios::binary);
    out << now;
    out.close();
    std::error_code error;
    if (out)
        std::filesystem::rename(unfinished, stateFile_, error);
    if (!out || error)
        std::fprintf(stderr, "%s could not be written\n", stateFile_.c_str());
    else
        kept_ = std::move(now);
}

}
