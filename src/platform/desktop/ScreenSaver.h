#pragma once
#include <SDL.h>

namespace platform {

// Whether the screen may go dark by itself.
void letScreenSleep(SDL_Window* window, bool maySleep);

}  // namespace platform
