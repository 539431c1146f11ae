/*
 * Gets and holds a short-lived proof of who the player is. LogIn sends the secret of a local key
 * file to the service through prove, which gets back either a credential or the address of a page.
 * With a page, signInAt lets the player sign in there in the browser and passes the result to
 * prove again, this time as a code in place of the secret. Credential hands out the proof until
 * its time is over.
 */
#include "online/client/IdentityProvider.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/client/AccountFolder.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/client/RemoteConfigController.h"
#include "online/wire/Key.h"
#include "online/wire/Requests.h"

namespace files = engine::files;

namespace {
// Nine minutes: a credential that came at 12:00:00 is no longer handed out from 12:09:00 on, so
// one that is handed out late still has time to reach the service.
constexpr auto kCredentialLife = engine::TimeSpan::seconds(540);  // the service takes it for a minute more
}

engine::Checked<IdentityProvider> IdentityProvider::of(AUTHENTICATION_METHOD method) {
    if (method == AUTHENTICATION_METHOD::GOOGLE) return GoogleplayGameServiceController::Instance.get();
    if (method == AUTHENTICATION_METHOD::FACEBOOK) return FacebookManagerController::Instance.get();
    return nullptr;
}

bool IdentityProvider::IsAnyOffered() {
    for (const AUTHENTICATION_METHOD method : {AUTHENTICATION_METHOD::GOOGLE, AUTHENTICATION_METHOD::FACEBOOK})
        if (const auto provider = of(method); provider && provider->IsOffered()) return true;
    return false;
}

// The key file of the service's own provider is lost with the device, which an account should outlive.
bool IdentityProvider::IsOffered() const {
    return online::BrowserLogin::isPossible() &&
           FirebaseModuleManagerController::Instance->RemoteConfig_GC->IsIdentityElsewhere(name_);
}

bool IdentityProvider::IsLoggedIn() const { return !Credential().empty(); }

// Returns a reference, so the empty case needs a string that outlives the call. An expired
// credential stays in credential_ but is hidden from here on, also from IsLoggedIn.
const std::string& IdentityProvider::Credential() const {
    static const std::string none;
    return world().clock().utcNow() < holdsUntil_ ? credential_ : none;
}

// Made when it is first asked for.
std::string IdentityProvider::secret() const {
    const files::Path file = online::folderOf(world()) / (name_ + ".key");
    if (const auto text = files::read(file); text && online::isKey(engine::trim(*text)))
        return std::string(engine::trim(*text));
    // A file that is there but can't be read, or holds no key, ends in an empty secret, which
    // makes LogIn fail.
    if (files::exists(file)) {
        engine::log::error("No identity in ", file.string());  // and it may be somebody's: nothing replaces it
        return {};
    }
    // The new key counts only once it has been written. One that was used but not stored would be
    // an identity that nobody can come back to.
    std::string made = online::newKey();
    return online::writeSecret(world(), name_ + ".key", made) ? made : std::string();
}

void IdentityProvider::LogIn(std::function<void(bool)> callback) {
    online::CredentialRequest asked;
    asked.provider = name_;
    asked.secret = secret();
    if (!asked.secret.empty()) return prove(asked, std::move(callback));
    // Posted and not called here, so that the callback comes in a later frame in this case too.
    world().post([callback = std::move(callback)] {
        if (callback) callback(false);
    });
}

void IdentityProvider::prove(const online::CredentialRequest& asked, std::function<void(bool)> callback) {
    auto done = [this, callback = std::move(callback)](const online::Answer& answer) {
        // A failed request is read as an empty object and takes the same way as a refusal: no
        // page, no credential, and the callback gets false. An earlier credential is overwritten
        // by it.
        const auto proof = engine::json::fromText<online::CredentialAnswer>(answer.isGood() ? answer.body : "{}");
        if (proof && !proof->page.empty()) return signInAt(proof->page, callback);
        credential_ = proof ? proof->credential : std::string();
        holdsUntil_ = world().clock().utcNow() + kCredentialLife;
        if (!IsLoggedIn()) engine::log::info("<>==### User cancelled login");
        if (callback) callback(IsLoggedIn());
    };
    FirebaseModuleManagerController::Instance->Ask(
        {online::Method::POST, "/v1/credentials", "", engine::json::toText(asked)}, done);
}

// The service takes the word of somebody else, whose page asks the player.
void IdentityProvider::signInAt(const std::string& page, std::function<void(bool)> callback) {
    // A new attempt replaces the BrowserLogin of an earlier one.
    login_ = std::make_unique<online::BrowserLogin>(
        world(), page, [this, callback = std::move(callback)](const std::optional<online::BrowserLogin::Proof>& proof) {
            online::CredentialRequest asked;
            asked.provider = name_;
            if (proof) {
                asked.code = proof->code;
                asked.verifier = proof->verifier;
                asked.nonce = proof->nonce;
                asked.redirect = proof->redirect;
                return prove(asked, callback);
            }
            engine::log::info("<>==### User cancelled login");
            if (callback) callback(false);
        });
}

void FacebookManagerController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, true, true);
}

void GoogleplayGameServiceController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, true, true);
}
