/*
 * Checks an address before handing it to the platform's opener.
 */
#include "engine/scene/Browser.h"

#include "engine/base/Log.h"

namespace engine {

bool Browser::open(const std::string& address) const {
    if (address.empty()) return false;
    bool isClean = address.starts_with("https://") && address.size() > 8;
    // Refuses spaces, control characters and bytes beyond ASCII, whether char is signed or not.
    for (char c : address) isClean = isClean && c > ' ' && c < 127 && c != '"' && c != '\\';
    if (!isClean) {
        log::error("not a web address: ", address);
        return false;
    }
    if (opener) opener(address);
    return true;
}

}  // namespace engine
