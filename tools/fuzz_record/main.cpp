// Puts anything in the place of a saved file. The ordinary tests do the same with the seeds.
//
//   cmake --preset fuzz && cmake --build --preset fuzz && build/fuzz/fuzz_record tests/saves
#include <cstdio>
#include <cstdlib>

#include "support/RecordTrial.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    static const engine::files::TemporaryFolder folder;
    static const engine::World world;
    const engine::files::Path file = folder.path() / "record";
    if (std::FILE* out = std::fopen(file.c_str(), "wb")) {
        std::fwrite(data, 1, size, out);
        std::fclose(out);
    }
    if (const std::string fault = faultOfSavedFile(file); !fault.empty()) {
        std::fprintf(stderr, "%s\n", fault.c_str());
        std::abort();
    }
    return 0;
}
