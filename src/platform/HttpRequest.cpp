/*
 * Carries out HTTP requests on one background thread with libcurl's multi interface. A request
 * puts its options into a shared Transfer and queues it; the thread takes it over, lets curl fill
 * the body and finishes it with an error text, empty on success. Both sides own the Transfer, so
 * the request may be destroyed while curl still works on it. Error and Body may be read once
 * IsDone is true or Wait has returned, while ReceivedBytes may be read at any time.
 */
#include "platform/HttpRequest.h"

#include <curl/curl.h>

#include <atomic>
#include <mutex>
#include <stdexcept>
#include <thread>
#include <utility>

namespace brigade
{

/// What the request and the thread that carries it out share. The thread writes until `isDone`, the request reads
/// after.
struct HttpRequest::Transfer
{
    Options options;
    std::string body;
    std::string error;
    std::atomic<uint64_t> receivedBytes = 0;
    std::atomic<bool> isAborted = false;
    std::atomic<bool> isDone = false;

    void Finish(std::string text)
    {
        error = std::move(text);
        // Set after the error, since this is what tells the other thread that error and body no
        // longer change.
        isDone = true;
        isDone.notify_all();
    }
};

/// Carries out all requests on a thread of its own, so that no frame waits for a server and connections are used again.
class HttpThread
{
public:
    using Transfer = std::shared_ptr<HttpRequest::Transfer>;

    static HttpThread& Instance()
    {
        // Created by the first request. If the constructor throws, the next call tries again.
        static HttpThread thread;
        return thread;
    }

    void Start(Transfer transfer)
    {
        {
            const std::lock_guard lock(mMutex);
            mNew.push_back(std::move(transfer));
        }
        // The thread may be asleep in curl_multi_poll, and would otherwise notice the request only
        // when the poll ends.
        Wake();
    }

    /// Has the thread look for new and aborted requests.
    void Wake() { curl_multi_wakeup(mMulti); }

private:
    struct Running
    {
        Transfer transfer;
        CURL* easy;
        curl_slist* headers;
        // Curl writes into this buffer during the transfer, so it must stay where it is until the
        // handle is cleaned up.
        char error[CURL_ERROR_SIZE];
    };

    HttpThread()
    {
        if (curl_global_init(CURL_GLOBAL_DEFAULT) != CURLE_OK || !(mMulti = curl_multi_init()))
            throw std::runtime_error("HTTP is not available");
        // Started last, as Run uses mMulti at once.
        mThread = std::jthread([this](const std::stop_token& stop) { Run(stop); });
    }

    ~HttpThread()
    {
        mThread.request_stop();
        Wake();
        // Joined by hand, because the thread uses mMulti until Run returns and the handle is
        // cleaned up next.
        mThread.join();
        curl_multi_cleanup(mMulti);
    }

    void Run(const std::stop_token& stop)
    {
        while (!stop.stop_requested())
        {
            for (Transfer& transfer : TakeNew())
                Begin(std::move(transfer));
            // Comes after the new requests have begun, so one that was aborted while it waited
            // ends here before any work is done for it. End returns true, which removes the entry.
            std::erase_if(mRunning, [&](const auto& running)
                          { return running->transfer->isAborted && End(*running, "Request aborted"); });

            int ignored;
            curl_multi_perform(mMulti, &ignored);
            // The message becomes invalid when its handle is removed, so the handle and result are
            // passed on by value.
            while (const CURLMsg* message = curl_multi_info_read(mMulti, &ignored))
                EndFinished(message->easy_handle, message->data.result);
            // Sleeps until there is network activity, a wake-up or a second has gone by. A wake-up
            // sent before the poll makes it return at once, so none is lost in between.
            curl_multi_poll(mMulti, nullptr, 0, 1000, nullptr);
        }
        // These have no curl handle yet, so they are finished directly. Without this, a caller in
        // Wait would hang.
        for (Transfer& transfer : TakeNew())
            transfer->Finish("Request aborted");
        for (const auto& running : mRunning)
            End(*running, "Request aborted");
    }

    std::vector<Transfer> TakeNew()
    {
        const std::lock_guard lock(mMutex);
        // Takes the whole queue in one go, so the mutex is not held while the requests begin.
        return std::exchange(mNew, {});
    }

