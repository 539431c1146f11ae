/*
 * Runs either end of a WebSocket over a Stream. The service enters through accept(), the device
 * through greet() and receiveAnswer(); both meet in open(), which starts the signs of life and the
 * reading. From there bytes go through takeFrames(), which unmasks whole frames in place, to
 * take(), which joins parts and tells the listener. However the line ends, tellEnd() reports it
 * once. Handlers hold the object by shared_from_this(), so a shared_ptr must own it before
 * accept() or greet() is called.
 */
#include "online/sockets/TextLine.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>

#include "engine/base/Text.h"
#include "online/wire/Encoding.h"
#include "online/wire/PlayTexts.h"

namespace online {

namespace {

constexpr std::chrono::seconds kHandshake{10}, kFarewell{2}, kLifeSign{2};
constexpr std::size_t kLongestHead = 8 * 1024;
constexpr std::size_t kMostBeforeAnswer = 64 * 1024;  // bytes that wait already: a ping then gets none
constexpr int kQuestions = 3;                         // that a browser may answer for its page
constexpr int kLongestText = 5;                       // signs of life while it arrives; it takes memory meanwhile

// RFC 6455, 5.2 and 7.4.1
enum Kind { MORE = 0, TEXT = 1, BYTES = 2, CLOSE = 8, PING = 9, PONG = 10 };
enum Reason { NORMAL = 1000, AGAINST_THE_PROTOCOL = 1002, TOO_LONG = 1009 };
constexpr std::size_t kLongestControl = 125;

template <std::size_t size>
std::array<char, size> randomBytes() {
    std::array<char, size> bytes;
    if (::RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), size) != 1) std::abort();  // nothing is secret
    return bytes;
}

// What proves that the service has read the request.
std::string answerTo(const std::string& key) {
    // The key is used as the text that was sent, not decoded. SHA-1 fills 20 bytes of `hash`, and
    // just those are encoded.
    const std::string text = key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    std::array<unsigned char, EVP_MAX_MD_SIZE> hash;
    unsigned size = 0;
    ::EVP_Digest(text.data(), text.size(), hash.data(), &size, ::EVP_sha1(), nullptr);
    return base64({reinterpret_cast<const char*>(hash.data()), size});
}

bool holds(const std::string& list, std::string_view word) {
    return engine::lowerCase(list).find(word) != std::string::npos;
}

// With a reason that may be said on a line (7.4), or with none.
bool isFarewell(std::string_view content) {
    if (content.empty()) return true;
    if (content.size() == 1) return false;
    // The code comes high byte first: 0x03 0xE8 is 3 * 256 + 232 = 1000. The casts keep bytes from
    // 0x80 on from turning negative. 1004 to 1006 and 1015 fall into the gaps below and are
    // refused.
    const int reason = static_cast<unsigned char>(content[0]) << 8 | static_cast<unsigned char>(content[1]);
    return (reason >= 1000 && reason <= 1003) || (reason >= 1007 && reason <= 1014) ||
           (reason >= 3000 && reason <= 4999);
}

// Each way.
void mask(std::span<char> content, const char* key) {
    // `wide` is the key twice, so eight bytes change at a time, in any byte order. Of 13 bytes the
    // first loop takes 8; the second goes on at i = 8, where 8 % 4 = 0 keeps the key in step.
    std::uint64_t wide = 0, word = 0;
    for (std::size_t i = 0; i < sizeof wide; i += 4) std::memcpy(reinterpret_cast<char*>(&wide) + i, key, 4);
    std::size_t i = 0;
    for (; i + sizeof word <= content.size(); i += sizeof word) {
        std::memcpy(&word, &content[i], sizeof word);
        word ^= wide;
        std::memcpy(&content[i], &word, sizeof word);
    }
    for (; i < content.size(); ++i) content[i] ^= key[i % 4];
}

}  // namespace

struct TextLine::Frame {
    int kind;
    bool isLast;
    std::string_view content;
};

TextLine::TextLine(Stream stream, Listener listener, Limits limits)
    : stream_(std::move(stream)), listener_(std::move(listener)), limits_(limits), lifeSign_(stream_.io()) {}

bool TextLine::isAskedFor(const HttpMessage& request) {
    return request.method == "GET" && holds(request.field("Upgrade"), "websocket") &&
           holds(request.field("Connection"), "upgrade") && request.field("Sec-WebSocket-Version") == "13" &&
           !request.field("Sec-WebSocket-Key").empty();
}

void TextLine::accept(const HttpMessage& request, std::string_view rest) {
    HttpMessage answer;
    answer.status = 101;
    answer.fields = {{"Upgrade", "websocket"},
                     {"Connection", "Upgrade"},
                     {"Sec-WebSocket-Accept", answerTo(request.field("Sec-WebSocket-Key"))}};
    // A page names the protocols that it speaks and wants to hear ours; the others are what it can't say in a header.
    if (holds(request.field("Sec-WebSocket-Protocol"), "brakmoor"))
        answer.fields.emplace_back("Sec-WebSocket-Protocol", "brakmoor");
    stream_.write(answer.text());
    // The request counts as a word from the device, so showLife() sends no ping right after the
    // answer.
    hasSpoken_ = true;
    open(rest);
}

