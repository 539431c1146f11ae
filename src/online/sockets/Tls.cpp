/*
 * Sets up TLS for either end and gives Stream one way to read and write, be it through OpenSSL or
 * straight on the socket. Channel's calls don't block: above 0 is progress, 0 is an end or a
 * failure, and kWaitsToRead or kWaitsToWrite names what the socket must be ready for before the
 * same call is made again. The connecting end calls expect() first; either end then needs open()
 * before shakeHands().
 */
#include "online/sockets/Tls.h"

#include <openssl/err.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>

#include <algorithm>
#include <cerrno>
#include <climits>
#include <stdexcept>

namespace online {

namespace {

constexpr std::size_t kRecord = 16 * 1024;

// OpenSSL's own socket functions would end a program whose connection has just been closed (SIGPIPE).
int socketOf(BIO* bio) { return *static_cast<const int*>(::BIO_get_data(bio)); }
int receive(BIO* bio, char* into, int most) {
    ::BIO_clear_retry_flags(bio);
    const ssize_t size = ::recv(socketOf(bio), into, static_cast<std::size_t>(most), MSG_DONTWAIT);
    // The flag makes SSL_get_error() report a wait. Without it, as after an end or a real error,
    // outcome() returns 0.
    if (size < 0 && (errno == EAGAIN || errno == EINTR)) ::BIO_set_retry_read(bio);
    return static_cast<int>(size);
}
int send(BIO* bio, const char* from, int size) {
    ::BIO_clear_retry_flags(bio);
    const ssize_t sent = ::send(socketOf(bio), from, static_cast<std::size_t>(size), MSG_DONTWAIT | MSG_NOSIGNAL);
    if (sent < 0 && (errno == EAGAIN || errno == EINTR)) ::BIO_set_retry_write(bio);
    return static_cast<int>(sent);
}
// OpenSSL flushes while it shakes hands and takes 0 for a failure. Nothing is buffered here, so a
// flush has succeeded at once.
long control(BIO*, int command, long, void*) { return command == BIO_CTRL_FLUSH ? 1 : 0; }

const BIO_METHOD* method() {
    static BIO_METHOD* const made = [] {
        BIO_METHOD* method = ::BIO_meth_new(::BIO_get_new_index() | BIO_TYPE_SOURCE_SINK, "socket");
        ::BIO_meth_set_read(method, receive);
        ::BIO_meth_set_write(method, send);
        ::BIO_meth_set_ctrl(method, control);
        return method;
    }();
    return made;
}

void check(int isGood, const std::string& what) {
    if (isGood == 1) return;
    const char* reason = ::ERR_reason_error_string(::ERR_get_error());
    throw std::runtime_error(what + (reason ? std::string(": ") + reason : ""));
}

TlsContext contextFor(const SSL_METHOD* method) {
    // Stream relies on the modes set below: a partial write reports what has left so far, and a
    // retry may come from another address, because the queue of words can grow or be cut while it
    // waits. OpenSSL would otherwise refuse such a retry.
    TlsContext context(::SSL_CTX_new(method), ::SSL_CTX_free);
    if (!context) throw std::runtime_error("no TLS");
    ::SSL_CTX_set_min_proto_version(context.get(), TLS1_2_VERSION);
    ::SSL_CTX_set_options(context.get(), SSL_OP_NO_RENEGOTIATION);
    // One system call for each read, however many records have come. Idle connections hold no buffers.
    ::SSL_CTX_set_read_ahead(context.get(), 1);
    ::SSL_CTX_set_mode(context.get(),
                       SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER | SSL_MODE_RELEASE_BUFFERS);
    return context;
}

}  // namespace

TlsContext tlsOfService(const std::string& certificate, const std::string& key) {
    const TlsContext context = contextFor(::TLS_server_method());
    // Others cost up to nine times as much, and a stranger could ask for them.
    check(::SSL_CTX_set1_groups_list(context.get(), "X25519:P-256"), "no such key exchange");
    check(::SSL_CTX_use_certificate_chain_file(context.get(), certificate.c_str()), "the certificate can't be used");
    // Comes after the certificate, so that OpenSSL compares the two and a key that doesn't belong
    // to it throws here.
    check(::SSL_CTX_use_PrivateKey_file(context.get(), key.c_str(), SSL_FILETYPE_PEM),
          "the certificate's key can't be used");
    return context;
}

TlsContext tlsOfDevice(const std::string& authority) {
    const TlsContext context = contextFor(::TLS_client_method());
    ::SSL_CTX_set_verify(context.get(), SSL_VERIFY_PEER, nullptr);
    check(authority.empty() ? ::SSL_CTX_set_default_verify_paths(context.get())
                            : ::SSL_CTX_load_verify_file(context.get(), authority.c_str()),
          "the certificate of the authority can't be used");
    return context;
}

bool isNamed(const TlsContext& service, const std::string& host) {
    X509* certificate = service ? ::SSL_CTX_get0_certificate(service.get()) : nullptr;
    return certificate && ::X509_check_host(certificate, host.data(), host.size(), 0, nullptr) == 1;
}

Channel::Channel(const TlsContext& context) : tls_(context ? ::SSL_new(context.get()) : nullptr, ::SSL_free) {
    if (context && !tls_) throw std::bad_alloc();
}

void Channel::open(int socket) {
    socket_ = socket;
    // The BIO keeps the address of socket_, not its value. A later open(), also the one with -1,
    // therefore reaches it without a new BIO, and a Channel must not move once it is open.
    if (!tls_ || ::SSL_get_rbio(tls_.get())) return;
    BIO* bio = ::BIO_new(method());
    ::BIO_set_data(bio, &socket_);
    ::BIO_set_init(bio, 1);
    ::SSL_set_bio(tls_.get(), bio, bio);
}

void Channel::expect(const std::string& host) {
    if (!tls_) return;
    ::SSL_set_connect_state(tls_.get());
    // For a numeric address the certificate must name that address, and no server name is sent,
    // since that extension carries host names only.
    if (::X509_VERIFY_PARAM_set1_ip_asc(::SSL_get0_param(tls_.get()), host.c_str()) == 1) return;
    ::SSL_set_tlsext_host_name(tls_.get(), host.c_str());
    ::SSL_set1_host(tls_.get(), host.c_str());
}

int Channel::outcome(int result) const {
    if (result > 0) return result;
    // This looks at the thread's error queue too, hence the clearing before each call: an old
    // error from another connection would pass for one of this. A read may have to wait for
    // writing, and the other way round.
    const int error = ::SSL_get_error(tls_.get(), result);
    return error == SSL_ERROR_WANT_READ ? kWaitsToRead : error == SSL_ERROR_WANT_WRITE ? kWaitsToWrite : 0;
}

int Channel::shakeHands() {
    if (!tls_) return 1;
    ::ERR_clear_error();
    return outcome(::SSL_is_server(tls_.get()) ? ::SSL_accept(tls_.get()) : ::SSL_connect(tls_.get()));
}

int Channel::read(char* into, std::size_t most) {
    if (tls_) {
        ::ERR_clear_error();
        return outcome(::SSL_read(tls_.get(), into, static_cast<int>(std::min<std::size_t>(most, INT_MAX))));
    }
    const ssize_t size = ::recv(socket_, into, most, MSG_DONTWAIT);
    return size >= 0 ? static_cast<int>(size) : errno == EAGAIN || errno == EINTR ? kWaitsToRead : 0;
}

int Channel::write(const char* from, std::size_t size) {
    if (tls_) {
        ::ERR_clear_error();
        // Takes one record at most, so callers go on until all has left. After a wait they must
        // offer the same bytes again.
        return outcome(::SSL_write(tls_.get(), from, static_cast<int>(std::min(size, kRecord))));
    }
    const ssize_t sent = ::send(socket_, from, size, MSG_DONTWAIT | MSG_NOSIGNAL);
    return sent >= 0 ? static_cast<int>(sent) : errno == EAGAIN || errno == EINTR ? kWaitsToWrite : 0;
}

// Reading ahead can leave raw records inside OpenSSL, which SSL_pending() wouldn't count. They may
// be incomplete: then the next read() yields kWaitsToRead, and Stream waits for the socket after
// all.
bool Channel::holdsMore() const { return tls_ && ::SSL_has_pending(tls_.get()) == 1; }

void Channel::sayFarewell() {
    ::ERR_clear_error();
    // Before the handshake is done, SSL_shutdown() would be an error. The other end's farewell
    // isn't awaited here.
    if (tls_ && ::SSL_is_init_finished(tls_.get())) ::SSL_shutdown(tls_.get());
}

}  // namespace online
