#pragma once

#include <mutex>

namespace LQuindle {

// Not recursive: a thread that holds it must not take it again.
class LMutex {
public:
    bool Lock()
    {
        mutex_.lock();
        return true;
    }
    bool UnLock()
    {
        mutex_.unlock();
        return true;
    }
    bool TryLock() { return mutex_.try_lock(); }

private:
    std::mutex mutex_;
};

// Holds a mutex from here to the end of the block.
class LLocker {
public:
    explicit LLocker(LMutex& mutex)
        : locked_(mutex.Lock())
        , mutex_(&mutex)
    {
    }
    ~LLocker()
    {
        if (locked_)
            mutex_->UnLock();
    }
    LLocker(const LLocker&) = delete;
    LLocker& operator=(const LLocker&) = delete;

private:
    bool locked_;
    LMutex* mutex_;
};

}
