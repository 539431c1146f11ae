/*
 * Makes one HTTP request and blocks the calling thread until it is over. The io_context belongs to
 * the call, so run() returns once the client has nothing left to do, and the callback may write to
 * the local response.
 */
#include "server/sockets/Fetch.h"

#include "engine/base/Log.h"
#include "online/sockets/HttpClient.h"

namespace server {

std::optional<std::string> fetch(const std::string& text, const std::string& form, const std::string& authorization) {
    boost::asio::io_context io;
    online::HttpClient client(io, online::Address::of(text));
    online::HttpMessage request;
    request.method = form.empty() ? "GET" : "POST";
    request.path = client.address().path;
    request.fields = {{"Accept", "application/json"}};
    if (!authorization.empty()) request.fields.emplace_back("Authorization", authorization);
    if (!form.empty()) request.fields.emplace_back("Content-Type", "application/x-www-form-urlencoded");
    request.body = form;

    online::HttpMessage response;
    client.ask(std::move(request), std::chrono::seconds(10),
               [&](online::HttpMessage answer) { response = std::move(answer); });
    io.run();
    if (response.status == 200) return std::move(response.body);
    // A status of 0 means that no answer came, which is logged apart from a refusal.
    engine::log::error(client.address().name, response.status ? " refuses: " + std::to_string(response.status)
                                                              : std::string(" does not answer"));
    return std::nullopt;
}

}  // namespace server
