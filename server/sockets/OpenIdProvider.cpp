/*
 * Finds out who a player is by way of an OpenID Connect provider. places() reads the provider's
 * own description and keeps it, page() makes from it the address where a login begins, and
 * subject() trades the code of that login for an ID token and checks its claims. What fails gives
 * an empty text or nullopt.
 */
#include "server/sockets/OpenIdProvider.h"

#include <sodium.h>

#include <algorithm>
#include <ctime>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/wire/Encoding.h"
#include "server/sockets/Fetch.h"

namespace server {

namespace {

struct TokenAnswer {
    std::string id_token;
    FIELDS(id_token)
};

struct Claims {
    std::string iss, sub, nonce, azp;
    std::int64_t exp = 0;
    FIELDS(iss, sub, nonce, azp, exp)
};
// `aud` is one text or a list of them.
struct OneAudience {
    std::string aud;
    FIELDS(aud)
};
struct Audiences {
    std::vector<std::string> aud;
    FIELDS(aud)
};

// In a list the client must be named, and where others stand beside it, azp must name it too: with
// the list "a", "b" and the client "a", azp has to be "a".
bool isFor(const std::string& client, const std::string& payload, const Claims& claims) {
    if (const auto one = engine::json::fromText<OneAudience>(payload)) return one->aud == client;
    const auto several = engine::json::fromText<Audiences>(payload);
    return several && std::ranges::find(several->aud, client) != several->aud.end() &&
           (several->aud.size() == 1 || claims.azp == client);
}

}  // namespace

struct OpenIdProvider::Places {
    std::string issuer, authorization_endpoint, token_endpoint;
    FIELDS(issuer, authorization_endpoint, token_endpoint)
};

std::shared_ptr<const OpenIdProvider::Places> OpenIdProvider::places() {
    // The lock is held during the fetch, so callers who come meanwhile wait for it. A failure
    // isn't kept: the next call fetches again.
    std::lock_guard lock(mutex_);
    if (places_) return places_;
    const auto text = fetch(issuer_ + "/.well-known/openid-configuration");
    auto found = text ? engine::json::fromText<Places>(*text) : std::nullopt;
    // Kept only if the description names exactly the issuer that was asked for, since subject()
    // compares the token's iss with the same text.
    if (found && found->issuer == issuer_) places_ = std::make_shared<Places>(std::move(*found));
    if (!places_) engine::log::error("identity: ", issuer_, " is no provider");
    return places_;
}

std::string OpenIdProvider::page() {
    const auto known = places();
    if (!known) return "";
    return known->authorization_endpoint + (known->authorization_endpoint.find('?') == std::string::npos ? '?' : '&') +
           "response_type=code&scope=openid&client_id=" + online::forAddress(client_);
}

std::optional<std::string> OpenIdProvider::subject(const online::CredentialRequest& proof) {
    const auto known = places();
    if (!known || proof.nonce.empty()) return std::nullopt;
    const std::string form = "grant_type=authorization_code&code=" + online::forAddress(proof.code) +
                             "&code_verifier=" + online::forAddress(proof.verifier) +
                             "&redirect_uri=" + online::forAddress(proof.redirect);
    const auto text = fetch(known->token_endpoint, form,
                            "Basic " + online::base64(online::forAddress(client_) + ":" + online::forAddress(secret_)));
    const auto answer = text ? engine::json::fromText<TokenAnswer>(*text) : std::nullopt;
    if (!answer) return std::nullopt;
    // A token is header, payload and signature with dots between them; the claims are in the
    // middle one.
    const auto parts = engine::split(answer->id_token, '.');
    const auto payload = parts.size() == 3 ? online::fromBase64Url(parts[1]) : std::nullopt;
    const auto claims = payload ? engine::json::fromText<Claims>(*payload) : std::nullopt;
    if (!claims || claims->iss != issuer_ || !isFor(client_, *payload, *claims) || claims->exp <= std::time(nullptr) ||
        claims->nonce != proof.nonce || claims->sub.empty() || claims->sub.size() > 255)
        return std::nullopt;
    // A subject is unique only within its issuer, so the two together make the identity.
    return issuer_ + " " + claims->sub;
}

}  // namespace server
