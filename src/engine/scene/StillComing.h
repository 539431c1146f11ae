#pragma once

namespace engine {

// Thrown by what loads a resource whose file may still be on its way, as in a browser: there is nothing for now, and the
// next one who asks makes it look again.
struct StillComing {};

}  // namespace engine
