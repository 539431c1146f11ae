/*
 * Reads a style sheet and lets through only a small part of CSS, so that a slip is reported with
 * its line and not silently ignored. Comments are blanked first, then the rules are checked one
 * after the other; the text returned is the blanked one, which classesOf can search for names.
 */
#include "bake/StyleSheet.h"

#include <algorithm>
#include <regex>

#include "bake/Job.h"
#include "engine/base/Text.h"

using engine::join;

namespace {
// Comments become blanks, so that line numbers stay right.
std::string withoutComments(std::string text) {
    for (std::size_t at = 0; (at = text.find("/*", at)) != std::string::npos;) {
        // A comment without an end runs to the end of the text: the smaller value is then size -
        // 2, and 2 more is the size.
        std::size_t end = std::min(text.find("*/", at), text.size() - 2) + 2;
        for (; at < end; ++at)
            if (text[at] != '\n') text[at] = ' ';
    }
    return text;
}
}  // namespace

std::string readStyleSheet(const engine::files::Path& path) {
    auto text = engine::files::read(path);
    if (!text) throw BakeError(path.string() + ": no such style sheet");
    const std::string sheet = withoutComments(*text);
    auto fail = [&](std::size_t at, const auto&... what) {
        auto line = 1 + std::count(sheet.begin(), sheet.begin() + static_cast<std::ptrdiff_t>(at), '\n');
        throw BakeError(join(path.string(), ":", line, ": ", what...));
    };

    static const std::regex selector(R"(\s*[.\w][-.\w >+]*\s*)");
    static const std::regex declaration(
        R"(\s*(fill|stroke|stop-color)\s*:\s*(none|#[0-9a-fA-F]{3}|#[0-9a-fA-F]{6})\s*|\s*(fill-opacity|stroke-opacity|stroke-width|opacity)\s*:\s*[0-9.]+\s*|\s*(stroke-linejoin|stroke-linecap|display)\s*:\s*[a-z]+\s*|\s*)");
    for (std::size_t at = 0; (at = sheet.find_first_not_of(" \t\r\n", at)) != std::string::npos;) {
        std::size_t open = sheet.find('{', at), close = sheet.find('}', at);
        // A missing "{" is caught too, as npos is greater than any place.
        if (close == std::string::npos || open > close) fail(at, "no { } around a rule");
        std::string who = sheet.substr(at, open - at);
        if (!std::regex_match(who, selector)) fail(at, "\"", who, "\" is no selector");
        // Blank pieces pass, so a rule may end in ";" or be empty.
        for (const std::string& part : engine::split(sheet.substr(open + 1, close - open - 1), ';'))
            if (!std::regex_match(part, declaration)) fail(open, "\"", part, "\" is no colour, width or opacity");
        at = close + 1;
    }
    return sheet;
}

std::set<std::string> classesOf(const std::string& sheet) {
    std::set<std::string> classes;
    // A name counts only if a "{" follows with no other brace between, which keeps to selectors
    // and out of the declarations.
    static const std::regex name(R"(\.([a-z][-\w]*)(?=[^{}]*\{))");
    for (std::sregex_iterator i(sheet.begin(), sheet.end(), name), end; i != end; ++i) classes.insert((*i)[1]);
    return classes;
}
