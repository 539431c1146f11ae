/*
 * Reports the engine's file changes to the page's script, and lets the game ask that script
 * whether files are kept.
 */
#include "platform/browser/Saves.h"

#include <emscripten.h>

#include "engine/base/FileChanges.h"
#include "engine/scene/Browser.h"

namespace platform {

namespace {
EM_JS(void, savesChanged, (const char* path), { Saves.changed(UTF8ToString(path)); });
EM_JS(bool, savesAreKept, (), { return Saves.areKept(); });
}  // namespace

void keepFiles(engine::World& world) {
    // Calling this again replaces both hooks.
    engine::files::onChange = [](const engine::files::Path& path) { savesChanged(path.c_str()); };
    world.part<engine::Browser>().keepsFiles = [] { return savesAreKept(); };
}

}  // namespace platform
