#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace brigade
{

/// One HTTP request. It starts at once and runs beside the frames; whoever made it looks once a frame whether it is
/// done. Dropping it aborts it.
class HttpRequest
{
public:
    /// A longer response fails the request: the body is kept in memory.
    static constexpr uint64_t MaxBodyBytes = 256 << 20;

    struct Options
    {
        std::string address;
        int timeoutSeconds = 0;             ///< for the whole request; 0 for as long as something arrives
        std::optional<std::string> body{};  ///< makes it a POST
        std::vector<std::string> headers{}; ///< as in "Content-Type: text/plain"
    };

    explicit HttpRequest(Options options);
    HttpRequest(HttpRequest&&) = default;
    HttpRequest& operator=(HttpRequest&& other) noexcept
    {
        mTransfer.swap(other.mTransfer);
        return *this;
    }
    ~HttpRequest();

    /// Whether it has ended, well or badly.
    bool IsDone() const;

    /// Blocks until it is done.
    void Wait() const;

    /// Ends it with an error, if it is still running.
    void Abort();

    /// What went wrong, an HTTP status from 400 on included; empty if nothing did. Only for a request that is done.
    const std::string& Error() const;

    /// The answer. Only for a request that is done.
    const std::string& Body() const;

    /// How many bytes of the answer have arrived so far.
    uint64_t ReceivedBytes() const;

private:
    friend class HttpThread;
    struct Transfer;

    std::shared_ptr<Transfer> mTransfer;
};

} // namespace brigade
