#include "platform/Options.h"

#include <algorithm>
#include <functional>

#include "engine/base/Text.h"

namespace platform {

std::optional<Options> Options::read(int argc, char** argv, const std::vector<OwnOption>& own, std::string& help) {
    Options options;
    struct Known {
        const char *name, *value, *what;
        std::function<bool(const std::string&)> take;
    };
    auto number = [](const std::string& text, auto& out) {
        std::optional<float> value = engine::parseFloat(text);
        if (!value || *value < 0) return false;
        out = static_cast<std::remove_reference_t<decltype(out)>>(*value);
        return true;
    };
    const Known known[] = {
        {"--shot", "FILE.png", "saves the picture of one frame and ends; needs no display",
         [&](const std::string& v) { return options.shot = v, !v.empty(); }},
        {"--at", "SECONDS", "ends after so much game time; with --shot, the moment of the picture",
         [&](const std::string& v) { return number(v, options.at); }},
        {"--size", "WxH", "pixels of the window or picture",
         [&](const std::string& v) {
             auto parts = engine::split(v, 'x');
             return parts.size() == 2 && number(parts[0], options.width) && number(parts[1], options.height) &&
                    options.width >= 16 && options.height >= 16 && options.width <= 8192 && options.height <= 8192;
         }},
        {"--seed", "N", "the same seed and the same input give the same game",
         [&](const std::string& v) {
             std::size_t used = 0;
             try {
                 options.seed = std::stoull(v, &used);
             } catch (const std::exception&) {
             }
             return used > 0 && used == v.size();
         }},
        {"--data", "DIR", "keeps saved files there",
         [&](const std::string& v) { return options.data = v, !v.empty(); }},
        {"--no-window", nullptr, "runs without picture and sound, with --at as fast as it can",
         [&](const std::string&) { return options.noWindow = true; }},
        {"--verbose", nullptr, "tells on the terminal what happens, not only what fails",
         [&](const std::string&) { return options.verbose = true; }},
    };

    auto explain = [&](const std::string& problem) {
        help = problem.empty() ? "" : problem + "\n\n";
        auto line = [&](const std::string& name, const std::string& value, const std::string& what) {
            std::string usage = "  " + name + " " + value;
            help += usage + std::string(usage.size() < 22 ? 22 - usage.size() : 1, ' ') + what + "\n";
        };
        for (const OwnOption& o : own) line(o.name, o.value, o.what);
        for (const Known& k : known) line(k.name, k.value ? k.value : "", k.what);
        return std::nullopt;
    };
    for (int i = 1; i < argc; ++i) {
        std::string name = argv[i];
        const auto found = std::find_if(own.begin(), own.end(), [&](const OwnOption& o) { return o.name == name; });
        const Known* match = nullptr;
        for (const Known& k : known)
            if (name == k.name) match = &k;
        const bool isKnown = match || found != own.end();
        if (!isKnown) return explain(name == "--help" ? "" : "unknown option " + name);
        std::string value;
        if (match ? match->value != nullptr : !found->value.empty()) {
            if (i + 1 == argc) return explain(name + " needs a value");
            value = argv[++i];
        }
        if (!match)
            options.own[name] = value;
        else if (!match->take(value))
            return explain(name + " cannot be " + value);
    }
    return options;
}

}  // namespace platform