    void Begin(Transfer transfer)
    {
        auto& running = *mRunning.emplace_back(new Running{std::move(transfer), curl_easy_init(), nullptr, {}});
        const HttpRequest::Options& options = running.transfer->options;
        for (const std::string& header : options.headers)
            running.headers = curl_slist_append(running.headers, header.c_str());

        CURL* const easy = running.easy;
        curl_easy_setopt(easy, CURLOPT_URL, options.address.c_str());
        // The address itself may name a local file, but a redirect may lead only to http or https.
        curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https,file");
        curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
        // An HTTP status of 400 or above becomes an error.
        curl_easy_setopt(easy, CURLOPT_FAILONERROR, 1L);
        // Keeps curl from using signals for time-outs, which do not go well with threads.
        curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(easy, CURLOPT_TIMEOUT, static_cast<long>(options.timeoutSeconds));
        curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT,
                         1L); // a minute of silence ends a request without a time-out too
        curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, 60L);
        // Curl does not copy this list, so End frees it after the handle.
        curl_easy_setopt(easy, CURLOPT_HTTPHEADER, running.headers);
        curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, running.error);
        curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &HttpThread::Receive);
        curl_easy_setopt(easy, CURLOPT_WRITEDATA, running.transfer.get());
        if (options.body)
        {
            // The explicit size lets the body contain zero bytes. Curl does not copy the data
            // either; the Transfer keeps it alive.
            curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(options.body->size()));
            curl_easy_setopt(easy, CURLOPT_POSTFIELDS, options.body->data());
        }
        curl_multi_add_handle(mMulti, easy);
    }

    static size_t Receive(const char* bytes, size_t, size_t count, void* target)
    {
        auto& transfer = *static_cast<HttpRequest::Transfer*>(target);
        transfer.body.append(bytes, count);
        // Published through an atomic, so that progress can be read while the body itself still
        // belongs to the thread.
        transfer.receivedBytes = transfer.body.size();
        // Any other number would make curl fail the transfer.
        return count;
    }

    void EndFinished(const CURL* easy, CURLcode result)
    {
        std::erase_if(mRunning,
                      [&](const auto& running)
                      {
                          // Curl's own text is more precise, but it may be empty, and then the
                          // general text for the code is used.
                          const std::string text = *running->error ? running->error : curl_easy_strerror(result);
                          // End runs for the matching handle alone, as && stops before it for the
                          // others.
                          return running->easy == easy && End(*running, result == CURLE_OK ? "" : text);
                      });
    }

    bool End(Running& running, std::string error)
    {
        curl_multi_remove_handle(mMulti, running.easy);
        curl_easy_cleanup(running.easy);
        curl_slist_free_all(running.headers);
        // Comes last, so that curl no longer uses the body when a waiting caller goes on to read
        // it.
        running.transfer->Finish(std::move(error));
        return true;
    }

    CURLM* mMulti = nullptr;
    std::mutex mMutex;
    std::vector<Transfer> mNew;                     ///< guarded by the mutex
    // Held by pointer, because curl keeps the address of the error buffer while this vector grows
    // and shrinks.
    std::vector<std::unique_ptr<Running>> mRunning; ///< of the thread alone
    std::jthread mThread;
};

HttpRequest::HttpRequest(Options options) : mTransfer(std::make_shared<Transfer>())
{
    mTransfer->options = std::move(options);
    HttpThread::Instance().Start(mTransfer);
}

HttpRequest::~HttpRequest()
{
    // Without a transfer there is nothing to abort. The destructor does not wait for the thread.
    if (mTransfer)
        Abort();
}

bool HttpRequest::IsDone() const
{
    return mTransfer->isDone;
}

void HttpRequest::Wait() const
{
    // Blocks as long as the flag is false, and returns at once for a finished request.
    mTransfer->isDone.wait(false);
}

void HttpRequest::Abort()
{
    // The thread ends all requests before it ends itself, so there is one to wake.
    if (IsDone())
        return;
    // The thread acts on this flag later, so IsDone may still be false on return. A transfer that
    // finishes first keeps its own result.
    mTransfer->isAborted = true;
    HttpThread::Instance().Wake();
}

const std::string& HttpRequest::Error() const
{
    return mTransfer->error;
}

const std::string& HttpRequest::Body() const
{
    return mTransfer->body;
}

uint64_t HttpRequest::ReceivedBytes() const
{
    return mTransfer->receivedBytes;
}

} // namespace brigade
