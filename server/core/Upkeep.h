#pragma once
// What whoever runs the service changes from outside, also while it runs. All inside one transaction.
#include <string>
#include <vector>

#include "server/core/Database.h"

namespace server::upkeep {

// "NAME=VALUE"; nothing after "=" removes the setting. Throws a std::runtime_error for anything else.
void set(Database& database, const std::string& setting);

struct Person {
    std::string uid;
    std::int64_t made = 0, seen = 0;  // seconds since 1970
};
std::vector<Person> called(Database& database, const std::string& name);

// With everything that is kept of him. His devices begin anew. False: there is no such player.
bool remove(Database& database, const std::string& uid);

// A player who had two kingdoms has kept one, and the other was put aside. Now that one goes on, on all of his devices.
// False: there is none.
bool exchange(Database& database, const std::string& uid);

}  // namespace server::upkeep
