#include "online/sockets/TextLine.h"

#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>

namespace online {

namespace beast = boost::beast;
namespace websocket = beast::websocket;

namespace {
constexpr std::chrono::seconds kHandshake{10};
}

struct TextLine::Socket {
    explicit Socket(Stream&& stream) : line(std::move(stream)) {}
    websocket::stream<Stream, false> line;  // never compressed
    beast::flat_buffer buffer;
};

TextLine::TextLine(Stream stream, Listener listener, Limits limits)
    : socket_(std::make_unique<Socket>(std::move(stream))), listener_(std::move(listener)), limits_(limits) {
    auto& line = socket_->line;
    line.set_option(websocket::stream_base::timeout{kHandshake, websocket::stream_base::none(), false});
    line.read_message_max(limits_.text);
    line.auto_fragment(false);
}
TextLine::~TextLine() = default;

void TextLine::accept(const beast::http::request<beast::http::string_body>& request) {
    socket_->line.async_accept(request, [self = shared_from_this()](error_code error) { self->open(error); });
}

void TextLine::greet(const Address& address, const std::string& path, const std::string& authorization) {
    Stream& stream = socket_->line.next_layer();
    stream.expireAfter(kHandshake);
    stream.connect(address, [self = shared_from_this(), name = address.name, path, authorization](error_code error) {
        if (error) return self->end();
        auto& line = self->socket_->line;
        line.next_layer().expireNever();
        line.set_option(websocket::stream_base::decorator([authorization](websocket::request_type& request) {
            request.set(beast::http::field::authorization, authorization);
        }));
        line.async_handshake(name, path, [self](error_code failure) { self->open(failure); });
    });
}

void TextLine::open(error_code error) {
    if (error || isClosing_) return end();
    isOpen_ = true;
    socket_->line.next_layer().gather();
    listener_.opened();
    read();
}

void TextLine::read() {
    socket_->line.async_read(socket_->buffer, [self = shared_from_this()](error_code error, std::size_t size) {
        if (error) return self->end(error == websocket::error::message_too_big);
        if (self->listener_.text)
            self->listener_.text({static_cast<const char*>(self->socket_->buffer.data().data()), size});
        self->socket_->buffer.consume(size);
        self->read();
    });
}

void TextLine::send(std::string text) {
    if (!isOpen_ || isClosing_) return;
    queued_ += text.size();
    if (queued_ > limits_.queue) return socket_->line.next_layer().close();
    waiting_.push_back(std::move(text));
    if (waiting_.size() == 1) write();
}

void TextLine::write() {
    socket_->line.async_write(net::buffer(waiting_.front()),
                              [self = shared_from_this()](error_code error, std::size_t) {
                                  if (error) return;  // reading fails too
                                  self->queued_ -= self->waiting_.front().size();
                                  self->waiting_.pop_front();
                                  if (!self->waiting_.empty()) return self->write();
                                  if (self->isClosing_) self->shut();
                              });
}

void TextLine::close() {
    if (std::exchange(isClosing_, true)) return;
    if (!isOpen_) return end();
    if (waiting_.empty()) shut();
}

void TextLine::shut() {
    socket_->line.async_close(websocket::close_code::normal, [self = shared_from_this()](error_code) { self->end(); });
}

void TextLine::end(bool isTooLong) {
    isOpen_ = false;
    socket_->line.next_layer().close();
    const Listener listener = std::exchange(listener_, {});
    if (listener.closed) listener.closed(isTooLong);
}

}  // namespace online
