/*
 * Carries out HTTP, FTP and file transfers on a single worker thread that drives a libcurl multi
 * handle. The constructor prepares a Transfer and either finishes it on the spot with an error or
 * queues it; the worker turns it into a Running, lets libcurl move the bytes and calls Finish.
 * Request and worker share the Transfer, so either may go first. Apart from the atomics, its
 * results belong to the worker until isDone is set and to the request afterwards. The easy handles
 * are made, used and freed on the worker alone.
 */
#include "platform/net/HttpRequest.h"

#include "platform/io/Files.h"

#include <curl/curl.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <map>
#include <mutex>
#include <stdexcept>
#include <thread>
#include <utility>

namespace brigade
{

namespace
{

/// The address of a file that is given relative to the package.
std::string AbsoluteAddress(std::string address)
{
    // The folder is encoded so that characters such as # or % in its name are not read as syntax:
    // "/app/x y" becomes "%2Fapp%2Fx%20y".
    constexpr std::string_view InPackage = "file://./";
    if (address.starts_with(InPackage))
        address.replace(0, InPackage.size(), "file:///" + HttpRequest::PercentEncode(Files::PackagedFolder()) + "/");
    return address;
}

/// One part of an address, as the transfer will read it; empty if there is none.
std::string PartOf(const std::string& address, CURLUPart part)
{
    const std::unique_ptr<CURLU, void (*)(CURLU*)> parser(curl_url(), curl_url_cleanup);
    // The flags let an address without a scheme, or with one that libcurl does not support, be
    // taken apart too.
    curl_url_set(parser.get(), CURLUPART_URL, address.c_str(), CURLU_GUESS_SCHEME | CURLU_NON_SUPPORT_SCHEME);
    char* text = nullptr;
    // For an https address that names no port, the port part is 443. If the part is missing or the
    // address does not parse, text stays null.
    curl_url_get(parser.get(), part, &text, CURLU_URLDECODE | CURLU_DEFAULT_PORT);
    const std::unique_ptr<char, void (*)(void*)> owner(text, curl_free);
    return text ? text : "";
}

/// A pipe could block the thread, and with it all other transfers, for good.
bool IsRemoteOrOrdinaryFile(const std::string& address)
{
    // With an error code the check does not throw, and a path that does not exist counts as no
    // ordinary file.
    std::error_code ignored;
    return PartOf(address, CURLUPART_SCHEME) != "file" ||
           std::filesystem::is_regular_file(PartOf(address, CURLUPART_PATH), ignored);
}

} // namespace

/// What the request and the thread that carries it out share. The thread writes until `isDone`, the request reads
/// after.
struct HttpRequest::Transfer
{
    Options options;
    // Copied on the thread that makes the request, so the worker never reads the shared setting.
    std::string certificates = trustedCertificates;
    size_t sentBytes = 0;
    long status = 0;
    std::string body;
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> file{nullptr, std::fclose};
    std::string error;
    bool isTooLarge = false;
    // Atomic, since the owner may ask for progress while the worker still writes.
    std::atomic<uint64_t> receivedBytes = 0;
    std::atomic<bool> isAborted = false;
    std::atomic<bool> isDone = false;

    bool OpenFile()
    {
        // An aborted request may still hold the old file; unlinked, its last bytes do no harm.
        std::error_code ignored;
        // A failure here needs no report, because fopen then fails as well.
        std::filesystem::create_directories(std::filesystem::path(options.file).parent_path(), ignored);
        unlink(options.file.c_str());
        file.reset(std::fopen(options.file.c_str(), "wb"));
        return file != nullptr;
    }

    void Finish(std::string text)
    {
        // A download succeeds only once its bytes are on disk: fflush hands them to the kernel and
        // fsync to the device. A transfer that has failed already skips this and keeps its first
        // error.
        if (file && text.empty() && (std::fflush(file.get()) != 0 || fsync(fileno(file.get())) != 0))
            text = "Cannot write " + options.file;
        file.reset();
        error = std::move(text);
        // Set last, after the file is closed and the error stored, since a waiting owner may read
        // them at once.
        isDone = true;
        isDone.notify_all();
    }
};

/// Runs all requests on one worker thread, so that no frame blocks and connections are reused.
class HttpThread
{
public:
    using Transfer = std::shared_ptr<HttpRequest::Transfer>;

