/*
 * Lists one job for each recipe in the sound files, to be rendered and encoded later. Names must
 * be unique across all files, since each becomes a file name; a second use throws while the jobs
 * are still being listed.
 */
#include <map>

#include "bake/Job.h"
#include "bake/Synth.h"
#include "engine/base/AssetFolder.h"
#include "engine/base/Text.h"
#include "engine/sound/AudioClip.h"

using namespace engine;

void addSounds(Jobs& jobs) {
    const files::Path folder = assetFolder() / "sounds";
    std::map<std::string, std::string> known;
    for (const std::string& file : files::list(folder)) {
        const std::string path = (folder / file).string();
        for (Recipe& recipe : splitRecipes(path, files::read(path).value_or(""))) {
            const auto [other, isNew] = known.emplace(recipe.name, file);
            if (!isNew)
                throw BakeError(join(path, ":", recipe.line, ": ", recipe.name, " stands in ", other->second, " too"));
            // Braces are evaluated from left to right, so name and text are read before the recipe
            // moves into the lambda.
            jobs.push_back({join("sounds/", recipe.name, AudioClip::kEnding),
                            hashOf(recipe.text, hashOf(AudioClip::kForm)),
                            [recipe = std::move(recipe)] { return AudioClip::encode(render(recipe), recipe.isLoop); }});
        }
    }
}
