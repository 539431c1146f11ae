#pragma once
// Which files answer a path that the code asks for.
//
// Code names assets by paths such as "Prefabs/Kingdoms/Kingdom". A row of assets/index.xml says what a pattern of them
// is made of:
//
//   <asset path="Prefabs/Effects/{name}Blue" file="Prefabs/Effects/{name:lower}.xml"/>
//   <asset path="Spines/Castle/{side}/{any}" drawing="buildings/castle" rig="castle" looks="{side:lower}"/>
//   <asset path="Spines/Chars/{race}/{folder}/{side}/{any}" maker="unit"/>
//
// {name} stands for some text without a slash, and the other attributes may use it, in lower case with {name:lower}.
// The first row that fits answers. A maker is a function of the game that fills in the rest. A path without a row is
// the file of its own name.
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

struct Asset {
    std::string path;                                        // as it was asked for
    std::map<std::string, std::string, std::less<>> values;  // the row's attributes, and the named parts of the path

    std::string_view value(std::string_view name) const {  // empty when there is none
        auto found = values.find(name);
        return found == values.end() ? std::string_view() : std::string_view(found->second);
    }
};

// Fills in what a row leaves to the game; said once, beside the function:
//   static const engine::AssetMaker unitAssets("unit", [](engine::Asset& asset) { … });
struct AssetMaker {
    AssetMaker(std::string name, void (*fill)(Asset& asset));
};

class AssetIndex {
public:
    // Throws std::runtime_error with file and line when the text is no index.
    explicit AssetIndex(const std::string& xml, const std::string& fileName = "index.xml");
    static const AssetIndex& shared();  // that of the asset folder

    Asset find(std::string_view path) const;

private:
    struct Row {
        std::string pattern;
        std::vector<std::pair<std::string, std::string>> values;
    };
    std::vector<Row> rows_;
};

}  // namespace engine
