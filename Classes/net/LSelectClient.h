// The TCP client of the session: it connects without blocking, queues what is sent and cuts what arrives into
// packets. The hub steps it once a frame. Engine thread only.
#pragma once

#include "net/ST_Packet.h"

#include <cstdint>
#include <string>
#include <sys/socket.h>
#include <vector>

namespace LQuindle {

class SelectClient {
public:
    static constexpr std::size_t kBufferSize = 163840;
    static constexpr int kConnectSeconds = 10;

    enum class State { Idle, Connected, Connecting, ConnectFailed, Closed };

    virtual ~SelectClient();
    SelectClient(const SelectClient&) = delete;
    SelectClient& operator=(const SelectClient&) = delete;

    // What is queued for one server never goes to another.
    void SetConnectInfo(const std::string& host, std::uint16_t port, bool receiveCipher, bool sendCipher);

    bool TryConnect(); // true: established or in progress
    int CloseConnection(); // -1: there was none
    bool Connecting(); // true: just established

    void Network_Update(float dt);

    // Takes out of the queue what its sender no longer waits for, once a connection has failed.
    void DropQueued(bool (*isGivenUp)(std::uint16_t id));

    // The bytes that went out now; the rest follows in later updates.
    std::size_t SendPacket(const ST_Packet& packet);

    // The next whole packet that has arrived, deciphered. A stream that cannot be cut closes the connection.
    bool NextPacket(ST_Packet& packet);

    bool HasSocket() const { return socket_ >= 0; }
    State GetState() const { return state_; }
    std::size_t PendingBytes() const { return sending_.size(); }

protected:
    SelectClient();
    virtual void connectComplete() = 0;
    virtual void connectFailed() = 0;

private:
    bool countSecond(float dt);
    void established();
    void failed();
    void reconnect();
    bool lookUp();
    bool connectNext();
    void tryElsewhere();
    void receive();
    std::size_t flush();
    void dropSentPackets();

    int socket_ = -1;
    State state_ = State::Idle;
    std::string host_;
    std::uint16_t port_ = 0;
    bool receiveCipher_ = false;
    bool sendCipher_ = false;
    float second_ = 0;
    int connectTicks_ = 0;
    bool mayReconnect_ = true; // once a second
    int failedStarts_ = 0; // reconnects that could not even begin, in a row

    struct Address {
        sockaddr_storage place{};
        socklen_t size = 0;
    };
    std::vector<Address> addresses_; // of the last look-up, kept for reconnects
    std::size_t nextAddress_ = 0;

    std::vector<char> received_;
    std::size_t receivedEnd_ = 0;
    std::size_t readPosition_ = 0;
    bool newStream_ = false; // half a packet of an earlier connection still lies in the buffer

    std::vector<char> sending_; // whole packets, enciphered
    std::size_t sent_ = 0; // of the first ones; they stay until they are out to the last byte
};

template <class Owner>
class LSelectClient final : public SelectClient {
public:
    explicit LSelectClient(Owner* owner)
        : owner_(owner)
    {
    }

private:
    void connectComplete() override { owner_->Network_Connect_Complete(); }
    void connectFailed() override { owner_->Network_Connect_Fail(); }

    Owner* owner_;
};

}
