#pragma once
// TLS 1.2 or newer over sockets that never wait.
#include <openssl/ssl.h>

#include <memory>
#include <string>

namespace online {

using TlsContext = std::shared_ptr<SSL_CTX>;

// Both throw a std::runtime_error that says which file can't be used.
TlsContext tlsOfService(const std::string& certificate, const std::string& key);  // PEM files
TlsContext tlsOfDevice(const std::string& authority);  // who vouches for services; empty: whom the system trusts
bool isNamed(const TlsContext& service, const std::string& host);  // by its certificate

// The bytes of one connection, encrypted or not.
class Channel {
public:
    // What a call returns that can't go on before the socket can be read or written.
    static constexpr int kWaitsToRead = -1, kWaitsToWrite = -2;

    explicit Channel(const TlsContext& context);  // null: plain
    Channel(const Channel&) = delete;
    void open(int socket);                 // -1: ends it
    void expect(const std::string& host);  // the device's part: the certificate has to name that one

    // Each returns what it has done, in bytes; 0: the connection has ended.
    int shakeHands();  // 1: done
    int read(char* into, std::size_t most);
    int write(const char* from, std::size_t size);
    bool holdsMore() const;  // bytes that the socket has given already
    void sayFarewell();

private:
    int outcome(int result) const;

    std::unique_ptr<SSL, decltype(&::SSL_free)> tls_;
    int socket_ = -1;
};

}  // namespace online
