#include "platform/desktop/ScreenSaver.h"

#include <SDL_syswm.h>

namespace platform {

namespace {

// On a desktop without a service for it, SDL asks the X server to keep the screen awake, and never takes that back.
void letXSleep(SDL_Window* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
    void* library = SDL_LoadObject("libXss.so.1");  // SDL holds it too
    if (!library) return;
    using Suspend = void (*)(Display*, int);
    if (auto suspend = reinterpret_cast<Suspend>(SDL_LoadFunction(library, "XScreenSaverSuspend")))
        suspend(info.info.x11.display, 0);
    SDL_UnloadObject(library);
}

}  // namespace

void letScreenSleep(SDL_Window* window, bool maySleep) {
    if (maySleep == (SDL_IsScreenSaverEnabled() == SDL_TRUE)) return;
    if (!maySleep) return SDL_DisableScreenSaver();
    SDL_EnableScreenSaver();
    letXSleep(window);
}

}  // namespace platform
