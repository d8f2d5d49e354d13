// The requests whose answer the player waits for. Each ends for the screens with its reply, with AbsLayer::discardData
// when the reply doesn't reach them, or with a data load (reply::DataLoaded), after which they wait for nothing.
#pragma once

#include <cstdint>
#include <span>

enum class IfLost : std::uint8_t {
    AskAgain, // a question, or an order that is carried out only once however often it comes
    LoadAnew, // an order: it may have been carried out and paid for, so that it never goes out twice
};

struct AwaitedRequest {
    std::uint16_t request, reply; // of a list: the reply that ends it
    IfLost ifLost;
};

std::span<const AwaitedRequest> awaitedRequests();
const AwaitedRequest* findAwaited(std::uint16_t request); // null: nobody waits for an answer

// The report of a battle is kept until there is a connection: what was fought for isn't fought again.
bool isBattleReport(std::uint16_t request);
