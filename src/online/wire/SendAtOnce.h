#pragma once

namespace online {

// For both ends of a connection: small texts leave at once, and lost ones are sent again soon, and in even steps
// instead of ever longer ones. BBR takes the longer ones all the same.
void sendAtOnce(int socket);

}  // namespace online
