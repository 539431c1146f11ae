// Rigs are read as they are. Here every unit's rig is tried on its drawing, so that what doesn't fit is known before
// the game starts.
#include "bake/Drawing.h"
#include "bake/Job.h"
#include "engine/base/AssetFolder.h"
#include "engine/base/Log.h"
#include "engine/pictures/SkeletonData.h"
#include "names/UnitClass.h"

using engine::join;

void addRigs(Jobs& jobs) {
    const engine::files::Path folder = engine::assetFolder();
    // One hash over all rigs: a change in any of them has every unit tried again.
    std::uint64_t rigs = hashOf({});
    for (const std::string& name : engine::files::list(folder / "rigs"))
        rigs = hashOf(engine::files::read(folder / "rigs" / name).value_or(""), rigs);

    for (int i = 0; i < engine::enumCount<SOLDIER_CLASS>; ++i) {
        const UnitClass& unit = unitClass(static_cast<SOLDIER_CLASS>(i));
        if (unit.Drawing.empty()) continue;
        const auto path = folder / "drawings/units" / join(unit.Drawing, ".svg");
        auto text = engine::files::read(path);
        // A unit whose drawing can't be read gets no job here.
        if (!text) continue;
        // The unit is held by reference and must outlive the job; the path is copied.
        jobs.push_back({join("rig of ", unit.Class), hashOf(*text, rigs), [&unit, path] {
                            Drawing drawing(path);
                            if (!drawing.isFigure()) throw BakeError(path.string() + ": no foot-pivot");
                            engine::SpriteSet set;
                            set.name = path.stem();
                            for (const Drawing::Point& p : drawing.points) set.joints.push_back({p.name, p.place});
                            // Must exist before the rig is loaded, as the last line logged
                            // meanwhile becomes the message of the error.
                            engine::log::Capture log;
                            if (!loadSkeletonData(unit.Rig, set)) throw BakeError(log.lines().back().text);
                            // Empty, since this job checks and makes no file.
                            return std::string();
                        }});
    }
}
