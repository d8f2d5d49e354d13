// Sockets that never block: what arrives and what is to go out wait in strings.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>

namespace server {

class Socket {
public:
    explicit Socket(int handle)
        : handle_(handle)
    {
    }
    Socket(Socket&& other) noexcept
        : handle_(std::exchange(other.handle_, -1))
    {
    }
    Socket& operator=(Socket&&) = delete;
    ~Socket() { close(); }

    void close();
    int handle() const { return handle_; }

private:
    int handle_;
};

// Listens on this machine only. Port 0 takes a free one; a port that is taken throws.
class Listener {
public:
    explicit Listener(std::uint16_t port);

    std::optional<Socket> accept() const;
    std::uint16_t port() const { return port_; }
    int handle() const { return socket_.handle(); }

private:
    Socket socket_;
    std::uint16_t port_ = 0;
};

class Stream {
public:
    explicit Stream(Socket socket)
        : socket_(std::move(socket))
    {
    }

    void receive();
    void flush();
    void closeWhenSent() { isLastWord_ = true; }
    void close() { socket_.close(); }
    bool isOpen() const { return socket_.handle() >= 0; }
    int handle() const { return socket_.handle(); }

    std::string in;
    std::string out;

private:
    Socket socket_;
    bool isLastWord_ = false;
};

}
