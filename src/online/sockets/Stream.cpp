/*
 * Moves bytes over a socket without blocking: the channel tries at once, a negative result says
 * what to wait for before the next try, and 0 means that the connection has ended or failed. A
 * Stream is a handle; its State holds socket, timer and the words still to leave, and waiting
 * handlers keep that State alive. Words from write() gather in one queue that a single send()
 * empties, whereas a Parcel brings its own text and file and goes past the queue. finish() waits
 * until the queue is empty, then reads on until the other end stops or kLinger is over.
 */
#include "online/sockets/Stream.h"

#include <algorithm>
#include <array>
#include <boost/asio/connect.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <string>
#include <utility>
#include <vector>

#include "online/wire/SendAtOnce.h"

namespace online {

using boost::system::error_code;
using net::ip::tcp;

namespace {
constexpr std::size_t kRead = 64 * 1024;
constexpr std::size_t kKept = 4 * 1024;    // room for words that a connection keeps
constexpr std::size_t kTurn = 256 * 1024;  // bytes of a file before others have their turn
constexpr std::chrono::seconds kLinger{2};
}  // namespace

// Who waits stands in what the io_context has still to do, so that nobody is left over when that ends.
struct Stream::State : std::enable_shared_from_this<State> {
    // Stands first because members are initialised in this order: it is taken from `from` before
    // that is moved away, and resolver and time are built on it.
    net::io_context& io;
    Socket socket;
    tcp::resolver resolver{io};
    net::steady_timer time{io};
    Channel channel;
    std::string words;  // have not left yet, from `sent` on
    std::size_t sent = 0;
    bool isSending = false, isFinishing = false;

    // Nothing reads it. It goes with State, once the last waiting handler has let go, which may be
    // after close().
    std::shared_ptr<void> pass;

    State(Socket&& from, const TlsContext& tls, std::shared_ptr<void> held)
        : io(from.get_executor().context()), socket(std::move(from)), channel(tls), pass(std::move(held)) {}

    template <class Call>
    void later(Call call) {
        net::post(io, [self = shared_from_this(), call = std::move(call)]() mutable { call(); });
    }
    // Until the socket can do what the channel waits for.
    template <class Then>
    void wait(int what, Then then) {
        socket.async_wait(
            what == Channel::kWaitsToRead ? Socket::wait_read : Socket::wait_write,
            [self = shared_from_this(), then = std::move(then)](error_code error) mutable { then(!error); });
    }

    void shakeHands(Done done) {
        const int result = channel.shakeHands();
        if (result >= 0) return done(result > 0);
        wait(result, [this, done = std::move(done)](bool isGood) mutable {
            isGood ? shakeHands(std::move(done)) : done(false);
        });
    }

    // What is written while somebody is told what has come leaves right after that.
    struct Turn {
        // isOn holds for the whole thread, so words for other streams are gathered in this turn
        // too.
        Turn() { isOn = true; }
        ~Turn() {
            isOn = false;
            for (const auto& stream : written) stream->send();
            written.clear();
        }
        static inline thread_local bool isOn = false;
        static inline thread_local std::vector<std::shared_ptr<State>> written;
    };

    void read(Heard heard) {
        // All streams of the thread share this buffer. That works because Stream::read() waits or
        // posts, so no second read fills it while heard() still runs.
        static thread_local std::array<char, kRead> room;
        std::size_t size = 0;
        int result = 0;
        do {
            result = channel.read(&room[size], room.size() - size);
            size += static_cast<std::size_t>(std::max(result, 0));
        } while (result > 0 && size < room.size() && channel.holdsMore());
        // An end that follows some bytes isn't told yet: with size 100 and result 0, the 100 bytes
        // are handed over and the next read finds the end. With both 0, heard() gets the empty
        // span.
        if (size == 0 && result != 0) return waitToRead(result, std::move(heard));
        const Turn turn;
        heard({room.data(), size});
    }
    void waitToRead(int what, Heard heard) {
        wait(what,
             [this, heard = std::move(heard)](bool isGood) mutable { isGood ? read(std::move(heard)) : heard({}); });
    }

    void send() {
        while (sent < words.size()) {
            const int result = channel.write(&words[sent], words.size() - sent);
            if (result == 0) return close();
            if (result < 0) {
                // Cuts off what has left once that is more than half, so fewer bytes move than
                // were sent: of 100 with 60 sent, 40 move. isSending stays true, and write() just
                // appends meanwhile.
                if (sent > words.size() / 2) words.erase(0, std::exchange(sent, 0));
                return wait(result, [this](bool isGood) {
                    if (isGood) send();
                });
            }
            sent += static_cast<std::size_t>(result);
        }
        isSending = false;
        sent = 0;
        words.clear();
        if (words.capacity() > kKept) words.shrink_to_fit();
        if (isFinishing) finish();
    }

