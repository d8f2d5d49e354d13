// How the server misbehaves when it is told to: what clients must live with, on demand.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace server {

class Stream;

struct Fault {
    enum Kind {
        None,
        Silence, // the request is served, the answer is lost
        Half, // half of the answer, then the connection ends
        HangUp, // the connection ends before the request is served
        Refuse, // the request is not served; value is the result code, or the status of a web server
        WrongLength, // the answer states value as its length
    };

    Kind kind = None;
    std::string request; // a packet id, or how the path of a download begins; empty: any
    int value = 0;
    int times = 1; // below 0: for ever

    // "kind[:request[:value[:times]]]" with the kinds silence, half, hangup, refuse, length; None when it is not that.
    static Fault parse(std::string_view text);
};

class Faults {
public:
    void add(Fault fault) { faults_.push_back(std::move(fault)); }
    void clear() { faults_.clear(); }

    // The fault that this request meets.
    Fault takeForPacket(std::uint16_t id);
    Fault takeForPath(std::string_view path);

private:
    template <class Matches>
    Fault take(Matches matches);

    std::vector<Fault> faults_;
};

// Does to an answer, which begins at that place of what is to be sent, what the fault asks for.
void spoil(Stream& stream, std::size_t begin, const Fault& fault);

}
