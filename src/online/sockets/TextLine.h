#pragma once
// A WebSocket (RFC 6455) that carries texts and calls both ways, seen from either end; PlayTexts.h says what is which.
// Whether their bytes make sense is for who reads them.
#include <boost/asio/steady_timer.hpp>
#include <optional>

#include "online/sockets/Http.h"
#include "online/sockets/Stream.h"

namespace online {

class TextLine : public std::enable_shared_from_this<TextLine> {
public:
    struct Listener {
        std::function<void()> opened;
        std::function<void(std::string_view)> text;
        // Once, and nothing after it. "Too long": the other end sent more than it may.
        std::function<void(bool isTooLong)> closed;
        // The device lives, though its game says nothing: it may be loading. Told at the service's end. A browser says
        // so for a while only: it also answers for a page that nobody looks at any more.
        std::function<void()> alive;
    };
    struct Limits {
        std::size_t text = 16 * 1024 * 1024;   // bytes that one may have
        std::size_t queue = 16 * 1024 * 1024;  // bytes that the other end doesn't fetch
    };
    TextLine(Stream stream, Listener listener, Limits limits);

    // The service's end.
    static bool isAskedFor(const HttpMessage& request);
    void accept(const HttpMessage& request, std::string_view rest);  // rest: what came after the request
    // The game's end. From then on it shows by itself that the device lives; a browser has to be asked.
    void greet(const Address& address, const std::string& path, const std::string& authorization);

    void send(std::string_view text);
    std::size_t waiting() const { return stream_.waiting(); }  // bytes that the other end doesn't fetch
    void close();                                              // when all has left

private:
    struct Frame;

    void receiveAnswer(const std::shared_ptr<HttpReader>& reader, const std::string& key);
    void open(std::string_view first);
    void read();
    void take(std::span<char> bytes);
    std::size_t takeFrames(std::span<char> bytes);
    void take(const Frame& frame);
    void write(int kind, std::string_view content);
    void showLife();
    void refuse(int reason);
    void finish(bool isTooLong = false);
    void end();
    void tellEnd(bool isTooLong);

    Stream stream_;
    Listener listener_;
    const Limits limits_;
    std::string begun_;                 // a frame that has not come whole
    std::optional<std::string> parts_;  // a text in several frames
    net::steady_timer lifeSign_;
    bool isDevice_ = false, isOpen_ = false, isClosing_ = false, isOver_ = false;
    bool hasSpoken_ = false;  // the device, since the last sign of life was due
    int questions_ = 0;       // whether it still lives, since it said something
    int unfinished_ = 0;      // signs of life that were due while one text arrived
};

}  // namespace online
