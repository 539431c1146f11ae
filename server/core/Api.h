#pragma once
// Every request with its answer, inside one transaction. Who asks is known by the key alone; no request can name
// another player.
#include <functional>
#include <optional>
#include <string>

#include "online/wire/Wire.h"
#include "server/core/Accounts.h"
#include "server/core/Limits.h"

namespace server {

class Api {
public:
    // `elsewhere`: the identities that another's page proves, "games social".
    explicit Api(std::string boot, std::string elsewhere = "")
        : boot_(std::move(boot)), elsewhere_(std::move(elsewhere)) {}

    // For any thread. `address`: where the request comes from. `now`: seconds since 1970.
    online::Answer answer(Database& database, const online::Request& request, const std::string& address,
                          const Limits& limits, double now);
    online::Answer health() const;
    // A credential for an identity that was proven before the transaction began.
    online::Answer credential(Database& database, const accounts::Proof& proof, double now);
    // Counts a new player or device of that address; says why there may be none now.
    std::optional<online::Answer> refuseNew(const std::string& address, const Limits& limits);

private:
    struct Call;  // one request on its way
    struct Route;
    static const Route kRoutes[];

    online::Answer config(Call& call);
    online::Answer session(Call& call);
    online::Answer identities(Call& call);
    online::Answer key(Call& call);
    online::Answer readRecord(Call& call);
    online::Answer writeRecord(Call& call);
    online::Answer readFile(Call& call);
    online::Answer writeFile(Call& call);
    online::Answer events(Call& call);
    // Make `call.uid` the player who has the session from now on, or say why not.
    std::optional<online::Answer> stay(Call& call);
    std::optional<online::Answer> moveIn(Call& call, const online::SessionRequest& asked);
    std::optional<online::Answer> signIn(Call& call, const online::SessionRequest& asked);
    int grow(const Call& call, std::size_t bytes);  // 0, or the seconds until so much more may be kept

    const std::string boot_, elsewhere_;
    Meter players_{60}, guests_{3600}, failures_{60}, growth_{86400};
};

online::Answer refuse(int status, std::string error, int retryAfter = 0);

}  // namespace server
