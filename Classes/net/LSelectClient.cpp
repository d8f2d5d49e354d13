/*
 * Runs one non-blocking TCP connection from Network_Update, which connects, flushes and receives
 * according to the state. SendPacket appends enciphered packets to a queue that outlives the
 * connection; a closed connection with something queued is opened again. Arriving bytes gather in
 * one buffer, from which the owner takes packets with NextPacket. The owner should call that until
 * it returns false, because only then is the used space freed.
 */
#include "net/LSelectClient.h"

#include "net/LSecurity.h"

#include <cerrno>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace LQuindle {
namespace {

constexpr std::size_t kMaxHost = 64;
constexpr std::size_t kReceiveAtOnce = 16380;

// Reads errno, so nothing that may change it can come between the failed call and this.
bool wouldBlock()
{
    return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR;
}

std::uint16_t numberAt(const char* bytes)
{
    std::uint16_t number = 0;
    // Packets lie at any offset in the buffers, so the number is copied out rather than read
    // through a cast pointer.
    std::memcpy(&number, bytes, sizeof number);
    return number;
}

std::uint16_t lengthAt(const char* packet)
{
    return numberAt(packet);
}

void cipher(char* packet, std::uint16_t length)
{
    // The length in the first two bytes stays plain, so a stream can be cut and the queue walked
    // without deciphering. The key starts afresh at the third byte of each packet. The length must
    // be at least 2, or the count would wrap.
    LSecurity::LSecuirty_EncryptDecrypt(reinterpret_cast<unsigned char*>(packet) + 2, length - 2u, nullptr, 0);
}

int openSocket(int family)
{
    const int fd = socket(family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_TCP);
    const int off = 0, on = 1;
    if (fd >= 0) // some requests are several small packets
        setsockopt(fd, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    // Lets an IPv6 socket reach IPv4-mapped addresses too.
    if (fd >= 0 && family == AF_INET6)
        setsockopt(fd, IPPROTO_IPV6, IPV6_V6ONLY, &off, sizeof off);
    return fd;
}

}

SelectClient::SelectClient()
    : received_(kBufferSize)
{
    sending_.reserve(kBufferSize);
}

SelectClient::~SelectClient()
{
    // Calls no virtual method, which matters because the derived part is already gone here.
    CloseConnection();
}

void SelectClient::SetConnectInfo(const std::string& host, std::uint16_t port, bool receiveCipher, bool sendCipher)
{
    const std::string kept = host.substr(0, kMaxHost);
    // Compared after the cut to 64 characters, or a longer name would look new each time and lose
    // its queue. For the same server the queue and the addresses stay.
    if (kept != host_ || port != port_) {
        sending_.clear();
        sent_ = 0;
        addresses_.clear();
    }
    host_ = kept;
    port_ = port;
    receiveCipher_ = receiveCipher;
    sendCipher_ = sendCipher;
}

bool SelectClient::TryConnect()
{
    if (HasSocket())
        return false;
    failedStarts_ = 0;
    return lookUp() && connectNext();
}

// Blocks, so it is done only where the player has asked for a connection.
bool SelectClient::lookUp()
{
    addrinfo hints{};
    hints.ai_family = AF_UNSPEC;
    hints.ai_socktype = SOCK_STREAM;
    hints.ai_protocol = IPPROTO_TCP;
    addrinfo* found = nullptr;
    if (getaddrinfo(host_.c_str(), std::to_string(port_).c_str(), &hints, &found) != 0)
        return false;
    addresses_.clear();
    nextAddress_ = 0;
    for (const addrinfo* address = found; address; address = address->ai_next) {
        addresses_.emplace_back();
        std::memcpy(&addresses_.back().place, address->ai_addr, address->ai_addrlen);
        addresses_.back().size = address->ai_addrlen;
    }
    freeaddrinfo(found);
    return true;
}

// False: no address is left, or none could be tried.
bool SelectClient::connectNext()
{
    while (nextAddress_ < addresses_.size()) {
        // Moves on before the attempt, so that tryElsewhere continues with the following address.
        const Address& address = addresses_[nextAddress_++];
        socket_ = openSocket(address.place.ss_family);
        if (socket_ < 0)
            continue;
        // Only marks the received bytes as old; whole packets among them can still be taken until
        // receive() clears the buffer.
        newStream_ = true;
        // The new connection knows nothing of a packet sent by half, so it goes out again from its
        // first byte.
        sent_ = 0;
        connectTicks_ = 0;
        if (connect(socket_, reinterpret_cast<const sockaddr*>(&address.place), address.size) == 0) {
            established();
            return true;
        }
        if (errno == EINPROGRESS) {
            state_ = State::Connecting;
            return true;
        }
        close(socket_);
        socket_ = -1;
    }
    return false;
}

int SelectClient::CloseConnection()
{
    if (!HasSocket())
        return -1;
    // The queue is left alone, and that is what makes Network_Update reconnect.
    shutdown(socket_, SHUT_RDWR);
    close(socket_);
    socket_ = -1;
    state_ = State::Closed;
    return 0;
}

bool SelectClient::Connecting()
{
    pollfd waiting{socket_, POLLIN | POLLOUT, 0};
    const int ready = poll(&waiting, 1, 0);
    if (ready == 0 || (ready < 0 && errno == EINTR))
        return false;
    int error = 0;
    socklen_t size = sizeof error;
    // A refused connection is writable too.
    if (ready < 0 || getsockopt(socket_, SOL_SOCKET, SO_ERROR, &error, &size) != 0 || error != 0) {
        tryElsewhere();
        return false;
    }
    established();
    return true;
}

void SelectClient::established()
{
    // Set before the callback, so that what the owner sends from it goes out at once. The callback
    // may also close the connection, hence the check after it.
    state_ = State::Connected;
    connectComplete();
    if (state_ == State::Connected)
        flush();
}

// One dead machine behind a name is no failure yet.
void SelectClient::tryElsewhere()
{
    CloseConnection();
    if (!connectNext())
        failed();
}

void SelectClient::failed()
{
    CloseConnection();
    // Must follow CloseConnection, which sets Closed; in that state Network_Update would go on
    // reconnecting by itself.
    state_ = State::ConnectFailed;
    connectFailed();
}

void SelectClient::reconnect()
{
    if (!mayReconnect_)
        return;
    // Allows one attempt until countSecond grants the next, however often packets are sent
    // meanwhile.
    mayReconnect_ = false;
    nextAddress_ = 0;
    if ((!addresses_.empty() || lookUp()) && connectNext())
        failedStarts_ = 0;
    else if (++failedStarts_ > kConnectSeconds) // as patient as with a server that is silent
        failed();
}

void SelectClient::DropQueued(bool (*isGivenUp)(std::uint16_t id))
{
    if (HasSocket())
        return;
    sent_ = 0;
    for (std::size_t at = 0; at < sending_.size();) {
        const std::uint16_t length = lengthAt(sending_.data() + at);
        const auto begin = sending_.begin() + static_cast<std::ptrdiff_t>(at);
        char header[ST_Packet::kHeaderSize];
        // Works on a copy, since the queue stays enciphered. The header can be deciphered alone
        // because the key restarts with each packet.
        std::copy_n(begin, sizeof header, header);
        if (sendCipher_)
            cipher(header, sizeof header);
        if (isGivenUp(numberAt(header + 2)))
            sending_.erase(begin, begin + length);
        else
            at += length;
    }
}

bool SelectClient::countSecond(float dt)
{
    second_ += dt;
    if (second_ <= 1)
        return false;
    // Keeps the remainder: 0.7 and a frame of 0.5 count a second and leave 0.2.
    second_ -= 1;
    mayReconnect_ = true;
    return true;
}

void SelectClient::Network_Update(float dt)
{
    const bool wholeSecond = countSecond(dt);
    switch (state_) {
    case State::Connecting:
        // After more than ten counted seconds the next address gets its turn.
        if (wholeSecond && ++connectTicks_ > kConnectSeconds)
            tryElsewhere();
        else
            Connecting();
        break;
    case State::Closed:
        if (!sending_.empty() && !HasSocket())
            reconnect();
        break;
    case State::Connected:
        flush();
        // The flush may have closed the socket.
        if (state_ == State::Connected)
            receive();
        break;
    default:
        break;
    }
}

void SelectClient::receive()
{
    if (newStream_) {
        receivedEnd_ = readPosition_ = 0;
        newStream_ = false;
    }
    // Reading pauses until there is room for a packet of the largest size.
    if (receivedEnd_ + ST_Packet::kMaxSize > received_.size())
        return;
    const ssize_t count = recv(socket_, received_.data() + receivedEnd_, kReceiveAtOnce, MSG_DONTWAIT);
    if (count > 0)
        receivedEnd_ += static_cast<std::size_t>(count);
    else if (count == 0 || !wouldBlock())
        CloseConnection();
}

bool SelectClient::NextPacket(ST_Packet& packet)
{
    char* next = received_.data() + readPosition_;
    const std::size_t waiting = receivedEnd_ - readPosition_;
    const std::uint16_t length = waiting >= ST_Packet::kHeaderSize ? lengthAt(next) : 0;
    // After an impossible length the start of the next packet cannot be found, so the rest is
    // thrown away.
    if (waiting >= ST_Packet::kHeaderSize && (length < ST_Packet::kHeaderSize || length > ST_Packet::kMaxSize)) {
        receivedEnd_ = readPosition_ = 0;
        CloseConnection();
        return false;
    }
    if (waiting < ST_Packet::kHeaderSize || waiting < length) {
        // Moves the unfinished packet to the front, where the rest of it will be appended; the two
        // ranges may overlap.
        std::memmove(received_.data(), next, waiting);
        receivedEnd_ = waiting;
        readPosition_ = 0;
        return false;
    }
    // Done in place and once only, as the position moves past the packet right after; a second
    // pass would encipher it again.
    if (receiveCipher_)
        cipher(next, length);
    packet.assign(next, length);
    readPosition_ += length;
    return true;
}

std::size_t SelectClient::SendPacket(const ST_Packet& packet)
{
    // Zero is returned for a refused packet as well as for one that is merely queued. A positive
    // result may include bytes of earlier packets.
    if (packet.length < ST_Packet::kHeaderSize || packet.length > ST_Packet::kMaxSize
        || sending_.size() + packet.length > kBufferSize)
        return 0;
    const char* bytes = reinterpret_cast<const char*>(&packet);
    sending_.insert(sending_.end(), bytes, bytes + packet.length);
    if (sendCipher_)
        cipher(sending_.data() + sending_.size() - packet.length, packet.length);
    if (state_ == State::Connected)
        return flush();
    if (!HasSocket())
        reconnect();
    return 0;
}

std::size_t SelectClient::flush()
{
    const std::size_t before = sent_;
    while (sent_ < sending_.size()) {
        const ssize_t count =
            send(socket_, sending_.data() + sent_, sending_.size() - sent_, MSG_NOSIGNAL | MSG_DONTWAIT);
        if (count > 0) {
            sent_ += static_cast<std::size_t>(count);
            continue;
        }
        if (count < 0 && errno == EINTR)
            continue;
        // A full socket buffer just ends the loop; other errors close the connection, with the
        // unsent packets still queued.
        if (!wouldBlock())
            CloseConnection();
        break;
    }
    // Taken before dropSentPackets lowers sent_.
    const std::size_t count = sent_ - before;
    dropSentPackets();
    return count;
}

void SelectClient::dropSentPackets()
{
    std::size_t whole = 0;
    // With packets of 100 and 50 bytes and 120 sent, the first is removed and sent_ becomes 20,
    // the part of the second that is out.
    while (whole < sent_ && whole + lengthAt(sending_.data() + whole) <= sent_)
        whole += lengthAt(sending_.data() + whole);
    sending_.erase(sending_.begin(), sending_.begin() + static_cast<std::ptrdiff_t>(whole));
    sent_ -= whole;
}

}
