#pragma once
#include <mutex>

#include "server/core/Identities.h"

namespace server {

// Any provider of OpenID Connect. The device brings a code from the provider's page; what it is worth the provider
// tells the service itself, over TLS, so the token's signature needs no check (OpenID Connect Core, 3.1.3.7).
class OpenIdProvider : public IdentityProvider {
public:
    OpenIdProvider(std::string issuer, std::string client, std::string secret)
        : issuer_(std::move(issuer)), client_(std::move(client)), secret_(std::move(secret)) {}
    std::string page() override;
    std::optional<std::string> subject(const online::CredentialRequest& proof) override;

private:
    struct Places;
    std::shared_ptr<const Places> places();

    const std::string issuer_, client_, secret_;
    std::mutex mutex_;
    std::shared_ptr<const Places> places_;
};

}  // namespace server
