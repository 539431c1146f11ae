#include "server/sockets/Fetch.h"

#include <utility>
//
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>

#include "engine/base/Log.h"
#include "online/wire/Address.h"

namespace net = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using tcp = net::ip::tcp;
using beast::error_code;

namespace server {

namespace {

constexpr std::chrono::seconds kLongest{10};

using Request = http::request<http::string_body>;
using Response = http::response<http::string_body>;

// Each operation runs until it is done or the time is up; false then.
template <class Stream>
bool exchange(net::io_context& io, Stream& stream, const online::Address& address, const Request& request,
              Response& response) {
    const auto end = std::chrono::steady_clock::now() + kLongest;
    error_code error = net::error::timed_out;
    auto done = [&](error_code result, auto&&...) { error = result; };
    auto isDone = [&] {
        io.restart();
        io.run_until(end);
        return !std::exchange(error, net::error::timed_out);
    };
    tcp::resolver resolver(io);
    tcp::resolver::results_type found;
    resolver.async_resolve(address.host, address.port, [&](error_code result, tcp::resolver::results_type places) {
        error = result;
        found = std::move(places);
    });
    if (!isDone()) return false;
    beast::get_lowest_layer(stream).async_connect(found, done);
    if (!isDone()) return false;
    if constexpr (!std::is_same_v<Stream, beast::tcp_stream>) {
        stream.async_handshake(net::ssl::stream_base::client, done);
        if (!isDone()) return false;
    }
    http::async_write(stream, request, done);
    if (!isDone()) return false;
    beast::flat_buffer buffer;
    http::async_read(stream, buffer, response, done);
    return isDone();
}

}  // namespace

std::optional<std::string> fetch(const std::string& text, const std::string& form, const std::string& authorization) {
    const online::Address address = online::Address::of(text);
    Request request(form.empty() ? http::verb::get : http::verb::post, address.path, 11);
    request.set(http::field::host, address.name);
    request.set(http::field::accept, "application/json");
    if (!authorization.empty()) request.set(http::field::authorization, authorization);
    if (!form.empty()) request.set(http::field::content_type, "application/x-www-form-urlencoded");
    request.body() = form;
    request.prepare_payload();

    Response response;
    net::io_context io;
    bool isAnswered = false;
    if (address.isSecret) {
        net::ssl::context tls(net::ssl::context::tls_client);
        tls.set_options(net::ssl::context::no_tlsv1 | net::ssl::context::no_tlsv1_1);
        tls.set_default_verify_paths();
        tls.set_verify_mode(net::ssl::verify_peer);
        beast::ssl_stream<beast::tcp_stream> stream(io, tls);
        ::SSL_set_tlsext_host_name(stream.native_handle(), address.host.c_str());
        stream.set_verify_callback(net::ssl::host_name_verification(address.host));
        isAnswered = exchange(io, stream, address, request, response);
    } else {
        beast::tcp_stream stream(io);
        isAnswered = exchange(io, stream, address, request, response);
    }
    if (isAnswered && response.result() == http::status::ok) return std::move(response.body());
    engine::log::error(address.name, isAnswered ? " refuses: " + std::to_string(response.result_int())
                                                : std::string(" does not answer"));
    return std::nullopt;
}

}  // namespace server
