// A server to play against:
// game_server [--as newcomer|veteran] [--state FILE] [--port N] [--files FOLDER] [--data FILE] [--fault WHERE:WHAT]...
#include "LocalServer.h"
#include "data/InfoMgr.h"
#include "data/TableReader.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <exception>

namespace {

using namespace server;

constexpr const char* kUsage =
    R"(game_server [--as newcomer|veteran]  what new players own
            [--state FILE]           remembers everything there
            [--port N]               of the front server; the next three are the game's, the downloads'
                                     and the Korean front server's; 0: any
            [--files FOLDER]         what can be downloaded
            [--data FILE]            the archive of the game tables
            [--fault WHERE:WHAT]     misbehaves; WHERE is front, game or http, WHAT kind[:request[:value[:times]]]
                                     with the kinds silence, half, hangup, refuse and length
)";

struct Options {
    Beginning beginning = Beginning::Newcomer;
    std::string state;
    int port = 7100;
    std::string files = DOWNLOAD_FOLDER;
    std::string data = DATA_ARCHIVE;
    // Kept as text, because the servers they belong to don't exist until run() has made them.
    std::vector<std::string> faults;
};

// This type may be written in a signal handler while the main loop reads it.
volatile std::sig_atomic_t isEnding = 0;

// Words come in pairs behind the program's name, so a proper count is odd. With "--port" alone the
// count is 2: the loop doesn't run, and the last line refuses it. A value other than the two known
// ones after "--as" ends in the final else.
bool readOptions(int count, char** words, Options& options)
{
    for (int i = 1; i + 1 < count; i += 2) {
        const std::string name = words[i];
        const std::string value = words[i + 1];
        if (name == "--as" && (value == "newcomer" || value == "veteran"))
            options.beginning = value == "veteran" ? Beginning::Veteran : Beginning::Newcomer;
        else if (name == "--state")
            options.state = value;
        else if (name == "--port")
            options.port = std::atoi(value.c_str());
        else if (name == "--files")
            options.files = value;
        else if (name == "--data")
            options.data = value;
        else if (name == "--fault")
            options.faults.push_back(value);
        else
            return false;
    }
    // Four ports in a row are used, so the first may be at most 65532, which makes the last 65535.
    return count % 2 == 1 && options.port >= 0 && options.port <= 65532;
}

// Splits at the first colon: in "game:silence:3" the place is "game", and Fault::parse() gets
// "silence:3". An unknown place or a fault of kind None gives false, and nothing is added.
bool addFault(LocalServer& local, const std::string& text)
{
    const std::size_t colon = text.find(':');
    const std::string where = text.substr(0, colon);
    const Fault fault = colon == std::string::npos ? Fault{} : Fault::parse(text.substr(colon + 1));
    Faults* const faults = where == "front" ? &local.front.faults
        : where == "game"                   ? &local.game.faults
        : where == "http"                   ? &local.http.faults
                                            : nullptr;
    if (!faults || fault.kind == Fault::None)
        return false;
    faults->add(fault);
    return true;
}

// 7100 gives 7100 to 7103. 0 stays 0 for all four instead of becoming 0 to 3, so that each port
// may be any.
Ports portsFrom(int first)
{
    const auto port = [first](int offset) { return static_cast<std::uint16_t>(first == 0 ? 0 : first + offset); };
    return {port(0), port(1), port(2), port(3)};
}

// The result is the exit code: 1 when the tables don't load, 2 for a fault that can't be
// understood, 0 after a signal has ended the loop.
int run(const Options& options)
{
    table::setArchivePath([&] { return options.data; });
    if (!CInfoMgr::GetInstance()->Req_Load(1)) {
        std::fprintf(stderr, "%s: %s\n", options.data.c_str(), CInfoMgr::GetInstance()->failure().c_str());
        return 1;
    }
    LocalServer local(portsFrom(options.port), options.files, options.beginning, options.state);
    for (const std::string& fault : options.faults)
        if (!addFault(local, fault)) {
            std::fputs(kUsage, stderr);
            return 2;
        }
    // Asks the servers for their ports, since with --port 0 the options don't tell them. The flush
    // matters when the output is a pipe, where the line would otherwise wait in the buffer.
    std::printf("front %d game %d http %d\n", local.front.port(), local.game.port(), local.http.port());
    std::fflush(stdout);
    // The flag is looked at between steps, so a signal takes effect once the current step returns.
    while (!isEnding)
        local.step(1000);
    local.game.closeForMaintenance(0);
    return 0;
}

}

int main(int count, char** words)
{
    Options options;
    if (!readOptions(count, words, options)) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    srand48(std::time(nullptr));
    const auto end = [](int) { isEnding = 1; };
    for (const int signal : {SIGINT, SIGTERM})
        std::signal(signal, end);
    // signal() returns the handler it replaces, which shows whether SIGHUP was ignored before. If
    // it was, ignoring is put back.
    if (std::signal(SIGHUP, end) == SIG_IGN)
        std::signal(SIGHUP, SIG_IGN); // started with nohup
    // Catching here makes sure that the stack is unwound and the servers' destructors run before
    // the program ends.
    try {
        return run(options);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
