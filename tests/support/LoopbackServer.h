#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <csignal>
#include <functional>
#include <list>
#include <memory>
#include <stdexcept>
#include <string>
#include <thread>

namespace brigade
{

/// A new self-signed certificate for 127.0.0.1.
class TestCertificate
{
public:
    /// Writes it to a PEM file, for clients that are to trust it.
    explicit TestCertificate(const std::string& path)
    {
        const std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
        const std::unique_ptr<X509, void (*)(X509*)> certificate(X509_new(), X509_free);
        X509_NAME* const name = X509_get_subject_name(certificate.get());
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1,
                                   -1, 0);
        // Issuer and subject are the same name, and the key signs its own certificate, so a client
        // can trust it only through the PEM file.
        X509_set_issuer_name(certificate.get(), name);
        // Valid from a minute ago until an hour from now.
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
        X509_set_pubkey(certificate.get(), key.get());
        X509_sign(certificate.get(), key.get(), EVP_sha256());
        // The context takes its own references, so the key and certificate may be freed at the end
        // of this constructor.
        SSL_CTX_use_certificate(context.get(), certificate.get());
        SSL_CTX_use_PrivateKey(context.get(), key.get());

        // Only the certificate is written; the private key stays in memory. The file is flushed
        // and closed when this goes out of scope, before a client reads it.
        const std::unique_ptr<BIO, int (*)(BIO*)> file(BIO_new_file(path.c_str(), "w"), BIO_free);
        PEM_write_bio_X509(file.get(), certificate.get());
    }

    const std::unique_ptr<SSL_CTX, void (*)(SSL_CTX*)> context{SSL_CTX_new(TLS_server_method()), SSL_CTX_free};
};

/// A TCP server on a free port of the loopback address, which serves each connection on a thread of its own.
class LoopbackServer
{
public:
    // Owns the accepted socket and closes it at the end; `mTls` is null for plain TCP.
    class Connection
    {
    public:
        Connection(int socket, const TestCertificate* certificate)
            : mSocket(socket), mTls(certificate ? SSL_new(certificate->context.get()) : nullptr, SSL_free)
        {
            // A failed handshake throws nothing; the next Receive returns false instead.
            if (mTls && SSL_set_fd(mTls.get(), socket))
                SSL_accept(mTls.get());
        }
        ~Connection() { close(mSocket); }

        /// Appends what arrives next; false at the end.
        bool Receive(std::string& text)
        {
            char block[4096];
            const auto count = mTls ? SSL_read(mTls.get(), block, sizeof block) : recv(mSocket, block, sizeof block, 0);
            // A negative count means an error or a timeout; it must not be converted to a huge
            // size, and is reported like the end.
            text.append(block, count > 0 ? static_cast<size_t>(count) : 0);
            return count > 0;
        }

        /// False when the client has gone.
        bool Send(const std::string& text)
        {
            const auto count = mTls ? SSL_write(mTls.get(), text.data(), static_cast<int>(text.size()))
                                    : send(mSocket, text.data(), text.size(), 0);
            return count == std::ssize(text);
        }

    private:
        int mSocket;
        std::unique_ptr<SSL, void (*)(SSL*)> mTls;
    };

    explicit LoopbackServer(std::function<void(Connection&)> serve, const TestCertificate* certificate = nullptr)
        : mSocket(socket(AF_INET, SOCK_STREAM, 0))
    {
        // The port stays 0, which lets the system pick a free one; getsockname then puts the
        // chosen port into the same structure.
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        if (bind(mSocket, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(mSocket, 16) != 0 ||
            getsockname(mSocket, reinterpret_cast<sockaddr*>(&address), &size) != 0)
            throw std::runtime_error("no loopback server");
        mPort = ntohs(address.sin_port);
        // Started last, when the socket is already listening. The callback moves into the thread,
        // which keeps it alive for the connections that refer to it.
        mThread = std::jthread([this, serve = std::move(serve), certificate] { Accept(serve, certificate); });
    }

    ~LoopbackServer()
    {
        // Wakes the blocked accept, which then fails and ends the loop. The socket is closed only
        // after the join, so its number can't be reused while the thread still needs it.
        shutdown(mSocket, SHUT_RDWR);
        mThread.join();
        close(mSocket);
    }

    int Port() const { return mPort; }

private:
    void Accept(const std::function<void(Connection&)>& serve, const TestCertificate* certificate) const
    {
        // The threads below inherit this: a client that hangs up must not end the test program.
        sigset_t brokenPipe;
        sigemptyset(&brokenPipe);
        sigaddset(&brokenPipe, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);

        // One that stays silent must fail its test, not block it.
        constexpr timeval MostSilence{20, 0};

        // Leaving this function joins them all, so they may hold `serve` by reference.
        std::list<std::jthread> threads;
        for (int socket; (socket = accept(mSocket, nullptr, nullptr)) >= 0;)
        {
            setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &MostSilence, sizeof MostSilence);
            threads.emplace_back(
                [&serve, socket, certificate]
                {
                    // Made on the new thread, so a slow handshake doesn't hold up other clients.
                    Connection connection(socket, certificate);
                    serve(connection);
                });
        }
    }

    int mSocket;
    int mPort = 0;
    std::jthread mThread;
};

} // namespace brigade
