#include "server/core/Accounts.h"

#include <sodium.h>

#include "online/wire/Key.h"

namespace server::accounts {

namespace {

constexpr std::int64_t kDay = 86400, kWeek = 7 * kDay;
constexpr std::int64_t kKeyLife = 400 * kDay;  // without any use

// 20 letters and digits that nobody can guess or count through.
std::string newUid() {
    constexpr char kLetters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    std::string uid(20, ' ');
    for (char& c : uid) c = kLetters[randombytes_uniform(sizeof kLetters - 1)];
    return uid;
}

std::string makePlayer(Database& database, std::int64_t now) {
    std::string uid = newUid();
    database.run("INSERT INTO player (uid, made, seen) VALUES ($1, $2, $2)", {uid, now});
    return uid;
}

// False when the key is another player's already.
bool giveKey(Database& database, const std::string& key, const std::string& uid, std::int64_t now) {
    database.run("INSERT INTO device (key, uid, used) VALUES ($1, $2, $3) ON CONFLICT (key) DO NOTHING",
                 {hashOf(key), uid, now});
    return database.run("SELECT uid FROM device WHERE key = $1", {hashOf(key)}).at(0).text(0) == uid;
}

std::optional<std::string> ownerOf(Database& database, const std::string& key, std::int64_t now) {
    const Rows rows = database.run("SELECT uid, used FROM device WHERE key = $1", {hashOf(key)});
    if (rows.empty()) return std::nullopt;
    if (rows[0].number(1) < now - kDay) {
        database.run("UPDATE device SET used = $2 WHERE key = $1", {hashOf(key), now});
        database.run("UPDATE player SET seen = $2 WHERE uid = $1", {rows[0].text(0), now});
    }
    return rows[0].text(0);
}

// Cookies stand among the keys, under names that no key can have.
std::string nameOf(const std::string& cookie) { return "cookie " + cookie; }

std::optional<Proof> proofOf(Database& database, const std::string& credential, std::int64_t now) {
    const Rows rows = database.run("SELECT provider, subject, secret FROM credential WHERE hash = $1 AND ends > $2",
                                   {hashOf(credential), now});
    if (rows.empty()) return std::nullopt;
    Proof proof{rows[0].text(0), rows[0].text(1), {}};
    if (!rows[0].isNull(2)) proof.secret = rows[0].text(2);
    return proof;
}

// Whose identity it is now: `uid`, or the player who had it before. Empty when it can't be had: the player has another
// one of that provider, or somebody else has meanwhile made an account with this e-mail address.
std::string claim(Database& database, const Proof& proof, const std::string& uid) {
    database.run("INSERT INTO identity (provider, subject, secret, uid) VALUES ($1, $2, $3, $4) ON CONFLICT DO NOTHING",
                 {proof.provider, proof.subject, proof.secret ? Value(*proof.secret) : Value(), uid});
    const Rows owner = database.run("SELECT uid, secret FROM identity WHERE provider = $1 AND subject = $2",
                                    {proof.provider, proof.subject});
    if (owner.empty() || (proof.secret && owner[0].text(1) != *proof.secret)) return "";
    return owner[0].text(0);
}

// Whether somebody was seen last in each of the weeks before. If not, the clock may be far ahead, and who seems to have
// been away for long was here yesterday.
bool isTrusted(Database& database, std::int64_t now, std::int64_t weeks) {
    return database
               .run("SELECT COUNT(DISTINCT ($1 - used) / 604800) FROM device WHERE used > $2 AND used <= $1",
                    {now, now - weeks * kWeek})
               .at(0)
               .number(0) == weeks;
}

}  // namespace

Bytes hashOf(std::string_view secret) {
    Bytes hash{std::string(crypto_generichash_BYTES, '\0')};
    crypto_generichash(reinterpret_cast<unsigned char*>(hash.data.data()), hash.data.size(),
                       reinterpret_cast<const unsigned char*>(secret.data()), secret.size(), nullptr, 0);
    return hash;
}

std::optional<std::string> playerOf(Database& database, const std::string& key, std::int64_t now) {
    return online::isKey(key) ? ownerOf(database, key, now) : std::nullopt;
}

bool isShutOut(Database& database, const std::string& uid) {
    return !database.run("SELECT 1 FROM setting WHERE name = $1", {"shut_out_" + uid}).empty();
}

std::string makeGuest(Database& database, const std::string& key, std::int64_t now) {
    const std::string uid = makePlayer(database, now);
    if (giveKey(database, key, uid, now)) return uid;
    // The same device asked twice at once.
    database.run("DELETE FROM player WHERE uid = $1", {uid});
    return database.run("SELECT uid FROM device WHERE key = $1", {hashOf(key)}).at(0).text(0);
}

online::SessionAnswer session(Database& database, const std::string& uid) {
    online::SessionAnswer answer{uid, true, {}};
    for (const Row& row : database.run("SELECT provider FROM identity WHERE uid = $1 ORDER BY provider", {uid}))
        answer.providers.push_back(row.text(0));
    answer.isGuest = answer.providers.empty();
    return answer;
}

bool replaceKey(Database& database, const std::string& oldKey, const std::string& newKey) {
    if (!database.run("SELECT 1 FROM device WHERE key = $1", {hashOf(newKey)}).empty()) return false;
    database.run("UPDATE device SET key = $2 WHERE key = $1", {hashOf(oldKey), hashOf(newKey)});
    return true;
}

// The same key has the same one, so that asking again leaves nothing behind.
std::string makeCookie(Database& database, const std::string& key, const std::string& uid, std::int64_t now) {
    const std::string hash = hashOf("cookie of " + key).data;
    std::string cookie(2 * hash.size() + 1, '\0');
    sodium_bin2hex(cookie.data(), cookie.size(), reinterpret_cast<const unsigned char*>(hash.data()), hash.size());
    cookie.pop_back();
    if (!ownerOf(database, nameOf(cookie), now)) giveKey(database, nameOf(cookie), uid, now);
    return cookie;
}

std::optional<std::string> comeBack(Database& database, const std::string& cookie, const std::string& newKey,
                                    std::int64_t now) {
    const auto uid = ownerOf(database, nameOf(cookie), now);
    return uid && giveKey(database, newKey, *uid, now) ? uid : std::nullopt;
}

std::string makeCredential(Database& database, const Proof& proof, std::int64_t now) {
    std::string credential = online::newKey();
    database.run("INSERT INTO credential (hash, provider, subject, secret, ends) VALUES ($1, $2, $3, $4, $5)",
                 {hashOf(credential), proof.provider, proof.subject, proof.secret ? Value(*proof.secret) : Value(),
                  now + kCredentialLife});
    return credential;
}

Outcome link(Database& database, const std::string& uid, const std::string& credential, std::int64_t now) {
    const auto proof = proofOf(database, credential, now);
    if (!proof) return Outcome::EXPIRED;
    const std::string owner = claim(database, *proof, uid);
    if (owner == uid) return Outcome::GOOD;
    if (!owner.empty()) return Outcome::IN_USE;
    return database.run("SELECT 1 FROM identity WHERE provider = $1 AND uid = $2", {proof->provider, uid}).empty()
               ? Outcome::TAKEN
               : Outcome::ALREADY_LINKED;
}

Outcome signIn(Database& database, const std::string& credential, const std::string& newKey, std::int64_t now,
               std::string& uid) {
    const auto proof = proofOf(database, credential, now);
    if (!proof) return Outcome::EXPIRED;
    const std::string made = makePlayer(database, now);
    uid = claim(database, *proof, made);
    if (uid != made) database.run("DELETE FROM player WHERE uid = $1", {made});
    if (uid.empty()) return Outcome::TAKEN;
    if (giveKey(database, newKey, uid, now)) return Outcome::GOOD;
    if (uid == made) database.run("DELETE FROM player WHERE uid = $1", {made});
    return Outcome::KEY_IN_USE;
}

void tryToWrite(Database& database, const std::string& name) {
    if (!database.hasRoom()) throw DatabaseError("the disk is nearly full");
    database.run("INSERT INTO credential (hash, provider, subject, ends) VALUES ($1, '', '', 0)", {hashOf(name)});
    database.run("DELETE FROM credential WHERE hash = $1", {hashOf(name)});
}

void clean(Database& database, std::int64_t now) {
    database.run("DELETE FROM credential WHERE ends <= $1", {now});
    if (isTrusted(database, now, 1)) database.run("DELETE FROM event WHERE at <= $1", {now - 90 * kDay});
    if (!isTrusted(database, now, kKeyLife / kWeek)) return;
    database.run("DELETE FROM device WHERE used <= $1", {now - kKeyLife});
    // Nobody can reach these any more.
    database.run(
        "DELETE FROM player WHERE seen <= $1 AND NOT EXISTS (SELECT 1 FROM device WHERE device.uid = player.uid) "
        "AND NOT EXISTS (SELECT 1 FROM identity WHERE identity.uid = player.uid)",
        {now - kKeyLife});
}

}  // namespace server::accounts
