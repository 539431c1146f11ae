/*
 * Decodes texture pages on threads of their own and hands each result over once; a caller that can
 * wait gets nothing until its page is ready, one that can't gets it decoded on the spot or blocks
 * for the thread.
 */
#include "platform/Pictures.h"

#include <future>
#include <map>

namespace platform::pictures {

const bool kAreDecodedHere = true;
const std::size_t kRoom = 0;

namespace {
std::map<int, std::future<Levels>> underWay;  // by the number of the page
constexpr std::size_t kAtATime = 2;           // each holds all pixels of its page
}  // namespace

void begin(const engine::TexturePage& page, int smallerCopies) {
    if (underWay.size() < kAtATime && !underWay.contains(page.number))
        underWay[page.number] = std::async(std::launch::async, levelsOf, page, smallerCopies);
}

std::optional<Levels> read(const engine::TexturePage& page, int smallerCopies, bool canWait) {
    const auto known = underWay.find(page.number);
    if (known == underWay.end()) {
        if (!canWait) return levelsOf(page, smallerCopies);
        // With two pages under way this does nothing, and a later read() tries again.
        begin(page, smallerCopies);
        return std::nullopt;
    }
    if (canWait && known->second.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return std::nullopt;
    Levels levels = known->second.get();
    underWay.erase(known);
    return levels;
}

float lay(const engine::TexturePage&, unsigned, int) { return 1; }
// A future from std::async waits for its thread when it is destroyed, so this may block.
void forget(int page) { underWay.erase(page); }

}  // namespace platform::pictures
