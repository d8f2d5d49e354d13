#pragma once

#include <condition_variable>
#include <mutex>

namespace LQuindle {

// Lets threads wait until another one signals. With auto reset each signal lets one waiter through; with manual
// reset all pass until the event is reset.
class LEvent {
public:
    static constexpr unsigned kNoLimit = 0xFFFFFFFF;
    static constexpr int kSignalled = 0;
    static constexpr int kTimedOut = 258;

    LEvent(bool manualReset, bool initialState)
        : manualReset_(manualReset)
        , signalled_(initialState)
    {
    }

    void SetSignalEvent();
    void ResetSignalEvent();

    // 0 milliseconds polls.
    int WaitSignalEvent(unsigned milliseconds);

private:
    std::mutex mutex_;
    std::condition_variable condition_;
    const bool manualReset_;
    bool signalled_;
};

}
