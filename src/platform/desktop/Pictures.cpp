#include "platform/Pictures.h"

namespace platform::pictures {

const bool kAreDecodedHere = true;
const std::size_t kRoom = 0;

float lay(const engine::TexturePage&, unsigned, int) { return 1; }
void forget(int) {}

}  // namespace platform::pictures
