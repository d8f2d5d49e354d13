/*
 * Runs HTTP transfers through libcurl on one worker thread and hands the results back on the
 * thread that calls Update(). Req_AsyncHttp() queues a request and signals the worker, which takes
 * the oldest queued one, performs it without the lock and stores its final status under the lock.
 * The queue and each status belong to mutex_, while cancel and progress are atomics that the
 * libcurl callbacks use in mid-transfer. shutDown() must run before the manager is destroyed,
 * since it joins the thread.
 */
#include "net/LTAsyncHttpMgr.h"

#include "lib/NewFile.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <curl/curl.h>
#include <limits>
#include <memory>
#include <new>
#include <string_view>
#include <utility>
#include <vector>

namespace LQuindle {
namespace {

struct BodyReader {
    std::string_view left;
    ST_AsyncHttpObj* request;
};

bool fits(const char* text)
{
    return !text || std::strlen(text) <= ST_AsyncHttpObj::kMaxText;
}

ST_Response_AsyncHttpObj resultOf(const ST_AsyncHttpObj& request)
{
    // While a transfer runs, the worker may still be appending to response, so a progress report
    // carries no pointer into it. A failed request does hand over whatever has arrived.
    const bool hasData = request.status != ASYNCHTTP_PROGRESS && request.downloadPath.empty();
    return {request.status, request.id, request.script, request.progress,
        hasData ? static_cast<std::uint32_t>(request.response.size()) : 0,
        hasData ? request.response.c_str() : nullptr};
}

std::uint8_t statusOf(CURLcode result, long answer, const ST_AsyncHttpObj& request)
{
    // Goes first, because a callback that sees the cancel makes libcurl fail with an abort or a
    // write error, which would otherwise be taken for a real one.
    if (request.cancel)
        return ASYNCHTTP_CANCELLED;
    switch (result) {
    case CURLE_OK:
        if (answer == 404)
            return ASYNCHTTP_NOT_FOUND;
        if (answer != 200)
            return ASYNCHTTP_ERROR;
        // A 200 with an empty body counts as not found, unless the body went to a file.
        return request.downloadPath.empty() && request.response.empty() ? ASYNCHTTP_NOT_FOUND : ASYNCHTTP_DONE;
    case CURLE_COULDNT_CONNECT:
    case CURLE_RECV_ERROR:
        return ASYNCHTTP_NETWORK_ERROR;
    case CURLE_WRITE_ERROR:
        return ASYNCHTTP_WRITE_ERROR;
    default:
        return ASYNCHTTP_ERROR;
    }
}

class Transfer {
public:
    Transfer()
        : handle_(curl_easy_init(), curl_easy_cleanup)
        , ready_(handle_ != nullptr)
    {
    }

