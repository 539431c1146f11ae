#pragma once
// Players, their devices and what proves who they are. All inside the transaction of the request.
#include <optional>
#include <string>

#include "online/wire/Requests.h"
#include "server/core/Database.h"

namespace server::accounts {

// What is kept of a key, a credential or the secret of a local identity.
Bytes hashOf(std::string_view secret);

std::optional<std::string> playerOf(Database& database, const std::string& key, std::int64_t now);
// By the setting "shut_out_" and his id.
bool isShutOut(Database& database, const std::string& uid);
std::string makeGuest(Database& database, const std::string& key, std::int64_t now);
online::SessionAnswer session(Database& database, const std::string& uid);
bool replaceKey(Database& database, const std::string& oldKey, const std::string& newKey);

// Browsers delete what a page has stored, but no cookie that a service has set. It opens one thing only: the way back
// to the player who had this key there.
std::string makeCookie(Database& database, const std::string& key, const std::string& uid, std::int64_t now);
// Who comes back, and has the new key from now on; nothing when nobody is known by the cookie.
std::optional<std::string> comeBack(Database& database, const std::string& cookie, const std::string& newKey,
                                    std::int64_t now);

// A proven identity. `secret` is the hashed password of an e-mail account that is still to be made.
struct Proof {
    std::string provider, subject;
    std::optional<std::string> secret;
};
inline constexpr std::int64_t kCredentialLife = 600;  // seconds
std::string makeCredential(Database& database, const Proof& proof, std::int64_t now);

// TAKEN: somebody has an account with this e-mail address already.
enum class Outcome { GOOD, EXPIRED, IN_USE, TAKEN, ALREADY_LINKED, KEY_IN_USE };
Outcome link(Database& database, const std::string& uid, const std::string& credential, std::int64_t now);
// The player who owns the identity, made when new, and from now on the new key's.
Outcome signIn(Database& database, const std::string& credential, const std::string& newKey, std::int64_t now,
               std::string& uid);

// Throws when nothing can be written, and changes nothing. `name` is this process's own.
void tryToWrite(Database& database, const std::string& name);

// Deletes what has ended, such as the keys of guests who have been away for more than a year.
void clean(Database& database, std::int64_t now);

}  // namespace server::accounts
