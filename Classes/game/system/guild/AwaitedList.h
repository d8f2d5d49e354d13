// A list that a server sends as a begin, entries and an end. It takes them only while it is waited for: a late answer
// to an earlier question changes nothing.
//
//     members_.await();
//     hub().ZYRPlayer_PACKET_REQ_GUILD_MEMBER_LIST(guild);
#pragma once

#include <utility>
#include <vector>

template <class Record>
class AwaitedList {
public:
    void await() { isComplete_ = false; }
    bool isComplete() const { return isComplete_; }

    // False: nobody waits for it.
    bool begin()
    {
        if (!isComplete_)
            records.clear();
        return !isComplete_;
    }
    bool add(const std::vector<Record>& more)
    {
        if (!isComplete_)
            records.insert(records.end(), more.begin(), more.end());
        return !isComplete_;
    }
    bool finish() { return !std::exchange(isComplete_, true); }

    std::vector<Record> records;

private:
    bool isComplete_ = true;
};
