#pragma once

#include "support/HttpServer.h"

#include <filesystem>
#include <fstream>
#include <mutex>
#include <sstream>
#include <vector>

namespace brigade
{

/// Serves a folder over HTTP on the loopback address, and spoils the files that a test tells it to.
class ContentServer
{
public:
    enum class Fault
    {
        None,
        Missing,
        Cut, ///< the connection ends before the announced length
        Shorter,
        Longer,
        Wrong
    };

    /// Asked with the name of each requested file, on the server's threads but never on two at once.
    using Faults = std::function<Fault(const std::string&)>;

    explicit ContentServer(std::string folder) : mFolder(std::move(folder)) {}

    const std::string& Url() const { return mServer.Url(); }

    void SetFaults(Faults faults)
    {
        const std::lock_guard lock(mMutex);
        mFaults = std::move(faults);
    }

    /// The names of the bundles that were asked for since the last time.
    std::vector<std::string> TakeRequests()
    {
        const std::lock_guard lock(mMutex);
        return std::exchange(mRequests, {});
    }

private:
    HttpServer::Answer Serve(const HttpServer::Request& request)
    {
        std::string path = request.head.substr(4, request.head.find(' ', 4) - 4);
        for (size_t at = 0; (at = path.find('%', at)) != path.npos; ++at)
            path.replace(at, 3, 1, static_cast<char>(std::stoi(path.substr(at + 1, 2), nullptr, 16)));
        const std::string name = std::filesystem::path(path).filename();

        const std::lock_guard lock(mMutex);
        if (!name.ends_with(".json") && !name.ends_with(".bytes"))
            mRequests.push_back(name);
        const Fault fault = mFaults ? mFaults(name) : Fault::None;
        const std::ifstream file(mFolder + path, std::ios::binary);
        if (!file || fault == Fault::Missing)
            return {.body = "", .status = "404 Not Found"};

        std::string bytes = (std::ostringstream() << file.rdbuf()).str();
        const size_t half = bytes.size() / 2;
        if (fault == Fault::Shorter)
            bytes.resize(half);
        if (fault == Fault::Longer)
            bytes += "more";
        if (fault == Fault::Wrong)
            bytes[half] ^= 1;
        return {.body = bytes, .withheld = fault == Fault::Cut ? half : 0};
    }

    const std::string mFolder;
    std::mutex mMutex;
    Faults mFaults;
    std::vector<std::string> mRequests;
    HttpServer mServer{[this](const HttpServer::Request& request) { return Serve(request); }};
};

} // namespace brigade
