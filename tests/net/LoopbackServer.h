/*
 * Gives a test the server's end of a TCP connection on the loopback interface, with blocking calls
 * that give up after a time. It holds one listener and at most one peer; accept must succeed
 * before read or write is used. eventually is the counterpart for the side under test, running its
 * frames until a condition holds.
 */
#pragma once

#include <arpa/inet.h>
#include <chrono>
#include <cstdint>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <poll.h>
#include <string>
#include <sys/socket.h>
#include <unistd.h>

// A listening socket of a test's own, spoken to byte by byte.
class LoopbackServer {
public:
    LoopbackServer() { listenAgain(); }
    void listenAgain() // at the same port as before
    {
        const int on = 1;
        sockaddr_in address{};
        address.sin_family = AF_INET;
        // The port is 0 at first, which lets the system choose one. getsockname then tells which,
        // and a later call binds that same port.
        address.sin_port = htons(port);
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        listener_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        // Without this, binding the same port again could fail while closed connections still
        // linger.
        setsockopt(listener_, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
        if (bind(listener_, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listener_, 8) != 0
            || getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size) != 0)
            ADD_FAILURE() << "no port to listen on";
        port = ntohs(address.sin_port);
    }
    ~LoopbackServer()
    {
        hangUp();
        stopListening();
    }
    LoopbackServer(const LoopbackServer&) = delete;
    LoopbackServer& operator=(const LoopbackServer&) = delete;

    bool accept(int milliseconds = 5000)
    {
        // Drops the former peer first, so a wait that runs out returns false and not the old
        // connection.
        hangUp();
        pollfd waiting{listener_, POLLIN, 0};
        if (poll(&waiting, 1, milliseconds) == 1)
            peer_ = ::accept(listener_, nullptr, nullptr);
        return peer_ >= 0;
    }

    void write(const std::string& bytes)
    {
        // With MSG_NOSIGNAL a vanished peer fails this check instead of ending the process by
        // SIGPIPE.
        EXPECT_EQ(send(peer_, bytes.data(), bytes.size(), MSG_NOSIGNAL), static_cast<ssize_t>(bytes.size()));
    }

    // At most size bytes; fewer when the peer is silent for a while or gone.
    std::string read(std::size_t size, int milliseconds = 5000)
    {
        std::string bytes;
        pollfd waiting{peer_, POLLIN, 0};
        while (bytes.size() < size && poll(&waiting, 1, milliseconds) == 1) {
            char part[65536];
            // Asks for no more than is still missing, so later bytes stay in the socket. The
            // waiting time starts again for each part.
            const ssize_t count = recv(peer_, part, std::min(size - bytes.size(), sizeof part), 0);
            if (count <= 0)
                break;
            bytes.append(part, static_cast<std::size_t>(count));
        }
        return bytes;
    }

    void hangUp()
    {
        if (peer_ >= 0)
            close(peer_);
        peer_ = -1;
    }
    void stopListening()
    {
        if (listener_ >= 0)
            close(listener_);
        listener_ = -1;
    }

    std::uint16_t port = 0;

private:
    int listener_ = -1;
    int peer_ = -1;
};

// Runs step again and again until it says true; fails the test when it never does.
template <class Step>
bool eventually(Step step, std::chrono::milliseconds limit = std::chrono::seconds(30))
{
    const auto end = std::chrono::steady_clock::now() + limit;
    while (std::chrono::steady_clock::now() < end) {
        if (step())
            return true;
        // Waits on no descriptor at all, simply a pause of one millisecond.
        poll(nullptr, 0, 1);
    }
    ADD_FAILURE() << "waited in vain";
    return false;
}
