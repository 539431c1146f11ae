#pragma once

namespace online {

// For both ends of a connection: small texts leave at once, and lost ones are sent again soon, and in even steps
// instead of ever longer ones.
void sendAtOnce(int socket);

}  // namespace online
