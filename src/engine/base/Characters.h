#pragma once
// Texts in any script, as their readers see them.
//
// A character is what a reader takes for one: a letter with its accents, a syllable of Hindi, a flag, a family of
// joined emoji. It may take many code points, and nothing is ever cut or deleted inside it.
#include <string>
#include <string_view>

namespace engine {

std::string_view nextCharacter(std::string_view& utf8);  // takes it off the front
int countCharacters(std::string_view utf8);
std::string_view firstCharacters(std::string_view utf8, int count);

// A line that somebody typed, without all that can't be seen and would only disturb what stands around it: control
// characters, marks that turn the direction of reading, empty letters, heaps of accents. Blanks of any width are one.
std::string plainLine(std::string_view utf8);

bool isBlank(char32_t code);       // of any width
bool isInvisible(char32_t code);   // alone; blanks are none of them
bool isMark(char32_t code);        // belongs to what stands before it
bool isSilent(char32_t code);      // a mark that only changes how its neighbours look
bool isPictograph(char32_t code);  // an emoji or a part of one, or a sign that may be shown as one
bool isFromRight(char32_t code);   // of a script that is written from right to left; its digits are not
bool isDigit(char32_t code);       // of ours or of Arabic

}  // namespace engine
