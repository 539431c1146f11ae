#include "server/core/Identities.h"

#include <sodium.h>

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/wire/Key.h"
#include "server/core/Api.h"

namespace server {

using online::Answer;
using online::CredentialRequest;

namespace {

constexpr int kThreads = 2;
constexpr std::size_t kMostWaiting = 200;
constexpr std::size_t kShortestPassword = 8, kLongestPassword = 256;

std::string hashPassword(const std::string& password) {
    constexpr unsigned long long kPasses = 2;
    constexpr std::size_t kMemory = 19 * 1024 * 1024;
    char hash[crypto_pwhash_STRBYTES];
    if (crypto_pwhash_str(hash, password.data(), password.size(), kPasses, kMemory) != 0) throw std::bad_alloc();
    return hash;
}

bool isAddress(const std::string& address) {
    const std::size_t at = address.find('@');
    return at != std::string::npos && at > 0 && at + 1 < address.size() && address.size() <= 254 &&
           std::ranges::all_of(address, [](char c) { return c > ' ' && c < 127; });
}

}  // namespace

Identities::Identities(Store& store, IdentityProviders providers) : store_(store), providers_(std::move(providers)) {}

Identities::~Identities() {
    for (auto& [kind, lane] : lanes_) lane.waiting.close();
}

void Identities::prove(CredentialRequest asked, std::string address, std::shared_ptr<const Limits> limits, Done done) {
    const std::string kind = providers_.contains(asked.provider) ? asked.provider : "";
    Lane& lane = lanes_[kind];
    if (lane.waiting.size() >= kMostWaiting) return done(std::nullopt, refuse(429, "busy", 10));
    while (lane.threads.size() < kThreads)
        lane.threads.emplace_back([&waiting = lane.waiting] {
            while (!waiting.isOver())
                for (auto& work : waiting.take(1)) work();
        });
    address += ' ' + kind;  // a provider who is away makes nobody a guesser elsewhere
    asked.address = engine::lowerCase(engine::trim(asked.address));
    lane.waiting.push([=, this, asked = std::move(asked), done = std::move(done)] {
        const bool isGuess = asked.provider == "email" && !asked.isNew && isAddress(asked.address);
        int wait = failures_.wait(address, limits->failures, 0);
        if (isGuess) wait = std::max(wait, accountFailures_.wait(asked.address, limits->account_failures, 0));
        if (wait) return done(std::nullopt, refuse(429, "too_many_failures", wait));
        std::optional<accounts::Proof> proof;
        Answer answer = refuse(403, "refused");
        try {
            proof = asked.provider == "email" ? account(asked, answer) : identity(asked, answer);
        } catch (const std::exception& e) {
            engine::log::error("identity: ", e.what());
            answer = refuse(500, "internal");
        }
        if (!proof && answer.status == 403) {
            failures_.wait(address, limits->failures);
            if (isGuess) accountFailures_.wait(asked.address, limits->account_failures);
        }
        done(std::move(proof), std::move(answer));
    });
}

std::optional<accounts::Proof> Identities::identity(const CredentialRequest& asked, Answer& answer) {
    if (asked.provider != "games" && asked.provider != "social") return std::nullopt;
    if (const auto provider = providers_.find(asked.provider); provider != providers_.end()) {
        if (asked.code.empty()) {
            answer = {200, engine::json::toText(online::CredentialAnswer{"", provider->second->page()}), 0};
            return std::nullopt;
        }
        const auto subject = provider->second->subject(asked);
        return subject ? std::optional(accounts::Proof{asked.provider, *subject, {}}) : std::nullopt;
    }
    if (!online::isKey(asked.secret)) return std::nullopt;
    const Bytes hash = accounts::hashOf(asked.secret);
    std::string hex(hash.data.size() * 2 + 1, '\0');
    sodium_bin2hex(hex.data(), hex.size(), reinterpret_cast<const unsigned char*>(hash.data.data()), hash.data.size());
    hex.pop_back();
    return accounts::Proof{asked.provider, "local " + hex, {}};
}

// Nobody learns whether an address has an account: an unknown one takes as long as a wrong password and gets the same
// answer, and a new account is refused only to who claims it with a player of his own.
std::optional<accounts::Proof> Identities::account(const CredentialRequest& asked, Answer& answer) {
    const std::string& address = asked.address;
    if (!isAddress(address) || asked.password.size() < kShortestPassword || asked.password.size() > kLongestPassword) {
        if (asked.isNew) answer = refuse(400, "invalid");
        return std::nullopt;
    }
    if (asked.isNew) return accounts::Proof{"email", address, hashPassword(asked.password)};
    static const std::string nobody = hashPassword(online::newKey());
    std::string known;
    const bool isGood = store_.runNow([&](Database& database) {
        const Rows rows =
            database.run("SELECT secret FROM identity WHERE provider = 'email' AND subject = $1", {address});
        known = rows.empty() ? "" : rows[0].text(0);
    });
    if (!isGood) throw std::runtime_error("the accounts can't be read");
    const std::string& hash = known.empty() ? nobody : known;
    if (crypto_pwhash_str_verify(hash.c_str(), asked.password.data(), asked.password.size()) != 0) return std::nullopt;
    return accounts::Proof{"email", address, {}};
}

}  // namespace server
