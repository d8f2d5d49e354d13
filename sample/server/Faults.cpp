/*
 * Reads orders for faults from text, hands them out to matching requests and applies them to the
 * bytes of an answer. An order is used up by being taken, and spoil then works on the answer
 * already waiting in the stream.
 */
#include "Faults.h"

#include "Stream.h"

#include <algorithm>
#include <charconv>

namespace server {
namespace {

constexpr struct {
    std::string_view name;
    Fault::Kind kind;
} kKinds[] = {
    {"silence", Fault::Silence},
    {"half", Fault::Half},
    {"hangup", Fault::HangUp},
    {"refuse", Fault::Refuse},
    {"length", Fault::WrongLength},
};

// Cuts off the text before the next colon. Without a colon it takes the remainder and leaves
// nothing, so further calls yield empty parts.
std::string_view nextPart(std::string_view& rest)
{
    const std::size_t end = std::min(rest.find(':'), rest.size());
    const std::string_view part = rest.substr(0, end);
    rest.remove_prefix(std::min(end + 1, rest.size()));
    return part;
}

// Text that doesn't start with a number, or one too large for an int, gives the fallback.
int number(std::string_view text, int otherwise)
{
    int value = otherwise;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}

}

// "refuse:42:7" becomes Refuse for request 42 with value 7, once.
Fault Fault::parse(std::string_view text)
{
    const std::string_view name = nextPart(text);
    const auto row = std::find_if(
        std::begin(kKinds), std::end(kKinds), [&](const auto& candidate) { return candidate.name == name; });
    if (row == std::end(kKinds))
        return {};
    Fault fault{row->kind, std::string(nextPart(text))};
    fault.value = number(nextPart(text), 0);
    fault.times = number(nextPart(text), 1);
    return fault;
}

template <class Matches>
Fault Faults::take(Matches matches)
{
    // The earliest added match wins, so an order for any request hides later ones.
    const auto found = std::find_if(faults_.begin(), faults_.end(),
        [&](const Fault& fault) { return fault.request.empty() || matches(fault.request); });
    if (found == faults_.end())
        return {};
    // Copied, as the entry may be erased below.
    const Fault fault = *found;
    // A count of 2 serves two requests; one of 0 or less is never lowered.
    if (found->times > 0 && --found->times == 0)
        faults_.erase(found);
    return fault;
}

Fault Faults::takeForPacket(std::uint16_t id)
{
    return take([name = std::to_string(id)](const std::string& request) { return request == name; });
}

Fault Faults::takeForPath(std::string_view path)
{
    return take([path](const std::string& request) { return path.starts_with(request); });
}

void spoil(Stream& stream, std::size_t begin, const Fault& fault)
{
    // Only bytes from begin on belong to this answer; earlier ones stay untouched.
    const std::size_t size = stream.out.size() - begin;
    switch (fault.kind) {
    case Fault::Silence:
        stream.out.resize(begin);
        break;
    case Fault::Half:
        stream.out.resize(begin + size / 2);
        stream.closeWhenSent();
        break;
    case Fault::WrongLength:
        if (size >= 2) {
            // Low byte first: 300 becomes 0x2C, 0x01.
            stream.out[begin] = static_cast<char>(fault.value & 0xFF);
            stream.out[begin + 1] = static_cast<char>(fault.value >> 8);
        }
        break;
    default:
        break;
    }
}

}
