/*
 * Guards a flag with a mutex and a condition variable, so a signal given before the wait begins is
 * kept.
 */
#include "lib/LEvent.h"

#include <chrono>

namespace LQuindle {

void LEvent::SetSignalEvent()
{
    const std::lock_guard lock(mutex_);
    signalled_ = true;
    if (manualReset_)
        condition_.notify_all();
    else
        condition_.notify_one();
}

void LEvent::ResetSignalEvent()
{
    const std::lock_guard lock(mutex_);
    signalled_ = false;
}

int LEvent::WaitSignalEvent(unsigned milliseconds)
{
    std::unique_lock lock(mutex_);
    const auto isSignalled = [this] { return signalled_; };
    if (milliseconds == kNoLimit)
        condition_.wait(lock, isSignalled);
    else if (!condition_.wait_for(lock, std::chrono::milliseconds(milliseconds), isSignalled))
        return kTimedOut;
    // Taken back while the mutex is still held, so no second waiter sees it. Several signals
    // before one wait count once.
    if (!manualReset_)
        signalled_ = false;
    return kSignalled;
}

}
