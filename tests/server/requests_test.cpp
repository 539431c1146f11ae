// Every request with its answer, in all three forms of the service.
#include <gtest/gtest.h>

#include <map>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/wire/Requests.h"
#include "server/Services.h"

using online::Answer;
using online::Method;
using enum online::Method;

namespace {

// In path, body and answer: <anna> is the player of the device "anna", <proof 1> the credential of step "proof 1", and
// <key 1> a key that is made where it is first named.
struct Step {
    const char* what;
    const char* device;
    Method method;
    const char* path;
    const char* body;
    int status;
    const char* answer;  // part of it
    const char* ifMatch = "";
};

constexpr const char *kUnknown = R"("1", "2")", *kKnown = R"("1", "1875936269717626031")";  // the file "one"

const Step kSteps[] = {
    {"settings", "anna", GET, "/v1/config", "", 200, R"({"settings":[{"name":"wait_time_us","value":"5"}]})"},
    {"nobody yet", "anna", GET, "/v1/me/record", "", 401, "unknown_key"},
    {"a new guest", "anna", POST, "/v1/session", "{}", 200, R"("isGuest":true,"providers":[])"},
    {"is the same when he asks again", "anna", POST, "/v1/session", "", 200, R"("uid":"<anna>")"},
    {"another guest", "ben", POST, "/v1/session", "{}", 200, R"("isGuest":true)"},
    {"no such request", "anna", GET, "/v1/players", "", 404, "no_such_request"},
    {"no such request", "anna", POST, "/v1/me/record", "", 404, "no_such_request"},

    {"no record", "anna", GET, "/v1/me/record", "", 404, "not_found"},
    {"record", "anna", PUT, "/v1/me/record",
     R"({"UserID":"<anna>","PlayerName":"Änna","StorageUrl":"...","LastTimePlaying":"2024-05-01 14:05 PM",)"
     R"("AuthenticationType":"NONE","BattleLogIDs":[]})",
     204, ""},
    {"record", "anna", GET, "/v1/me/record", "", 200, R"({"UserID":"<anna>","PlayerName":"Änna","StorageUrl":"...")"},
    {"records are one's own", "ben", GET, "/v1/me/record", "", 404, "not_found"},
    {"somebody else's record", "ben", PUT, "/v1/me/record",
     R"({"UserID":"<anna>","PlayerName":"","StorageUrl":"","LastTimePlaying":"","AuthenticationType":"",)"
     R"("BattleLogIDs":[]})",
     400, "broken"},
    {"record with another key", "ben", PUT, "/v1/me/record",
     R"({"UserID":"<ben>","PlayerName":"","StorageUrl":"","LastTimePlaying":"","AuthenticationType":"",)"
     R"("BattleLogIDs":[],"Gems":1})",
     400, "broken"},
    {"record without a key", "ben", PUT, "/v1/me/record", R"({"UserID":"<ben>"})", 400, "broken"},

    {"no file", "anna", GET, "/v1/me/files/playerdata", "", 404, "not_found"},
    {"file", "anna", PUT, "/v1/me/files/playerdata", "one", 204, ""},
    {"file replaced", "anna", PUT, "/v1/me/files/playerdata", "two", 204, ""},
    {"file", "anna", GET, "/v1/me/files/playerdata", "", 200, "two"},
    {"file that replaces nobody's copy", "anna", PUT, "/v1/me/files/playerstuffdata", "one", 204, "", kUnknown},
    {"file that replaces another copy", "anna", PUT, "/v1/me/files/playerdata", "three", 412, "changed", kUnknown},
    {"file that replaces a known one", "anna", PUT, "/v1/me/files/playerdata", "two", 204, "", kKnown},
    {"sync record that comes late", "anna", PUT, "/v1/me/files/playerstuffdata", "two", 412, "changed", kUnknown},
    {"files are one's own", "ben", GET, "/v1/me/files/playerdata", "", 404, "not_found"},
    {"another's by name", "ben", GET, "/v1/me/files/<anna>/playerdata", "", 400, "broken"},
    {"file with a path for a name", "anna", GET, "/v1/me/files/../record", "", 400, "broken"},
    {"file with capitals", "anna", PUT, "/v1/me/files/PlayerData", "", 400, "broken"},

    {"events", "anna", POST, "/v1/me/events",
     R"({"batch":"1","events":[{"name":"HERO_BATTLE","parameter":"unit","value":"Swordman","at":1}]})", 204, ""},
    {"the same events", "anna", POST, "/v1/me/events",
     R"({"batch":"1","events":[{"name":"HERO_BATTLE","parameter":"unit","value":"Swordman","at":1}]})", 204, ""},
    {"broken events", "anna", POST, "/v1/me/events", R"({"batch":"2","events":)", 400, "broken"},

    {"proof 1", "anna", POST, "/v1/credentials", R"({"provider":"games","secret":"<key games>"})", 200, "credential"},
    {"no proof", "anna", POST, "/v1/credentials", R"({"provider":"games","secret":"guess"})", 403, "refused"},
    {"no provider", "anna", POST, "/v1/credentials", R"({"provider":"post","secret":"<key games>"})", 403, "refused"},
    {"link", "anna", POST, "/v1/me/identities", R"({"credential":"<proof 1>"})", 200,
     R"({"uid":"<anna>","isGuest":false,"providers":["games"]})"},
    {"link again", "anna", POST, "/v1/me/identities", R"({"credential":"<proof 1>"})", 200, R"("uid":"<anna>")"},
    {"link another's identity", "ben", POST, "/v1/me/identities", R"({"credential":"<proof 1>"})", 409, "in_use"},
    {"proof 2", "anna", POST, "/v1/credentials", R"({"provider":"games","secret":"<key other>"})", 200, "credential"},
    {"two of one kind", "anna", POST, "/v1/me/identities", R"({"credential":"<proof 2>"})", 409, "already_linked"},
    {"link a made-up proof", "ben", POST, "/v1/me/identities", R"({"credential":"<key 9>"})", 400, "expired"},

    {"sign in on another device", "carl", POST, "/v1/session", R"({"credential":"<proof 1>","newKey":"<key carl>"})",
     200, R"("uid":"<anna>")"},
    {"the answer was lost", "carl", POST, "/v1/session", R"({"credential":"<proof 1>","newKey":"<key carl>"})", 200,
     R"("uid":"<anna>")"},
    {"the old files are there", "carl", GET, "/v1/me/files/playerdata", "", 200, "two"},
    {"a key stays with its player", "ben", POST, "/v1/session", R"({"credential":"<proof 2>","newKey":"<key carl>"})",
     409, "key_in_use"},
    {"a new identity makes a player", "dora", POST, "/v1/session",
     R"({"credential":"<proof 2>","newKey":"<key dora>"})", 200, R"("isGuest":false,"providers":["games"])"},
    {"who is not Anna", "dora", GET, "/v1/me/files/playerdata", "", 404, "not_found"},

    {"another key", "carl", PUT, "/v1/me/key", R"({"newKey":"<key carl 2>"})", 204, ""},
    {"the old one has ended", "carl", GET, "/v1/me/record", "", 401, "unknown_key"},
    {"and can't open files", "carl", PUT, "/v1/me/files/playerdata", "three", 401, "unknown_key"},
    {"nor link", "carl", POST, "/v1/me/identities", R"({"credential":"<proof 1>"})", 401, "unknown_key"},
    {"nor change keys", "carl", PUT, "/v1/me/key", R"({"newKey":"<key 3>"})", 401, "unknown_key"},
    {"nor write events", "carl", POST, "/v1/me/events", R"({"batch":"1","events":[]})", 401, "unknown_key"},
    {"a known key is no new one", "ben", PUT, "/v1/me/key", R"({"newKey":"<key carl 2>"})", 409, "key_in_use"},

    {"mail 1", "ben", POST, "/v1/credentials",
     R"({"provider":"email","address":"Ben@Example.org","password":"correct horse","isNew":true})", 200, "credential"},
    {"mail 2", "dora", POST, "/v1/credentials",
     R"({"provider":"email","address":"ben@example.org","password":"another horse","isNew":true})", 200, "credential"},
    {"an e-mail account", "ben", POST, "/v1/me/identities", R"({"credential":"<mail 1>"})", 200, R"(["email"])"},
    {"can't be had by who was second", "dora", POST, "/v1/session",
     R"({"credential":"<mail 2>","newKey":"<key thief>"})", 409, "in_use"},
    {"wrong password", "ben", POST, "/v1/credentials",
     R"({"provider":"email","address":"ben@example.org","password":"another horse"})", 403, R"({"error":"refused"})"},
    {"unknown address", "ben", POST, "/v1/credentials",
     R"({"provider":"email","address":"bea@example.org","password":"another horse"})", 403, R"({"error":"refused"})"},
    {"taken address, which nobody learns here", "dora", POST, "/v1/credentials",
     R"({"provider":"email","address":"ben@example.org","password":"another horse","isNew":true})", 200, "credential"},
    {"mail 3", "eva", POST, "/v1/credentials",
     R"({"provider":"email","address":"ben@example.org ","password":"correct horse"})", 200, "credential"},
    {"right password", "eva", POST, "/v1/session", R"({"credential":"<mail 3>","newKey":"<key eva>"})", 200,
     R"("uid":"<ben>")"},
};

class Requests : public testing::TestWithParam<Kind> {
protected:
    std::string filled(std::string text) {
        for (std::size_t at; (at = text.find('<')) != std::string::npos;) {
            const std::size_t end = text.find('>', at);
            const std::string name = text.substr(at + 1, end - at - 1);
            if (name.starts_with("key ") && !known_.contains(name)) known_[name] = online::newKey();
            text.replace(at, end - at + 1, known_.at(name));
        }
        return text;
    }

