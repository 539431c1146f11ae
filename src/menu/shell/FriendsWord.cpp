#include "menu/shell/FriendsWord.h"

#include <cctype>

#include "engine/base/Characters.h"
#include "engine/base/Text.h"

namespace {

// What Latin letters with accents, from U+00C0 to U+017F, are without them.
constexpr std::string_view kLatin =
    "aaaaaaaceeeeiiiidnooooo ouuuuytsaaaaaaaceeeeiiiidnooooo ouuuuyty"
    "aaaaaaccccccccddddeeeeeeeeeegggggggghhhhiiiiiiiiiiiijjkkklllllll"
    "lllnnnnnnnnnoooooooorrrrrrssssssssttttttuuuuuuuuuuuuwwyyyzzzzzzs";
static_assert(kLatin.size() == 0x180 - 0xC0);

bool isAccent(char32_t code) { return code >= 0x300 && code < 0x370; }  // after its letter
bool isPunctuation(char32_t code) {
    return (code >= 0x80 && code < 0xC0) || (code >= 0x2000 && code < 0x2070) || (code >= 0x3000 && code < 0x3004);
}

// Greek and Cyrillic; and two letters that may also come as others with an accent.
char32_t smallLetter(char32_t code) {
    if ((code >= 0x391 && code <= 0x3A9) || (code >= 0x410 && code < 0x430)) code += 0x20;
    if (code >= 0x400 && code < 0x410) code += 0x50;
    return code == U'й' ? U'и' : code == U'ё' ? U'е' : code;
}

}  // namespace

std::string friendsWord(std::string_view utf8) {
    std::string word;
    while (!utf8.empty()) {
        const std::string_view before = utf8;
        const char32_t code = engine::nextCodePoint(utf8);
        if (code < 0x80) {
            if (const int letter = static_cast<int>(code); std::isalnum(letter))
                word += static_cast<char>(std::tolower(letter));
        } else if (code >= 0xC0 && code < 0x180) {
            if (const char letter = kLatin[code - 0xC0]; letter != ' ') word += letter;
        } else if (isAccent(code) || isPunctuation(code) || engine::isInvisible(code)) {
            continue;
        } else if (const char32_t letter = smallLetter(code); letter != code) {
            word += {static_cast<char>(0xC0 | letter >> 6), static_cast<char>(0x80 | (letter & 0x3F))};
        } else {
            word += before.substr(0, before.size() - utf8.size());
        }
    }
    return word;
}
