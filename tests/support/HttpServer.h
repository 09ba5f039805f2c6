#pragma once

#include "support/LoopbackServer.h"

#include <chrono>
#include <utility>

namespace brigade
{

/// A web server on the loopback address. Every request is answered on a thread of its own, so that one may wait.
class HttpServer
{
public:
    struct Request
    {
        std::string head; ///< the request line and the headers
        std::string body;
    };

    struct Answer
    {
        std::string body;
        std::string status = "200 OK";
        bool drips = false;  ///< sends a hundred bytes a second
        size_t withheld = 0; ///< hangs up this many bytes before the end
    };

    /// With a certificate it speaks HTTPS.
    explicit HttpServer(std::function<Answer(const Request&)> answer, const TestCertificate* certificate = nullptr)
        : mAnswer(std::move(answer)), mServer([this](Connection& connection) { Serve(connection); }, certificate),
          mUrl((certificate ? "https://127.0.0.1:" : "http://127.0.0.1:") + std::to_string(mServer.Port()))
    {
    }

    /// Its address, without a slash at the end.
    const std::string& Url() const { return mUrl; }

private:
    using Connection = LoopbackServer::Connection;

    void Serve(Connection& connection)
    {
        std::string text;
        size_t end;
        while ((end = text.find("\r\n\r\n")) == std::string::npos)
            if (!connection.Receive(text))
                return;

        Request request{text.substr(0, end), text.substr(end + 4)};
        const size_t length = request.head.find("Content-Length: ");
        while (length != std::string::npos && request.body.size() < std::stoul(request.head.substr(length + 16)))
            if (!connection.Receive(request.body))
                return;

        const Answer answer = mAnswer(request);
        text = "HTTP/1.1 " + answer.status +
               "\r\nConnection: close\r\nContent-Length: " + std::to_string(answer.body.size()) + "\r\n\r\n" +
               answer.body;
        text.resize(text.size() - answer.withheld);
        if (!answer.drips)
            connection.Send(text);
        for (size_t sent = 0; answer.drips && sent < text.size() && connection.Send(text.substr(sent, 1)); ++sent)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }

    std::function<Answer(const Request&)> mAnswer;
    LoopbackServer mServer;
    std::string mUrl;
};

} // namespace brigade
