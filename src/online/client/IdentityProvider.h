#pragma once
// The two places where a player can have an identity that outlives this device: a platform for games and a social
// network. What proves it is good for ten minutes and serves sign-in and link alike.
//
// With the service's own provider the identity is a second key file beside the device's account; copying the file takes
// the identity along.
#include <functional>
#include <string>

#include "names/Enumerations.h"
#include "online/client/BrowserLogin.h"
#include "online/wire/Requests.h"
#include "services/VornGameObject.h"

class IdentityProvider : public VornGameObject {
public:
    static engine::Checked<IdentityProvider> of(AUTHENTICATION_METHOD method);  // null for the other methods

    static bool IsAnyOffered();
    bool IsOffered() const;                 // this device can sign in there, and what it gets outlives it
    bool IsLoggedIn() const;                // there is a proof that still holds
    const std::string& Credential() const;  // that proof, or nothing
    void LogIn(std::function<void(bool isSuccess)> callback);  // in a later frame

protected:
    explicit IdentityProvider(std::string name) : name_(std::move(name)) {}

private:
    std::string secret() const;
    void prove(const online::CredentialRequest& asked, std::function<void(bool)> callback);
    void signInAt(const std::string& page, std::function<void(bool)> callback);

    const std::string name_;  // "games", "social"
    std::string credential_;
    engine::DateTime holdsUntil_;                  // also passes while the game sleeps in the background
    std::unique_ptr<online::BrowserLogin> login_;  // the player is at the provider's page
};

class FacebookManagerController : public IdentityProvider {
public:
    static inline engine::Singleton<FacebookManagerController> Instance;
    FacebookManagerController() : IdentityProvider("social") {}
    void created() override;
    void LoginFacebook(std::function<void(bool isSuccess)> callback) { LogIn(std::move(callback)); }
    const std::string& AccessToken() const { return Credential(); }
};

class GoogleplayGameServiceController : public IdentityProvider {
public:
    static inline engine::Singleton<GoogleplayGameServiceController> Instance;
    GoogleplayGameServiceController() : IdentityProvider("games") {}
    void created() override;
    void SignInToGoogleplay(std::function<void(bool isSuccess)> callback) { LogIn(std::move(callback)); }
    const std::string& GetIDToken() const { return Credential(); }
};
