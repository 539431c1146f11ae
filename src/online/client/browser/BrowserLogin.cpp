// The provider's page stands in a window of its own. It sends the player on to signed-in.html, which tells the game
// what he has brought.
#include "online/client/BrowserLogin.h"

#include <emscripten.h>

#include <map>

#include "engine/base/Log.h"
#include "online/client/WayBack.h"
#include "online/wire/Address.h"
#include "online/wire/Key.h"

// clang-format off
EM_JS(bool, pageIsSecret, (), { return isSecureContext; });
EM_JS(void, pageSignIn, (int number, const char* page, const char* verifier, const char* nonce, const char* state), {
    const [address, secret, once, own] = [page, verifier, nonce, state].map(text => UTF8ToString(text));
    const redirect = location.origin + '/signed-in.html';
    const way = new BroadcastChannel('signed-in');
    const end = code => {
        if (!Module.visits.delete(number)) return;
        way.close();
        clearTimeout(patience);
        const texts = [code, redirect].map(text => stringToNewUTF8(text));
        _pageSignedIn(number, ...texts);
        texts.forEach(text => _free(text));
    };
    const patience = setTimeout(end, 120000, "");
    (Module.visits ||= new Map()).set(number, end);
    // Whoever doesn't know the state has not come from the page that was opened.
    way.onmessage = ({data}) => {
        const said = new URLSearchParams(data);
        if (said.get('state') == own) end(said.get('code') || "");
    };
    const other = open("");  // now, since a touch allows it for a moment only
    if (!other) return end("");
    other.opener = null;
    crypto.subtle.digest('SHA-256', new TextEncoder().encode(secret)).then(hash => {
        const challenge = btoa(String.fromCharCode(...new Uint8Array(hash))).replace(/[+]/g, '-').replace(/[/]/g, '_').replace('=', "");
        other.location = address + '&' + new URLSearchParams({redirect_uri: redirect, state: own, nonce: once,
                                                              code_challenge_method: 'S256', code_challenge: challenge});
    });
});
EM_JS(void, pageEndSignIn, (int number), { Module.visits?.get(number)?.(""); });
// clang-format on

namespace online {

struct BrowserLogin::Visit {
    Visit(engine::World& world, std::function<void(std::optional<Proof>)> wanted)
        : back(std::make_shared<WayBack>(world)),
          done(std::make_shared<std::function<void(std::optional<Proof>)>>(std::move(wanted))) {}
    void finish(std::optional<Proof> given) {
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
std::map<int, std::function<void(const char* code, const char* redirect)>> visits;
int last = 0;
}  // namespace

bool BrowserLogin::isPossible() { return pageIsSecret(); }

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
        visit_->finish(std::nullopt);
        return;
    }
    visit_->proof = {"", newKey(), newKey(), ""};
    visit_->number = ++last;
    visits[last] = [visit = visit_.get()](const char* code, const char* redirect) {
        visit->proof.code = code;
        visit->proof.redirect = redirect;
        visit->finish(*code ? std::optional(visit->proof) : std::nullopt);  // none: the player has refused
    };
    pageSignIn(last, page.c_str(), visit_->proof.verifier.c_str(), visit_->proof.nonce.c_str(), newKey().c_str());
}

BrowserLogin::~BrowserLogin() {
    visits.erase(visit_->number);
    pageEndSignIn(visit_->number);
}

}  // namespace online

extern "C" EMSCRIPTEN_KEEPALIVE void pageSignedIn(int number, const char* code, const char* redirect) {
    if (auto visit = online::visits.extract(number)) visit.mapped()(code, redirect);
}