    struct Parcel {
        std::string text;
        File file;
        Done done;
        std::size_t sent = 0;
    };
    // Treats the text and the piece of the file as one row of `whole` bytes. With 100 bytes of
    // text, a piece from 1000 to 5000 and 300 sent, `rest` begins at 1000 + 300 - 100 = 1200 and
    // has 4100 - 300 = 3800 bytes.
    void send(Parcel parcel) {
        const std::string& text = parcel.text;
        const std::size_t whole = text.size() + parcel.file.size();
        int result = 1;
        for (const std::size_t begin = parcel.sent; parcel.sent < whole && result > 0;) {
            const std::string_view rest =
                parcel.sent < text.size()
                    ? std::string_view(text).substr(parcel.sent)
                    : std::string_view(*parcel.file.content)
                          .substr(parcel.file.from + parcel.sent - text.size(), whole - parcel.sent);
            // After kTurn bytes in one run it acts as if the socket were full, so that other
            // handlers can run before the wait returns here.
            result = parcel.sent - begin < kTurn ? channel.write(rest.data(), rest.size()) : Channel::kWaitsToWrite;
            if (result > 0) parcel.sent += static_cast<std::size_t>(result);
        }
        if (result >= 0) return parcel.done(result > 0);
        wait(result, [this, parcel = std::move(parcel)](bool isGood) mutable {
            isGood ? send(std::move(parcel)) : parcel.done(false);
        });
    }

    void finish() {
        // The farewell of TLS needs the sending side of the socket, so it goes before the
        // shutdown.
        channel.sayFarewell();
        error_code ignored;
        socket.shutdown(Socket::shutdown_send, ignored);
        expireAt(std::chrono::steady_clock::now() + kLinger);
        drain();
    }
    // Closing at once could take the last words from who is still sending.
    void drain() {
        // TCP may answer a close with unread bytes by a reset, which can discard words still under
        // way. If the other end keeps sending, the timer ends this loop.
        waitToRead(Channel::kWaitsToRead, [this](std::span<char> bytes) { bytes.empty() ? close() : drain(); });
    }
    void expireAt(std::chrono::steady_clock::time_point moment) {
        time.expires_at(moment);
        time.async_wait([self = shared_from_this()](error_code error) {
            // A handler that was already queued when the time changed comes without an error; the
            // look at the present expiry keeps it from closing a connection that was given longer.
            if (!error && self->time.expiry() <= std::chrono::steady_clock::now()) self->close();
        });
    }
    void close() {
        error_code ignored;
        time.cancel();
        resolver.cancel();
        // The channel forgets the descriptor before it is closed, since the system may give the
        // same number to a new connection.
        channel.open(-1);
        socket.close(ignored);
    }
};

Stream::Stream(net::io_context& io, const TlsContext& tls) : Stream(Socket(io), tls) {}
Stream::Stream(Socket&& socket, const TlsContext& tls, std::shared_ptr<void> pass)
    : state_(std::make_shared<State>(std::move(socket), tls, std::move(pass))) {}

void Stream::connect(const Address& address, Done done) {
    state_->channel.expect(address.host);
    state_->resolver.async_resolve(
        address.host, address.port,
        [s = state_, done = std::move(done)](error_code error, const tcp::resolver::results_type& found) mutable {
            if (error) return done(false);
            net::async_connect(s->socket, found,
                               [s, done = std::move(done)](error_code failure, const tcp::endpoint&) mutable {
                                   if (failure) return done(false);
                                   sendAtOnce(s->socket.native_handle());
                                   s->channel.open(s->socket.native_handle());
                                   s->shakeHands(std::move(done));
                               });
        });
}

void Stream::greet(Done done) {
    State& s = *state_;
    sendAtOnce(s.socket.native_handle());
    s.channel.open(s.socket.native_handle());
    s.later([&s, done = std::move(done)]() mutable { s.shakeHands(std::move(done)); });
}

void Stream::read(Heard heard) {
    State& s = *state_;
    // Bytes that OpenSSL has already taken in don't make the socket readable again; waiting for it
    // could then last forever, so the read is posted.
    if (!s.channel.holdsMore()) return s.waitToRead(Channel::kWaitsToRead, std::move(heard));
    s.later([&s, heard = std::move(heard)]() mutable { s.read(std::move(heard)); });
}

void Stream::write(std::string_view bytes) {
    State& s = *state_;
    s.words += bytes;
    // True already means that a send() is due or waits for the socket; it takes these bytes along.
    if (std::exchange(s.isSending, true)) return;
    if (State::Turn::isOn)
        State::Turn::written.push_back(state_);
    else
        s.later([&s] { s.send(); });
}

void Stream::send(std::string text, File file, Done done) {
    State& s = *state_;
    s.later([&s, parcel = State::Parcel{std::move(text), std::move(file), std::move(done)}]() mutable {
        s.send(std::move(parcel));
    });
}

net::io_context& Stream::io() const { return state_->io; }
std::size_t Stream::waiting() const { return state_->words.size() - state_->sent; }
void Stream::expireAfter(std::chrono::milliseconds time) { state_->expireAt(std::chrono::steady_clock::now() + time); }
void Stream::expireNever() { state_->time.expires_at(std::chrono::steady_clock::time_point::max()); }
void Stream::close() { state_->close(); }

void Stream::finish() {
    state_->isFinishing = true;
    if (!state_->isSending) state_->finish();
}

}  // namespace online