    std::map<std::string, std::string> known_;
};

}  // namespace

TEST_P(Requests, GetTheirAnswers) {
    AnyService service(GetParam());
    Device device(service);
    const engine::log::Capture lines;
    testing::internal::CaptureStderr();  // what other threads log
    for (const Step& step : kSteps) {
        SCOPED_TRACE(engine::join(step.what, ": ", step.device, " ", step.path));
        const Answer answer = device.ask({step.method,
                                          filled(step.path),
                                          filled(engine::join("<key ", step.device, ">")),
                                          filled(step.body),
                                          false,
                                          {},
                                          step.ifMatch});
        EXPECT_EQ(answer.status, step.status);
        // Who signs in for the first time gets a name.
        if (const auto session = engine::json::fromText<online::SessionAnswer>(answer.body);
            session && !session->uid.empty())
            known_.try_emplace(step.device, session->uid);
        if (const auto proof = engine::json::fromText<online::CredentialAnswer>(answer.body);
            proof && !proof->credential.empty())
            known_[step.what] = proof->credential;
        EXPECT_NE(answer.body.find(filled(step.answer)), std::string::npos) << answer.body;
    }
    std::string log = testing::internal::GetCapturedStderr();
    for (const engine::log::Line& line : lines.lines()) log += line.text + '\n';
    for (const auto& [name, secret] : known_)
        EXPECT_FALSE(online::isKey(secret) && log.find(secret) != std::string::npos) << name << " in " << log;
    EXPECT_EQ(log.find("horse"), std::string::npos) << "a password in " << log;
}

INSTANTIATE_TEST_SUITE_P(, Requests, testing::Values(Kind::EMBEDDED, Kind::SQLITE, Kind::POSTGRES),
                         [](const auto& info) { return nameOf(info.param); });