    static HttpThread& Instance()
    {
        // The worker starts with the first request that needs it, and the static's destructor ends
        // it at exit.
        static HttpThread thread;
        return thread;
    }

    void Start(Transfer transfer)
    {
        {
            const std::lock_guard lock(mMutex);
            // Queued before the wake-up, so that the woken worker finds it.
            mNew.push_back(std::move(transfer));
        }
        Wake();
    }

    /// Has the thread look for new and aborted requests.
    void Wake() { curl_multi_wakeup(mMulti); }

private:
    /// Owns the easy handle of one running transfer.
    struct Running
    {
        Running(CURLM* library, Transfer request) : multi(library), transfer(std::move(request))
        {
            const HttpRequest::Options& options = transfer->options;
            for (const std::string& header : options.headers)
                headers = curl_slist_append(headers, header.c_str());

            curl_easy_setopt(easy, CURLOPT_URL, options.address.c_str());
            // An FTP request may use nothing but FTP, and the other requests may not use it.
            curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, options.ftp ? "ftp" : "http,https,file");
            const bool isEncrypted = PartOf(options.address, CURLUPART_SCHEME) == "https";
            // A redirect may neither lead from https to plain http nor from the network to a local
            // file.
            curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, isEncrypted ? "https" : "http,https");
            curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
            curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 32L);
            // Statuses of 400 and above end as errors instead of delivering the error page as the
            // answer.
            curl_easy_setopt(easy, CURLOPT_FAILONERROR, 1L);
            curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
            curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers);
            curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, error);
            curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Receive);
            curl_easy_setopt(easy, CURLOPT_WRITEDATA, transfer.get());

            // Somebody may block until the answer is there, so a minute of silence always ends a request.
            curl_easy_setopt(easy, CURLOPT_TIMEOUT, static_cast<long>(options.timeoutSeconds));
            curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT, 1L);
            curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, 60L);

            // A name look-up may outlast its request. Without this, the thread and all other requests wait for it.
            curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);

            if (options.forgetsHost)
            {
                // A leading minus makes libcurl forget its cached address for this host and port,
                // so the name is looked up again. The port must be given even if the address
                // leaves it out, which is why PartOf supplies the default.
                const std::string host = PartOf(options.address, CURLUPART_HOST);
                const std::string port = PartOf(options.address, CURLUPART_PORT);
                uncached = curl_slist_append(uncached, ("-" + host + ":" + port).c_str());
                curl_easy_setopt(easy, CURLOPT_RESOLVE, uncached);
                curl_easy_setopt(easy, CURLOPT_FORBID_REUSE, 1L);
            }

            if (!transfer->certificates.empty())
                curl_easy_setopt(easy, CURLOPT_CAINFO, transfer->certificates.c_str());

            if (options.ftp && options.body)
            {
                curl_easy_setopt(easy, CURLOPT_USERNAME, options.ftp->user.c_str());
                curl_easy_setopt(easy, CURLOPT_PASSWORD, options.ftp->password.c_str());
                curl_easy_setopt(easy, CURLOPT_UPLOAD, 1L);
                // As a retry, since two clients may create the same folder at once.
                curl_easy_setopt(easy, CURLOPT_FTP_CREATE_MISSING_DIRS, static_cast<long>(CURLFTP_CREATE_DIR_RETRY));
                curl_easy_setopt(easy, CURLOPT_READFUNCTION, &Send);
                curl_easy_setopt(easy, CURLOPT_READDATA, transfer.get());
            }
            else if (options.body)
            {
                // The size is given explicitly because a body may contain zero bytes, at which
                // libcurl would otherwise stop. It does not copy the body either; the Transfer
                // held by this object keeps it alive.
                curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(options.body->size()));
                curl_easy_setopt(easy, CURLOPT_POSTFIELDS, options.body->data());
            }
            curl_multi_add_handle(multi, easy);
        }

        ~Running()
        {
            // The handle must leave the multi handle before it is cleaned up, and the lists may go
            // only after that, since libcurl uses them without copying.
            curl_multi_remove_handle(multi, easy);
            curl_easy_cleanup(easy);
            curl_slist_free_all(headers);
            curl_slist_free_all(uncached);
        }

        Running(const Running&) = delete;
        Running& operator=(const Running&) = delete;

        static size_t Send(char* buffer, size_t, size_t capacity, void* source)
        {
            auto& sender = *static_cast<HttpRequest::Transfer*>(source);
            // Returning 0 tells libcurl that the upload is complete. A body of 20 bytes with a
            // capacity of 16 goes out as 16, then 4, then 0.
            const size_t count = sender.options.body->copy(buffer, capacity, sender.sentBytes);
            sender.sentBytes += count;
            return count;
        }

        static size_t Receive(const char* bytes, size_t, size_t count, void* target)
        {
            auto& receiver = *static_cast<HttpRequest::Transfer*>(target);
            // Checked before anything is stored, so no more than maxBytes is kept. With a limit of
            // 100 and 90 received, a block of 10 still fits and one of 11 ends the transfer.
            receiver.isTooLarge = receiver.receivedBytes + count > receiver.options.maxBytes;
            if (receiver.isTooLarge)
            {
                std::string().swap(receiver.body);
                return 0; // fails the transfer
            }
            // A full disk makes fwrite return less than libcurl handed over, which fails the
            // transfer.
            if (receiver.file)
                count = std::fwrite(bytes, 1, count, receiver.file.get());
            else
                receiver.body.append(bytes, count);
            receiver.receivedBytes += count;
            return count;
        }

        CURLM* const multi;
        const Transfer transfer;
        // Also the key in mRunning, by which End finds the request that libcurl reports on.
        CURL* const easy = curl_easy_init();
        curl_slist* headers = nullptr;
        curl_slist* uncached = nullptr; ///< the host whose cached address is dropped
        char error[CURL_ERROR_SIZE] = "";
    };

    HttpThread()
    {
        if (curl_global_init(CURL_GLOBAL_DEFAULT) != CURLE_OK || !(mMulti = curl_multi_init()))
            throw std::runtime_error("HTTP is not available");
        // Started last, since the worker uses mMulti right away.
        mThread = std::jthread([this](const std::stop_token& stop) { Run(stop); });
    }

    ~HttpThread()
    {
        // The wake-up follows the stop request, or the worker could sleep on in its poll for up to
        // a second. The join has to precede the cleanup, because the worker still removes its
        // handles from mMulti.
        mThread.request_stop();
        Wake();
        mThread.join();
        curl_multi_cleanup(mMulti);
    }

    void Run(const std::stop_token& stop)
    {
        while (!stop.stop_requested())
        {
            // New requests are begun before aborted ones are sought, so one that was aborted while
            // still queued is finished in the same round.
            BeginNew();
            AbortIf([](const auto& transfer) { return transfer.isAborted.load(); });

            int ignored;
            curl_multi_perform(mMulti, &ignored);
            while (const CURLMsg* message = curl_multi_info_read(mMulti, &ignored))
                End(message->easy_handle, message->data.result);
            // Sleeps until there is traffic, a wake-up or a second has passed.
            curl_multi_poll(mMulti, nullptr, 0, 1000, nullptr);
        }
        // Requests queued since the last round are begun only to be aborted; otherwise an owner in
        // Wait would block for good.
        BeginNew();
        AbortIf([](const auto&) { return true; });
    }

    void BeginNew()
    {
        std::vector<Transfer> transfers;
        {
            const std::lock_guard lock(mMutex);
            // The swap keeps the lock short, so Start does not wait while libcurl handles are set
            // up.
            transfers.swap(mNew);
        }
        for (Transfer& transfer : transfers)
        {
            auto running = std::make_unique<Running>(mMulti, std::move(transfer));
            mRunning.emplace(running->easy, std::move(running));
        }
    }

    template <typename Condition>
    void AbortIf(Condition condition)
    {
        std::erase_if(mRunning,
                      [&](const auto& each)
                      {
                          HttpRequest::Transfer& transfer = *each.second->transfer;
                          const bool ends = condition(transfer);
                          // Once Finish has run, erasing the entry removes the handle before
                          // libcurl runs again, so no callback writes to a finished Transfer.
                          if (ends)
                              transfer.Finish("Request aborted");
                          return ends;
                      });
    }

    void End(CURL* easy, CURLcode result)
    {
        const auto found = mRunning.find(easy);
        const Running& running = *found->second;
        // The error buffer holds the more precise text but may be empty, and then the general text
        // for the code has to do.
        std::string text = *running.error ? running.error : curl_easy_strerror(result);
        // Receive stops an oversized answer by returning 0, which libcurl reports as a write
        // error. The flag brings back the real cause.
        if (running.transfer->isTooLarge)
            text = "The response is too large";
        // Read before Finish, after which the status belongs to the request, and before the erase,
        // which frees the handle.
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &running.transfer->status);
        running.transfer->Finish(result == CURLE_OK ? "" : text);
        mRunning.erase(found);
    }

    CURLM* mMulti = nullptr;
    std::mutex mMutex;
    std::vector<Transfer> mNew;                         ///< guarded by the mutex
    std::map<CURL*, std::unique_ptr<Running>> mRunning; ///< worker thread only
    std::jthread mThread;
};