void TextLine::greet(const Address& address, const std::string& path, const std::string& authorization) {
    isDevice_ = true;
    stream_.expireAfter(kHandshake);
    const std::string key = base64({randomBytes<16>().data(), 16});
    HttpMessage request;
    request.method = "GET";
    request.path = path;
    request.fields = {{"Host", address.name},     {"Upgrade", "websocket"},        {"Connection", "Upgrade"},
                      {"Sec-WebSocket-Key", key}, {"Sec-WebSocket-Version", "13"}, {"Authorization", authorization}};
    stream_.connect(address, [self = shared_from_this(), text = request.text(), key](bool isGood) {
        // close() may have ended the line while the connection was being made; then nothing may be
        // written any more.
        if (!isGood || self->isOver_) return self->end();
        self->stream_.write(text);
        self->receiveAnswer(std::make_shared<HttpReader>(HttpReader::ofAnswers(kLongestHead, kLongestHead)), key);
    });
}

void TextLine::receiveAnswer(const std::shared_ptr<HttpReader>& reader, const std::string& key) {
    stream_.read([self = shared_from_this(), reader, key](std::span<char> bytes) {
        const HttpReader::State state = reader->take({bytes.data(), bytes.size()});
        if (state == HttpReader::State::WAITS) return self->receiveAnswer(reader, key);
        if (state != HttpReader::State::DONE) return self->end();
        const HttpMessage answer = reader->message();
        if (answer.status != 101 || answer.field("Sec-WebSocket-Accept") != answerTo(key)) return self->end();
        self->stream_.expireNever();
        // Frames may have come in the same bytes as the answer; without this they would be lost.
        self->open(reader->rest());
    });
}

void TextLine::open(std::string_view first) {
    if (isOver_) return;
    // Set before the listener hears of it, because send() drops what is said on a line that isn't
    // open.
    isOpen_ = true;
    listener_.opened();
    showLife();
    std::string bytes(first);
    take(bytes);
}

void TextLine::read() {
    stream_.read([self = shared_from_this()](std::span<char> bytes) {
        if (self->isOver_) return;
        bytes.empty() ? self->end() : self->take(bytes);
    });
}

// With nothing left over, frames are read right in the stream's buffer, and just an unfinished
// rest is copied. That rest is still masked, since takeFrames() changes whole frames only, so it
// can be parsed again from its start when more has come.
void TextLine::take(std::span<char> bytes) {
    if (begun_.empty()) {
        const std::size_t used = takeFrames(bytes);
        begun_.assign(bytes.begin() + static_cast<std::ptrdiff_t>(used), bytes.end());
    } else {
        begun_.append(bytes.begin(), bytes.end());
        begun_.erase(0, takeFrames(begun_));
    }
    if (begun_.empty()) begun_.shrink_to_fit();
    if (!isOver_) read();
}

// Those that are whole; returns how many bytes they had.
std::size_t TextLine::takeFrames(std::span<char> bytes) {
    std::size_t used = 0;
    while (!isOver_) {
        const std::span<char> rest = bytes.subspan(used);
        if (rest.size() < 2) break;
        const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(rest[i]); };
        const bool isMasked = byte(1) & 0x80;
        std::uint64_t length = byte(1) & 0x7F;
        // Lengths to 125 stand in the second byte itself; 126 and 127 announce 2 or 8 more bytes.
        // For 0x82 0xFE 0x01 0x00 and a key, that gives BYTES, masked, head = 2 + 2 + 4 = 8 and
        // length = 256.
        const std::size_t digits = length == 126 ? 2 : length == 127 ? 8 : 0;
        const std::size_t head = 2 + digits + (isMasked ? 4 : 0);
        if (rest.size() < head) break;
        if (digits) length = 0;
        for (std::size_t i = 0; i < digits; ++i) length = length << 8 | byte(2 + i);
        const Frame frame{byte(0) & 0x0F, (byte(0) & 0x80) != 0, {}};
        // The head alone decides here, so a frame that is too long is refused before its content
        // is gathered. The limit is compared by subtraction, as a length near 2^64 would overflow
        // a sum; parts_ can't be above the limit, because each part passed this check.
        const bool isControl = frame.kind >= CLOSE;
        // Only what devices say is masked.
        if (isMasked == isDevice_ || (byte(0) & 0x70) || (isControl && (!frame.isLast || length > kLongestControl)))
            refuse(AGAINST_THE_PROTOCOL);
        else if (length > limits_.text - (parts_ ? parts_->size() : 0))
            refuse(TOO_LONG);
        // A refusal has set isOver_. Otherwise an incomplete frame stays untouched and uncounted
        // until the rest has come.
        if (isOver_ || rest.size() - head < length) break;
        const std::span<char> content = rest.subspan(head, length);
        if (isMasked) mask(content, &rest[head - 4]);
        used += head + length;
        take({frame.kind, frame.isLast, {content.data(), content.size()}});
    }
    return used;
}