    template <class Value>
    void set(CURLoption option, Value value)
    {
        // curl_easy_setopt is variadic, so the value must already have the type that the option
        // reads, hence 1L and the casts to long in transfer(). One failed option keeps ready_
        // false for good.
        ready_ = ready_ && curl_easy_setopt(handle_.get(), option, value) == CURLE_OK;
    }
    bool ready() const { return ready_; }
    CURLcode perform() { return curl_easy_perform(handle_.get()); }
    long answer() const
    {
        long code = 0;
        curl_easy_getinfo(handle_.get(), CURLINFO_RESPONSE_CODE, &code);
        return code;
    }

private:
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle_;
    bool ready_;
};

}

int ProgressData_Callback(void* record, std::int64_t total, std::int64_t now, std::int64_t, std::int64_t)
{
    auto& request = *static_cast<ST_AsyncHttpObj*>(record);
    // The total is 0 while the size is unknown, and the last percentage then stays. 512 of 2048
    // bytes give 25.
    if (total > 0)
        request.progress = static_cast<std::uint8_t>(std::clamp<std::int64_t>(now * 100 / total, 0, 100));
    return request.cancel ? 1 : 0;
}

std::size_t ResponseData_Callback(const char* data, std::size_t size, std::size_t count, void* record)
{
    auto& request = *static_cast<ST_AsyncHttpObj*>(record);
    const std::size_t bytes = size * count;
    if (request.cancel)
        return 0;
    try {
        // resultOf() reports the length in 32 bits. Since each append has to pass this check, the
        // subtraction can't wrap. The 0 returned on failure makes libcurl end the transfer with
        // CURLE_WRITE_ERROR.
        if (bytes > std::numeric_limits<std::uint32_t>::max() - request.response.size())
            throw std::bad_alloc();
        request.response.append(data, bytes);
    } catch (const std::exception&) {
        std::puts("not enough memory (realloc returned nullptr)");
        return 0;
    }
    return bytes;
}

std::size_t Download_Callback(const char* data, std::size_t size, std::size_t count, void* file)
{
    return static_cast<NewFile*>(file)->write(data, size * count) ? count * size : 0;
}

std::size_t SendPostData_CallBack(char* buffer, std::size_t size, std::size_t count, void* reader)
{
    auto& body = *static_cast<BodyReader*>(reader);
    if (body.request->cancel)
        return CURL_READFUNC_ABORT;
    // Copies as much as fits or is left; once nothing is left, the 0 tells libcurl that the body
    // has ended.
    const std::size_t copied = body.left.copy(buffer, size * count);
    body.left.remove_prefix(copied);
    return copied;
}

AsyncHttpMgr::AsyncHttpMgr(Patience patience)
    : patience_(patience)
{
    static const CURLcode initialised = curl_global_init(CURL_GLOBAL_ALL);
    (void)initialised;
    // The worker doesn't call deliver(), so it may start before the derived class is constructed.
    thread_ = std::thread(AsyncHttpThread, this);
}

void AsyncHttpMgr::shutDown()
{
    running_ = false;
    {
        const LLocker lock(mutex_);
        // Only the request in transfer stays, because the worker holds a pointer to it; its cancel
        // flag then makes the callbacks stop libcurl.
        queue_.remove_if([](const ST_AsyncHttpObj& request) { return request.status != ASYNCHTTP_PROGRESS; });
        for (ST_AsyncHttpObj& request : queue_)
            request.cancel = true;
    }
    wakeUp_.SetSignalEvent();
    thread_.join();
}

bool AsyncHttpMgr::Req_AsyncHttp(
    std::uint16_t id, const char* url, const char* postBody, E_ASYNCHTTP_METHOD_TYPE method, const char* downloadPath)
{
    if (!url || !*url || (method != ASYNCHTTP_GET && method != ASYNCHTTP_POST))
        return false;
    if (!fits(url) || !fits(downloadPath) || (method == ASYNCHTTP_POST && !fits(postBody)))
        return false;
    {
        // The request is filled in under the lock, so the worker can't pick up a half-written one.
        // List nodes don't move, so the worker's pointer survives later additions.
        const LLocker lock(mutex_);
        ST_AsyncHttpObj& request = queue_.emplace_back();
        request.method = method;
        request.id = id;
        request.url = url;
        request.postBody = method == ASYNCHTTP_POST && postBody ? postBody : "";
        request.downloadPath = downloadPath ? downloadPath : "";
        request.script = request.url.find(".php") != std::string::npos;
    }
    wakeUp_.SetSignalEvent();
    return true;
}

void AsyncHttpMgr::Update()
{
    std::vector<ST_Response_AsyncHttpObj> progress;
    std::list<ST_AsyncHttpObj> finished;
    {
        const LLocker lock(mutex_);
        for (auto request = queue_.begin(); request != queue_.end();) {
            // Steps on first, because splice takes the node, and the iterator with it, into the
            // other list.
            const auto current = request++;
            if (current->status == ASYNCHTTP_PROGRESS)
                progress.push_back(resultOf(*current));
            else if (current->status != ASYNCHTTP_QUEUED)
                finished.splice(finished.end(), queue_, current);
        }
    }
    // Delivered after the lock is released, so a handler may queue a new request. The finished
    // list keeps the response texts alive until Update() returns.
    for (const ST_Response_AsyncHttpObj& report : progress)
        deliver(report);
    for (const ST_AsyncHttpObj& request : finished)
        if (request.status != ASYNCHTTP_CANCELLED)
            deliver(resultOf(request));
}

int AsyncHttpMgr::AsyncHttpThread(AsyncHttpMgr* manager)
{
    manager->RunAsyncHttpThread();
    return 0;
}

void AsyncHttpMgr::RunAsyncHttpThread()
{
    while (running_) {
        ST_AsyncHttpObj* const request = nextRequest();
        if (!request) {
            wakeUp_.WaitSignalEvent(LEvent::kNoLimit);
            continue;
        }
        const std::uint8_t status = transfer(*request);
        const LLocker lock(mutex_);
        // Once the lock is released, Update() may take and destroy the request, so the worker
        // mustn't touch it again.
        request->status = status;
    }
}

ST_AsyncHttpObj* AsyncHttpMgr::nextRequest()
{
    const LLocker lock(mutex_);
    for (ST_AsyncHttpObj& request : queue_)
        if (request.status == ASYNCHTTP_QUEUED && !request.cancel) {
            request.status = ASYNCHTTP_PROGRESS;
            return &request;
        }
    return nullptr;
}

std::uint8_t AsyncHttpMgr::transfer(ST_AsyncHttpObj& request) const
{
    const bool toFile = !request.downloadPath.empty();
    NewFile file(request.downloadPath);
    if (toFile && !file.isOpen())
        return ASYNCHTTP_ERROR;

    Transfer curl;
    curl.set(CURLOPT_URL, request.url.c_str());
    // Addresses of pictures and archives come from servers.
    curl.set(CURLOPT_PROTOCOLS_STR, "http,https");
    // libcurl calls no progress callback by default, and that callback is also what cancels a
    // transfer while no data arrives.
    curl.set(CURLOPT_NOPROGRESS, 0L);
    curl.set(CURLOPT_XFERINFOFUNCTION, ProgressData_Callback);
    curl.set(CURLOPT_XFERINFODATA, &request);
    curl.set(CURLOPT_WRITEFUNCTION, toFile ? Download_Callback : ResponseData_Callback);
    curl.set(CURLOPT_WRITEDATA, toFile ? static_cast<void*>(&file) : &request);

    BodyReader body{request.postBody, &request};
    curl.set(CURLOPT_POST, request.method == ASYNCHTTP_POST ? 1L : 0L);
    if (request.method == ASYNCHTTP_POST) {
        curl.set(CURLOPT_READFUNCTION, SendPostData_CallBack);
        curl.set(CURLOPT_READDATA, &body);
        // Without CURLOPT_POSTFIELDS libcurl draws the body from the read callback, and it learns
        // the length from here.
        curl.set(CURLOPT_POSTFIELDSIZE, static_cast<long>(request.postBody.size()));
    }

    curl.set(CURLOPT_NOSIGNAL, 1L);
    curl.set(CURLOPT_CONNECTTIMEOUT, static_cast<long>(patience_.connecting.count()));
    curl.set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    // Ends a transfer that stays below one byte a second for this long. The total time has no
    // limit, so a slow but steady download may finish.
    curl.set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(patience_.silence.count()));
    curl.set(CURLOPT_SSL_VERIFYPEER, 1L);
    curl.set(CURLOPT_SSL_VERIFYHOST, 2L);
    if (!curl.ready())
        return ASYNCHTTP_ERROR;

    const CURLcode result = curl.perform();
    const std::uint8_t status = statusOf(result, curl.answer(), request);
    // The file is committed only after a complete answer with 200; if that fails, a good transfer
    // still ends as a write error.
    if (toFile && status == ASYNCHTTP_DONE && !file.commit())
        return ASYNCHTTP_WRITE_ERROR;
    return status;
}

}
