// Downloads and posts run one after another on a thread of their own; the hub hands the results over once a frame.
#pragma once

#include "lib/LEvent.h"
#include "lib/LMutex.h"

#include <atomic>
#include <chrono>
#include <cstdint>
#include <list>
#include <string>
#include <thread>

class NewFile;

namespace LQuindle {

enum E_ASYNCHTTP_METHOD_TYPE : std::uint8_t { ASYNCHTTP_GET = 1, ASYNCHTTP_POST = 2 };

enum E_ASYNCHTTP_OBJ_STATUS : std::uint8_t {
    ASYNCHTTP_QUEUED = 1,
    ASYNCHTTP_PROGRESS = 2,
    ASYNCHTTP_DONE = 3,
    ASYNCHTTP_CANCELLED = 4, // never delivered
    ASYNCHTTP_NETWORK_ERROR = 5,
    ASYNCHTTP_ERROR = 6,
    ASYNCHTTP_NOT_FOUND = 7,
    ASYNCHTTP_WRITE_ERROR = 8,
};

// One request, from the queue to its result.
struct ST_AsyncHttpObj {
    static constexpr std::size_t kMaxText = 259; // of the URL, the body and the path

    std::uint8_t status = ASYNCHTTP_QUEUED; // guarded by the manager's mutex
    E_ASYNCHTTP_METHOD_TYPE method = ASYNCHTTP_GET;
    std::uint16_t id = 0;
    std::string url;
    std::string postBody;
    std::string downloadPath; // empty: the response stays in memory
    bool script = false;
    std::atomic<bool> cancel{false};
    std::atomic<std::uint8_t> progress{0}; // percent
    std::string response;
};

struct ST_Response_AsyncHttpObj {
    std::uint8_t status;
    std::uint16_t id; // the caller's number for the request
    std::uint8_t script;
    std::uint8_t progress;
    std::uint32_t length;
    const char* data; // terminated; valid during the delivery only; null for files
};

// What libcurl calls during a transfer.
int ProgressData_Callback(void* record, std::int64_t total, std::int64_t now, std::int64_t, std::int64_t);
std::size_t ResponseData_Callback(const char* data, std::size_t size, std::size_t count, void* record);
std::size_t Download_Callback(const char* data, std::size_t size, std::size_t count, void* file);
std::size_t SendPostData_CallBack(char* buffer, std::size_t size, std::size_t count, void* reader);

class AsyncHttpMgr {
public:
    struct Patience {
        std::chrono::seconds connecting{10};
        std::chrono::seconds silence{15};
    };

    virtual ~AsyncHttpMgr() = default;
    AsyncHttpMgr(const AsyncHttpMgr&) = delete;
    AsyncHttpMgr& operator=(const AsyncHttpMgr&) = delete;

    // Refuses a missing or overlong text and an unknown method.
    bool Req_AsyncHttp(std::uint16_t id, const char* url, const char* postBody, E_ASYNCHTTP_METHOD_TYPE method,
        const char* downloadPath);

    // Delivers the progress of the running transfer and the results of finished ones, on the caller's thread.
    void Update();

protected:
    explicit AsyncHttpMgr(Patience patience);
    void shutDown();
    virtual void deliver(const ST_Response_AsyncHttpObj& result) = 0;

private:
    static int AsyncHttpThread(AsyncHttpMgr* manager);
    void RunAsyncHttpThread();
    ST_AsyncHttpObj* nextRequest();
    std::uint8_t transfer(ST_AsyncHttpObj& request) const;

    const Patience patience_;
    std::list<ST_AsyncHttpObj> queue_; // oldest first
    LMutex mutex_;
    LEvent wakeUp_{false, false};
    std::atomic<bool> running_{true};
    std::thread thread_; // last: it uses all the others
};

template <class Owner>
class LTAsyncHttpMgr final : public AsyncHttpMgr {
public:
    explicit LTAsyncHttpMgr(Owner* owner, Patience patience = {})
        : AsyncHttpMgr(patience)
        , owner_(owner)
    {
    }
    ~LTAsyncHttpMgr() override { shutDown(); }

private:
    void deliver(const ST_Response_AsyncHttpObj& result) override { owner_->Update_HttpAsyncData(result); }

    Owner* owner_;
};

}
