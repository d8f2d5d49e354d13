/*
 * Carries bytes over TCP without ever blocking the server. A Listener hands out connected Sockets;
 * a Stream collects arrivals in one buffer and sends from another, stopping when the system has no
 * more to give or take. Other failures close the socket.
 */
#include "Stream.h"

#include <arpa/inet.h>
#include <cerrno>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

namespace server {
namespace {

constexpr std::size_t kMostWaiting = 1 << 20; // a peer that sends faster than it is served waits

// Valid only right after a failed call, before errno changes. An interrupted call counts too and
// is tried again later.
bool wouldBlock()
{
    return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR;
}

}

// The handle is forgotten first, so a second close can't hit a descriptor that was given out anew.
void Socket::close()
{
    if (handle_ >= 0)
        ::close(std::exchange(handle_, -1));
}

Listener::Listener(std::uint16_t port)
    : socket_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0))
{
    const int on = 1;
    setsockopt(handle(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    socklen_t size = sizeof address;
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(port);
    const auto plain = reinterpret_cast<sockaddr*>(&address);
    if (bind(handle(), plain, size) != 0 || listen(handle(), 16) != 0 || getsockname(handle(), plain, &size) != 0)
        throw std::system_error(errno, std::generic_category(), "port " + std::to_string(port));
    // For port 0 the system picks one, so the real number is read back.
    port_ = ntohs(address.sin_port);
}

std::optional<Socket> Listener::accept() const
{
    const int peer = accept4(handle(), nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
    if (peer < 0)
        return std::nullopt;
    const int on = 1;
    setsockopt(peer, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    return Socket(peer);
}

void Stream::receive()
{
    char part[65536];
    // Checked before each read, so the buffer may pass the limit by less than one part.
    while (isOpen() && in.size() < kMostWaiting) {
        const ssize_t count = recv(handle(), part, sizeof part, 0);
        if (count > 0)
            in.append(part, static_cast<std::size_t>(count));
        else if (count < 0 && wouldBlock())
            return;
        else
            close();
    }
}

void Stream::flush()
{
    std::size_t sent = 0;
    while (isOpen() && sent < out.size()) {
        const ssize_t count = send(handle(), out.data() + sent, out.size() - sent, MSG_NOSIGNAL);
        if (count > 0)
            sent += static_cast<std::size_t>(count);
        else if (wouldBlock())
            break;
        else
            close();
    }
    // The unsent rest stays for the next call; a last word closes only once all is out.
    out.erase(0, sent);
    if (isLastWord_ && out.empty())
        close();
}

}
