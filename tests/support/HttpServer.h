#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <functional>
#include <list>
#include <stdexcept>
#include <string>
#include <thread>
#include <utility>

namespace brigade
{

/// A server on the loopback address. Every request is answered on a thread of its own, so that one may wait.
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
        bool drips = false; ///< sends a hundred bytes a second
    };

    explicit HttpServer(std::function<Answer(const Request&)> answer)
        : mAnswer(std::move(answer)), mSocket(socket(AF_INET, SOCK_STREAM, 0))
    {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        if (bind(mSocket, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(mSocket, 16) != 0 ||
            getsockname(mSocket, reinterpret_cast<sockaddr*>(&address), &size) != 0)
            throw std::runtime_error("no loopback server");
        mUrl = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        mThread = std::jthread([this] { Accept(); });
    }

    ~HttpServer()
    {
        shutdown(mSocket, SHUT_RDWR);
        mThread.join();
        close(mSocket);
    }

    HttpServer(const HttpServer&) = delete;
    HttpServer& operator=(const HttpServer&) = delete;

    /// Its address, without a slash at the end.
    const std::string& Url() const { return mUrl; }

private:
    void Accept()
    {
        std::list<std::jthread> connections;
        for (int connection; (connection = accept(mSocket, nullptr, nullptr)) >= 0;)
            connections.emplace_back(
                [this, connection]
                {
                    Serve(connection);
                    close(connection);
                });
    }

    void Serve(int connection)
    {
        std::string text;
        size_t end;
        while ((end = text.find("\r\n\r\n")) == std::string::npos)
            if (!Receive(connection, text))
                return;

        Request request{text.substr(0, end), text.substr(end + 4)};
        const size_t length = request.head.find("Content-Length: ");
        while (length != std::string::npos && request.body.size() < std::stoul(request.head.substr(length + 16)))
            if (!Receive(connection, request.body))
                return;

        const Answer answer = mAnswer(request);
        text = "HTTP/1.1 " + answer.status +
               "\r\nConnection: close\r\nContent-Length: " + std::to_string(answer.body.size()) + "\r\n\r\n" +
               answer.body;
        for (size_t sent = 0; sent < text.size();)
        {
            if (answer.drips)
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
            const ssize_t count =
                send(connection, text.data() + sent, answer.drips ? 1 : text.size() - sent, MSG_NOSIGNAL);
            if (count <= 0)
                return;
            sent += static_cast<size_t>(count);
        }
    }

    static bool Receive(int connection, std::string& text)
    {
        char block[4096];
        const ssize_t count = recv(connection, block, sizeof block, 0);
        text.append(block, count > 0 ? static_cast<size_t>(count) : 0);
        return count > 0;
    }

    std::function<Answer(const Request&)> mAnswer;
    int mSocket;
    std::string mUrl;
    std::jthread mThread;
};

} // namespace brigade