void TextLine::take(const Frame& frame) {
    // A PONG merely answers the service, so it doesn't count: a browser that says nothing else is
    // asked again at the next sign of life.
    if (!isDevice_ && frame.kind != PONG) hasSpoken_ = true;
    if (!isDevice_ && frame.kind < CLOSE) questions_ = 0;
    if (frame.kind < CLOSE && frame.isLast) unfinished_ = 0;
    const bool isFirst = (frame.kind == TEXT || frame.kind == BYTES) && !parts_;
    if (frame.kind == PING) {
        if (stream_.waiting() < kMostBeforeAnswer) write(PONG, frame.content);
        if (listener_.alive) listener_.alive();
    } else if (frame.kind == PONG) {
        // Texts set questions_ back, pongs don't. In a silence the pongs count until the fourth
        // ping has gone out; then questions_ is 4 and they no longer show life.
        if (listener_.alive && questions_ <= kQuestions) listener_.alive();
    } else if (frame.kind == CLOSE) {
        if (!isClosing_ && !isFarewell(frame.content)) return refuse(AGAINST_THE_PROTOCOL);
        // Answers with the code alone, without the words behind it. If isClosing_ is set, our own
        // CLOSE has gone out already and this one is the answer.
        if (!isClosing_) write(CLOSE, frame.content.substr(0, 2));
        finish();
    } else if (isFirst && frame.isLast) {
        listener_.text(frame.content);
    } else if (isFirst) {
        parts_.emplace(frame.content);
    } else if (frame.kind == MORE && parts_) {
        *parts_ += frame.content;
        if (!frame.isLast) return;
        const std::string text = std::move(*parts_);
        parts_.reset();
        listener_.text(text);
    } else {
        refuse(AGAINST_THE_PROTOCOL);
    }
}

void TextLine::send(std::string_view text) {
    if (!isOpen_ || isClosing_ || isOver_) return;
    hasSpoken_ |= isDevice_;
    // The listener isn't told inside this call: the read fails later on the closed stream and
    // leads to end().
    if (stream_.waiting() + text.size() > limits_.queue) return stream_.close();  // reading ends too
    write(isCall(text) ? BYTES : TEXT, text);
}

void TextLine::write(int kind, std::string_view content) {
    std::array<char, 14> head{static_cast<char>(0x80 | kind)};
    const std::size_t digits = content.size() < 126 ? 0 : content.size() < 65536 ? 2 : 8;
    std::size_t size = 2 + digits;
    head[1] = static_cast<char>(digits == 0 ? content.size() : digits == 2 ? 126 : 127);
    // High byte first, filled from the back: for 300 bytes head[3] becomes 44 and head[2] becomes
    // 1, as 1 * 256 + 44 = 300.
    for (std::size_t i = 0; i < digits; ++i) head[1 + digits - i] = static_cast<char>(content.size() >> (8 * i));
    if (!isDevice_) {
        stream_.write({head.data(), size});
        return stream_.write(content);
    }
    head[1] |= static_cast<char>(0x80);
    std::ranges::copy(randomBytes<4>(), &head[size]);
    std::string masked(content);
    mask(masked, &head[size]);
    stream_.write({head.data(), size + 4});
    stream_.write(masked);
}

// Also while the game is too busy to say anything. The service asks whoever has no ping of his own.
void TextLine::showLife() {
    // At the service, a text may be under way at five of these signs; the sixth ends the line, 10
    // to 12 seconds after it began. The last frame of a text sets the count back.
    if (!isDevice_ && (parts_ || !begun_.empty()) && ++unfinished_ > kLongestText) return end();
    if (!std::exchange(hasSpoken_, false)) {
        write(PING, "");
        ++questions_;
    }
    lifeSign_.expires_after(kLifeSign);
    lifeSign_.async_wait([self = shared_from_this()](boost::system::error_code error) {
        // The flags also stop a handler that was already queued when the timer was cancelled, and
        // no ping may follow a CLOSE.
        if (!error && !self->isClosing_ && !self->isOver_) self->showLife();
    });
}

void TextLine::close() {
    if (isOver_ || std::exchange(isClosing_, true)) return;
    if (!isOpen_) return end();
    write(CLOSE, {"\x03\xE8", 2});
    // If no CLOSE comes back in this time, the stream closes, the pending read hears it and calls
    // end().
    stream_.expireAfter(kFarewell);
}

void TextLine::refuse(int reason) {
    const char code[] = {static_cast<char>(reason >> 8), static_cast<char>(reason)};
    write(CLOSE, {code, 2});
    finish(reason == TOO_LONG);
}

void TextLine::finish(bool isTooLong) {
    stream_.finish();
    tellEnd(isTooLong);
}

void TextLine::end() {
    stream_.close();
    tellEnd(false);
}

void TextLine::tellEnd(bool isTooLong) {
    if (std::exchange(isOver_, true)) return;
    lifeSign_.cancel();
    // Taken out first, so that whatever the callbacks hold is let go even if they own this line.
    // send() and close() don't lead here from within text(), so that callback isn't destroyed
    // while it runs.
    const Listener listener = std::exchange(listener_, {});
    if (listener.closed) listener.closed(isTooLong);
}

}  // namespace online
