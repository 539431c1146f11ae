#include "online/client/IdentityProvider.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/client/CurrentWire.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/wire/Key.h"
#include "online/wire/Requests.h"

namespace files = engine::files;

namespace {
constexpr double kCredentialLife = 540;  // seconds; the service takes it for a minute more
}

IdentityProvider* IdentityProvider::of(AUTHENTICATION_METHOD method) {
    if (method == AUTHENTICATION_METHOD::GOOGLE) return GoogleplayGameServiceController::Instance;
    if (method == AUTHENTICATION_METHOD::FACEBOOK) return FacebookManagerController::Instance;
    return nullptr;
}

bool IdentityProvider::IsLoggedIn() const { return !Credential().empty(); }

const std::string& IdentityProvider::Credential() const {
    static const std::string none;
    return world().unscaledTime() < holdsUntil_ ? credential_ : none;
}

// Made when it is first asked for.
std::string IdentityProvider::secret() const {
    const files::Path file = online::folderOf(world()) / (name_ + ".key");
    if (const auto text = files::read(file); text && online::isKey(engine::trim(*text)))
        return std::string(engine::trim(*text));
    if (files::exists(file)) {
        engine::log::error("No identity in ", file.string());  // and it may be somebody's: nothing replaces it
        return {};
    }
    std::string made = online::newKey();
    return online::writeSecret(world(), name_ + ".key", made) ? made : std::string();
}

void IdentityProvider::logIn(std::function<void(bool)> callback) {
    online::CredentialRequest asked;
    asked.provider = name_;
    asked.secret = secret();
    auto done = [this, callback = std::move(callback)](const online::Answer& answer) {
        const auto proof = engine::json::fromText<online::CredentialAnswer>(answer.isGood() ? answer.body : "{}");
        credential_ = proof ? proof->credential : std::string();
        holdsUntil_ = world().unscaledTime() + kCredentialLife;
        if (!IsLoggedIn()) engine::log::info("<>==### User cancelled login");
        if (callback) callback(IsLoggedIn());
    };
    if (asked.secret.empty()) return world().post([done] { done({}); });
    FirebaseModuleManagerController::Instance->Ask(
        {online::Method::POST, "/v1/credentials", "", engine::json::toText(asked)}, done);
}

void FacebookManagerController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, true, true);
}

void GoogleplayGameServiceController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, true, true);
}
