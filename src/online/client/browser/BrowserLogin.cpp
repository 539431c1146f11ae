// The provider's page stands in a window of its own; see SignIn.js.
#include "online/client/BrowserLogin.h"

#include <emscripten.h>

#include <map>

#include "engine/base/Log.h"
#include "online/client/WayBack.h"
#include "online/wire/Address.h"
#include "online/wire/Key.h"

// True for a page served over https or from localhost. Otherwise isPossible() is false and the
// constructor gives up before any window opens.
EM_JS(bool, signInIsPossible, (), { return isSecureContext; });
EM_JS(void, signInBegin, (int number, const char* page, const char* verifier, const char* nonce, const char* state),
      { SignIn.begin(number, UTF8ToString(page), UTF8ToString(verifier), UTF8ToString(nonce), UTF8ToString(state)); });
EM_JS(void, signInEnd, (int number), { SignIn.end(number); });

namespace online {

struct BrowserLogin::Visit {
    Visit(engine::World& world, std::function<void(std::optional<Proof>)> wanted)
        : back(std::make_shared<WayBack>(world)),
          done(std::make_shared<std::function<void(std::optional<Proof>)>>(std::move(wanted))) {}
    void finish(std::optional<Proof> given) {
        // The lambda holds done only weakly: once the login is gone, lock() gives nothing and the
        // answer is dropped. While the callback runs, the locked pointer keeps it alive, even if
        // it destroys this login.
        back->post([waiting = std::weak_ptr(done), given = std::move(given)] {
            if (const auto done = waiting.lock()) (*done)(given);
        });
    }

    const std::shared_ptr<WayBack> back;
    const std::shared_ptr<std::function<void(std::optional<Proof>)>> done;  // what is on its way asks if it still lives
    Proof proof;
    int number = 0;
};

namespace {
// By number, which starts at 1. A Visit that gave up keeps number 0 and so never has an entry
// here.
std::map<int, std::function<void(const char* code, const char* redirect)>> visits;
int last = 0;
}  // namespace

bool BrowserLogin::isPossible() { return signInIsPossible(); }

BrowserLogin::BrowserLogin(engine::World& world, const std::string& page,
                           std::function<void(std::optional<Proof>)> done)
    : visit_(std::make_unique<Visit>(world, std::move(done))) {
    bool isGood = isPossible();
    try {
        Address::of(page);
    } catch (const std::exception& e) {
        engine::log::error("sign-in: ", e.what());
        isGood = false;
    }
    if (!isGood) {
        // Even a refusal goes through finish(), so done runs in a later frame and not inside the
        // constructor.
        visit_->finish(std::nullopt);
        return;
    }
    visit_->proof = {"", newKey(), newKey(), ""};
    visit_->number = ++last;
    // The bare pointer holds because the destructor erases this entry before visit_ goes. The
    // entry stands before signInBegin(), so even an immediate answer finds it.
    visits[last] = [visit = visit_.get()](const char* code, const char* redirect) {
        visit->proof.code = code;
        visit->proof.redirect = redirect;
        visit->finish(*code ? std::optional(visit->proof) : std::nullopt);  // none: the player has refused
    };
    signInBegin(last, page.c_str(), visit_->proof.verifier.c_str(), visit_->proof.nonce.c_str(), newKey().c_str());
}

BrowserLogin::~BrowserLogin() {
    visits.erase(visit_->number);
    signInEnd(visit_->number);
}

}  // namespace online

extern "C" EMSCRIPTEN_KEEPALIVE void signInEnded(int number, const char* code, const char* redirect) {
    // extract() takes the entry out before it is called, so a second answer by the same number
    // does nothing.
    if (auto visit = online::visits.extract(number)) visit.mapped()(code, redirect);
}
