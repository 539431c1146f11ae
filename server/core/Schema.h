#pragma once
#include "server/core/Database.h"

namespace server {

// Brings the tables to this program's state. Steps only add, so that older processes go on while an update runs; what
// a newer program has made is refused with a DatabaseError.
void prepareTables(Database& database);

}  // namespace server
