#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// One asynchronous HTTP request, or an FTP upload. It starts at once on a worker thread; its owner polls it once a
/// frame. Destroying it aborts it. Certificates are always checked.
class HttpRequest
{
public:
    /// The usual limit of a response, since the body is kept in memory.
    static constexpr uint64_t MaxBodyBytes = 256 << 20;

    /// A PEM file of the authorities to trust in place of the system's; for tests.
    static inline std::string trustedCertificates;

    struct FtpAccount
    {
        std::string user;
        std::string password;
    };

    struct Options
    {
        std::string address;                ///< "file://./" begins one in the package
        int timeoutSeconds = 0;             ///< for the whole request; 0 for as long as something arrives
        std::optional<std::string> body{};  ///< makes it a POST
        std::vector<std::string> headers{}; ///< as in "Content-Type: text/plain"
        std::optional<FtpAccount> ftp{};    ///< stores the body at an ftp:// address instead, whose folders it creates
        std::string file{};                 ///< receives the response in place of Body, and is synced at the end
        uint64_t maxBytes = MaxBodyBytes;   ///< a longer response fails the request
        bool forgetsHost = false;           ///< looks the host up anew, and leaves no connection to it
    };

    /// A text as one value of a query or one segment of a path.
    static std::string PercentEncode(std::string_view text);

    /// The same, but "@" stays: it is allowed in a path, and not every server decodes it.
    static std::string EncodeFileName(std::string_view name);

    /// An address as a log may show it: without its user and password, and without its query, which may hold tokens.
    static std::string Redact(std::string_view address);

    explicit HttpRequest(Options options);
    HttpRequest(HttpRequest&&) = default;
    HttpRequest& operator=(HttpRequest&& other) noexcept
    {
        mTransfer.swap(other.mTransfer);
        return *this;
    }
    ~HttpRequest();

    /// Whether it has finished, with or without an error.
    bool IsDone() const;

    /// Blocks until it is done.
    void Wait() const;

    /// Ends it with an error, if it is still running.
    void Abort();

    /// What went wrong, an HTTP status from 400 on included; empty if nothing did. Only for a request that is done.
    const std::string& Error() const;

    /// The status of the last response; 0 when none came. Only for a request that is done.
    int Status() const;

    /// The response body. Only for a request that is done.
    const std::string& Body() const;

    /// How many bytes of the body have arrived so far.
    uint64_t ReceivedBytes() const;

private:
    friend class HttpThread;
    struct Transfer;

    std::shared_ptr<Transfer> mTransfer;
};

} // namespace brigade
