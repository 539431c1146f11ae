/*
 * Has the page's script draw a run of letters and copies the measures and pixels it returns into
 * an engine Writing.
 */
#include "platform/browser/BrowserFonts.h"

#include <emscripten.h>

#include <cstdlib>
#include <memory>
#include <string>

EM_JS(float*, lettersWrite, (const char* run, float size), { return Letters.write(UTF8ToString(run), size); });

namespace platform {

engine::Writing BrowserFonts::write(std::string_view run, float size) {
    // The string copy supplies the closing zero that UTF8ToString needs. The returned block is
    // freed on leaving, so its content must be copied before then.
    const std::unique_ptr<float, decltype(&std::free)> written(lettersWrite(std::string(run).c_str(), size), std::free);
    const float* numbers = written.get();
    engine::Writing writing{numbers[0],
                            static_cast<int>(numbers[1]),
                            static_cast<int>(numbers[2]),
                            static_cast<int>(numbers[3]),
                            static_cast<int>(numbers[4]),
                            {}};
    // The pixels follow five floats: a 3 by 2 writing has six, from byte 20 on.
    const auto* pixels = reinterpret_cast<const std::uint32_t*>(numbers + 5);
    writing.pixels.assign(pixels, pixels + writing.width * writing.height);
    return writing;
}

}  // namespace platform
