#pragma once
// Checks what proves an identity. That takes long, so it has threads of its own and comes before the transaction.
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <thread>

#include "online/wire/Wire.h"
#include "server/core/Accounts.h"
#include "server/core/Limits.h"
#include "server/core/Store.h"

namespace server {

// Somebody else who knows the player. On a thread that may wait.
class IdentityProvider {
public:
    virtual ~IdentityProvider() = default;
    // Where the player signs in, without what the device adds to the address; empty when it can't be found out.
    virtual std::string page() = 0;
    // A name for him that never changes, and that no other provider gives; nothing when the proof is none.
    virtual std::optional<std::string> subject(const online::CredentialRequest& proof) = 0;
};
// "games" and "social"; without a provider the identity is a key file of the device.
using IdentityProviders = std::map<std::string, std::shared_ptr<IdentityProvider>>;

class Identities {
public:
    Identities(Store& store, IdentityProviders providers);
    ~Identities();

    // Once, on another thread: the proof, or what to answer to who brought none.
    using Done = std::function<void(std::optional<accounts::Proof> proof, online::Answer answer)>;
    void prove(online::CredentialRequest asked, std::string address, std::shared_ptr<const Limits> limits, Done done);

private:
    std::optional<accounts::Proof> account(const online::CredentialRequest& asked, online::Answer& answer);
    std::optional<accounts::Proof> identity(const online::CredentialRequest& asked, online::Answer& answer);

    Store& store_;
    // Each provider has one, and passwords have one: who waits for somebody else holds up nobody here.
    struct Lane {
        WorkQueue<std::function<void()>> waiting;
        std::vector<std::jthread> threads;
    };
    const IdentityProviders providers_;
    Meter failures_{60}, accountFailures_{3600};
    std::map<std::string, Lane> lanes_;  // by the provider's kind; "": all else
};

}  // namespace server