std::string HttpRequest::PercentEncode(std::string_view text)
{
    // For a length of 0 the library looks for the end of the text itself.
    const std::unique_ptr<char, void (*)(void*)> encoded(
        curl_easy_escape(nullptr, text.empty() ? "" : text.data(), static_cast<int>(text.size())), curl_free);
    return encoded ? encoded.get() : "";
}

std::string HttpRequest::EncodeFileName(std::string_view name)
{
    std::string encoded = PercentEncode(name);
    for (size_t at; (at = encoded.find("%40")) != encoded.npos;)
        encoded.replace(at, 3, "@");
    return encoded;
}

// Cuts off the query, the fragment and the account, so that an address can be shown without its
// secrets. "user:pw@host/a?x=1" becomes "host/a". The @ is sought only before the first slash
// after the scheme, so one in the path stays.
std::string HttpRequest::Redact(std::string_view address)
{
    std::string shown(address.substr(0, address.find_first_of("?#")));
    const size_t scheme = shown.find("://");
    const size_t host = scheme == shown.npos ? 0 : scheme + 3;
    if (const size_t account = shown.substr(0, shown.find('/', host)).rfind('@'); account != shown.npos)
        shown.erase(host, account + 1 - host);
    return shown;
}

HttpRequest::HttpRequest(Options options) : mTransfer(std::make_shared<Transfer>())
{
    mTransfer->options = std::move(options);
    mTransfer->options.address = AbsoluteAddress(std::move(mTransfer->options.address));
    // Both refusals finish the request on the calling thread, so it is done before the constructor
    // returns and the worker never sees it.
    if (!mTransfer->options.file.empty() && !mTransfer->OpenFile())
        mTransfer->Finish("Cannot create " + mTransfer->options.file);
    else if (!IsRemoteOrOrdinaryFile(mTransfer->options.address))
        mTransfer->Finish("There is no ordinary file at " + mTransfer->options.address);
    else
        HttpThread::Instance().Start(mTransfer);
}

HttpRequest::~HttpRequest()
{
    // A null mTransfer, such as a move leaves behind, has nothing to abort. The worker holds its
    // own reference, so the Transfer may outlive this object.
    if (mTransfer)
        Abort();
}

bool HttpRequest::IsDone() const
{
    return mTransfer->isDone;
}

void HttpRequest::Wait() const
{
    // Returns at once if the request is done, and otherwise sleeps until Finish notifies.
    mTransfer->isDone.wait(false);
}

void HttpRequest::Abort()
{
    // The thread ends all requests before it ends itself, so there is one to wake.
    if (IsDone())
        return;
    // The flag is set before the wake-up, so the woken worker sees it. Abort does not wait: the
    // request is done only when the worker has called Finish.
    mTransfer->isAborted = true;
    HttpThread::Instance().Wake();
}

const std::string& HttpRequest::Error() const
{
    return mTransfer->error;
}

int HttpRequest::Status() const
{
    return static_cast<int>(mTransfer->status);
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
