/*
 * Builds the bones, drawing parts and animations of one drawing out of rig files in XML and the
 * joints of its sprites. Rig opens the named file and those it extends, and lists their bones and
 * animations with the extended files first, so that later ones can replace earlier ones. Builder
 * lays out the bones first, since parts and tracks refer to them by number, and then adds the
 * animations in order, where one may start as a copy of another before it. The first fault throws
 * out of either class, and loadSkeletonData() turns it into a log line and null.
 */
#include "engine/pictures/SkeletonData.h"

#include <pugixml.hpp>

#include <algorithm>
#include <deque>
#include <stdexcept>

#include "engine/base/AssetFolder.h"
#include "engine/base/Log.h"

namespace engine {

namespace {

// The files of a rig, the one that extends the others first.
class Rig {
public:
    // A rig without the attribute gives an empty name, which ends the chain. At most eight files
    // are opened, so a rig that extends itself, directly or in a circle, ends in an error and not
    // in an endless loop.
    explicit Rig(std::string_view name) {
        for (std::string next(name); !next.empty(); next = files_.back().root.attribute("extends").value()) {
            if (files_.size() == 8) fail(files_.back().root, "extends too many rigs, or itself");
            open(next);
        }
    }

    // Bones of all files, those that are extended first; an equal id replaces an earlier one where it stands.
    std::vector<pugi::xml_node> bones() const {
        std::vector<pugi::xml_node> all;
        for (auto file = files_.rbegin(); file != files_.rend(); ++file)
            for (pugi::xml_node bone : file->root.children("bone")) {
                auto same = [&](pugi::xml_node other) {
                    return std::string_view(other.attribute("id").value()) == bone.attribute("id").value();
                };
                // The later bone takes the position of the old one in the list, so bones that name
                // it as their parent still stand behind it.
                if (auto old = std::find_if(all.begin(), all.end(), same); old != all.end())
                    *old = bone;
                else
                    all.push_back(bone);
            }
        return all;
    }
    // Equal names stay in the list, unlike with bones: an animation may be "like" the earlier one
    // of its own name, which addAnimation() removes only after copying it.
    std::vector<pugi::xml_node> animations() const {
        std::vector<pugi::xml_node> all;
        for (auto file = files_.rbegin(); file != files_.rend(); ++file)
            for (pugi::xml_node animation : file->root.children("animation")) all.push_back(animation);
        return all;
    }

    // Finds the file by the document that the node belongs to. A null node belongs to none, so its
    // message goes out without path and line.
    [[noreturn]] void fail(pugi::xml_node at, std::string_view what) const {
        for (const File& file : files_)
            if (at.root() == file.document.root())
                throw std::runtime_error(join(file.path.string(), ":", file.line(at.offset_debug()), ": ", what));
        throw std::runtime_error(std::string(what));
    }

    // Every attribute of a rig is one of these; a misspelt one would otherwise be a motion that is silently missing.
    void allow(pugi::xml_node node, std::initializer_list<std::string_view> names) const {
        for (pugi::xml_attribute a : node.attributes())
            if (std::find(names.begin(), names.end(), a.name()) == names.end())
                fail(node, join("unknown attribute \"", a.name(), "\""));
    }
    // An absent attribute gives the default, but one that is there and doesn't parse is an error.
    float number(pugi::xml_node node, const char* name, float otherwise) const {
        pugi::xml_attribute a = node.attribute(name);
        return a ? parse(node, a.value()) : otherwise;
    }
    // "1.1 0.9", or one number for both.
    Vec2 pair(pugi::xml_node node, const char* name, Vec2 otherwise) const {
        pugi::xml_attribute a = node.attribute(name);
        if (!a) return otherwise;
        std::string_view text = a.value();
        // Without a blank, substr() up to npos takes the whole text: "1.1 0.9" gives {1.1, 0.9},
        // and "1.2" gives {1.2, 1.2}.
        std::size_t blank = text.find(' ');
        float first = parse(node, text.substr(0, blank));
        return {first, blank == std::string_view::npos ? first : parse(node, text.substr(blank + 1))};
    }

private:
    struct File {
        files::Path path;
        std::string text;
        pugi::xml_document document;
        pugi::xml_node root;

        int line(std::ptrdiff_t offset) const {
            return 1 +
                   static_cast<int>(std::count(text.begin(), text.begin() + std::max<std::ptrdiff_t>(offset, 0), '\n'));
        }
    };

    void open(const std::string& name) {
        // Stands in files_ before it is parsed, because allow() below reports through fail(),
        // which looks there for the node's document.
        File& file = files_.emplace_back();
        file.path = assetFolder() / "rigs" / (name + ".xml");
        auto text = files::read(file.path);
        if (!text) throw std::runtime_error(join(file.path.string(), ": no such rig"));
        // Kept beside the document for line() to count in; load_buffer() parses a copy of it.
        file.text = std::move(*text);
        pugi::xml_parse_result result = file.document.load_buffer(file.text.data(), file.text.size());
        if (!result)
            throw std::runtime_error(
                join(file.path.string(), ":", file.line(result.offset), ": ", result.description()));
        file.root = file.document.child("rig");
        allow(file.root, {"extends"});
    }

    float parse(pugi::xml_node node, std::string_view text) const {
        auto value = parseFloat(text);
        if (!value) fail(node, join("\"", text, "\" is no number"));
        return *value;
    }

    // A deque, so that adding a file leaves the earlier documents where they are, together with
    // the nodes that point into them.
    std::deque<File> files_;
};

// Good for one build(): it refers to the rig and the drawing without owning them, and hands out
// data_ itself, so a second call would add to the same data.
class Builder {
public:
    Builder(const Rig& rig, const SpriteSet& drawing, SkeletonTimes times)
        : rig_(rig), drawing_(drawing), times_(times) {}

    std::shared_ptr<SkeletonData> build() {
        addBones();
        for (pugi::xml_node a : rig_.animations()) addAnimation(a);
        return data_;
    }

private:
    void addBones() {
        // Number 0, which add() also takes for bones whose parent was left out. places_ starts
        // along with it and keeps the same numbering as the bones.
        data_->bones.push_back({"root", -1, {}});
        places_.push_back({});
        std::vector<std::string_view> known{"root"};  // also those that this drawing does without
        for (pugi::xml_node bone : rig_.bones()) {
            rig_.allow(bone, {"id", "parent", "at", "needed", "hidden"});
            std::string_view id = bone.attribute("id").value(), parent = bone.attribute("parent").as_string("root");
            if (std::find(known.begin(), known.end(), parent) == known.end())
                rig_.fail(bone, join("its parent \"", parent, "\" doesn't stand before it"));
            known.push_back(id);
            // The drawing's own joint wins over "at" in the rig, which only serves bones without a
            // joint. With neither of them the bone is left out, unless it is needed.
            const SpriteSet::Joint* joint = find(id);
            if (!joint && !bone.attribute("at")) {
                if (bone.attribute("needed").as_bool())
                    rig_.fail(bone, join("the drawing ", drawing_.name, " has no \"", id, "\""));
                continue;  // what hangs on it hangs on the root
            }
            add(std::string(id), data_->bone(parent), joint ? joint->place : rig_.pair(bone, "at", {}));
            data_->bones.back().isHidden = bone.attribute("hidden").as_bool();
        }
        // Joints that the rig doesn't name become bones on the root, so that the parts below all
        // find their bone.
        for (const SpriteSet::Joint& joint : drawing_.joints)
            if (data_->bone(joint.name) < 0) add(joint.name, 0, joint.place);

        for (const SpriteSet::Joint& joint : drawing_.joints)
            if (joint.sprite >= 0)
                data_->parts.push_back({static_cast<std::uint16_t>(data_->bone(joint.name)),
                                        static_cast<std::uint16_t>(joint.sprite), joint.name == "shadow"});
        std::sort(data_->parts.begin(), data_->parts.end(),
                  [](const auto& a, const auto& b) { return a.sprite < b.sprite; });
    }

    // Takes a place from the foot and stores it from the parent: a joint at {10, 50} on a parent
    // at {10, 30} gets {0, 20}. The parent must have been added before; -1 becomes the root.
    void add(std::string name, int parent, Vec2 place) {
        parent = std::max(parent, 0);
        data_->bones.push_back({std::move(name), parent, place - places_[static_cast<std::size_t>(parent)]});
        places_.push_back(place);
    }

    const SpriteSet::Joint* find(std::string_view name) const {
        for (const SpriteSet::Joint& joint : drawing_.joints)
            if (joint.name == name) return &joint;
        return nullptr;
    }

    void addAnimation(pugi::xml_node node) {
        rig_.allow(node, {"name", "seconds", "fit", "like"});
        std::string_view fit = node.attribute("fit").value();
        if (fit == "raise" && times_.raise <= 0) return;  // it never rises
        SkeletonData::Animation animation;
        // A full copy, so that the changes below leave the other animation as it is.
        if (const char* like = node.attribute("like").value(); *like) {
            const SkeletonData::Animation* other = data_->animation(like);
            if (!other) rig_.fail(node, join("\"", like, "\" doesn't stand before it"));
            animation = *other;
        }
        animation.name = node.attribute("name").value();

        // Length of the copied animation, or 0 for one that starts empty; it decides below whether
        // copied keys have to move.
        const float before = animation.seconds;

        // Where the time t of a key falls, and when the last one is due.
        float last = rig_.number(node, "seconds", animation.seconds);
        // In a fitted animation t counts phases and not seconds: an attack has its hit at 1 and
        // its end at 2, a raise ends at 1. Their length comes from times_, whatever "seconds"
        // says.
        if (fit == "attack")
            last = 2, animation.seconds = times_.attack;
        else if (fit == "raise")
            last = 1, animation.seconds = times_.raise;
        else if (fit.empty())
            animation.seconds = last;
        else
            rig_.fail(node, join("nothing fits \"", fit, "\""));
        // This also catches an animation with neither "seconds", "fit" nor "like", whose length is
        // still 0.
        if (animation.seconds < 0.01f) rig_.fail(node, "it takes no time");
        // Has to come before the new keys are read, as those are already timed for the new length.
        // From 0.5 to 1 second the factor is 2, and a copied key at 0.2 moves to 0.4.
        if (before > 0 && before != animation.seconds) stretch(animation, animation.seconds / before);
        auto seconds = [&](pugi::xml_node key) {
            float t = rig_.number(key, "t", 0);
            if (t < 0 || t > last) rig_.fail(key, "outside of the animation");
            // Two straight pieces that meet at the hit: with attack 1 and hit 0.4, t = 0.5 falls
            // at 0.2 seconds and t = 1.5 at 0.4 + 0.5 * 0.6 = 0.7.
            if (fit == "attack") return t <= 1 ? t * times_.hit : times_.hit + (t - 1) * (times_.attack - times_.hit);
            return fit == "raise" ? t * times_.raise : t;
        };

        for (pugi::xml_node child : node.children()) {
            std::string_view kind = child.name();
            if (kind == "bone")
                addTrack(animation, child, seconds);
            else if (kind == "event")
                animation.events.push_back({seconds(child), child.attribute("name").value()});
            else
                rig_.fail(child, join("unknown element \"", kind, "\""));
        }
        // Copied events stand before the new ones whatever their times. Being stable, the sort
        // leaves events of the same time in the order in which they were added.
        std::stable_sort(animation.events.begin(), animation.events.end(),
                         [](const auto& a, const auto& b) { return a.time < b.time; });
        // The new animation goes to the end of the list. Others that were copied from the old one
        // before this keep its motion.
        std::erase_if(data_->animations, [&](const auto& old) { return old.name == animation.name; });
        data_->animations.push_back(std::move(animation));
    }

    // Both lengths are above 0 here, so the factor is positive and keys and events stay in order
    // of time.
    static void stretch(SkeletonData::Animation& animation, float factor) {
        for (SkeletonData::Track& track : animation.tracks)
            for (SkeletonData::Key& key : track.keys) key.time *= factor;
        for (SkeletonData::Event& event : animation.events) event.time *= factor;
    }

    template <class Seconds>
    void addTrack(SkeletonData::Animation& animation, pugi::xml_node node, const Seconds& seconds) {
        rig_.allow(node, {"id"});
        std::string_view id = node.attribute("id").value();
        int bone = data_->bone(id);
        // A bone that the rig knows but this drawing lacks is skipped with its keys unread; a name
        // that the rig doesn't know either is an error.
        if (bone < 0) {
            for (pugi::xml_node known : rig_.bones())
                if (id == known.attribute("id").value()) return;  // this drawing does without it
            rig_.fail(node, join("unknown bone \"", id, "\""));
        }
        SkeletonData::Track track{static_cast<std::uint16_t>(bone), {}};
        for (pugi::xml_node key : node.children("key")) {
            rig_.allow(key, {"t", "ease", "angle", "x", "y", "scale", "alpha"});
            auto ease = enumFromText<Ease>(key.attribute("ease").as_string("LINEAR"));
            if (!ease) rig_.fail(key, "unknown ease");
            // A key is a whole pose: what it leaves out goes back to rest, with angle and shift 0,
            // scale and alpha 1, and isn't carried on from the key before.
            BonePose pose;
            pose.angle = rig_.number(key, "angle", 0);
            pose.move = {rig_.number(key, "x", 0), rig_.number(key, "y", 0)};
            pose.scale = rig_.pair(key, "scale", {1, 1});
            pose.alpha = rig_.number(key, "alpha", 1);
            float time = seconds(key);
            // Keys have to be written in order of time, as the ease of a key belongs to the way
            // from the one before it; equal times pass.
            if (!track.keys.empty() && time < track.keys.back().time) rig_.fail(key, "earlier than the key before");
            track.keys.push_back({time, *ease, pose});
        }
        if (track.keys.empty()) rig_.fail(node, "a bone without a key");
        // Drops the whole track that "like" brought along for this bone, or an earlier one in the
        // same animation; the keys of two tracks are never mixed.
        std::erase_if(animation.tracks, [&](const auto& other) { return other.bone == track.bone; });
        animation.tracks.push_back(std::move(track));
    }

    const Rig& rig_;
    const SpriteSet& drawing_;
    SkeletonTimes times_;
    std::shared_ptr<SkeletonData> data_ = std::make_shared<SkeletonData>();
    std::vector<Vec2> places_;  // of the joints, from the foot
};

// The pointer leads into the list itself, so it holds only until the list changes.
template <class Named>
const Named* findNamed(const std::vector<Named>& list, std::string_view name) {
    for (const Named& item : list)
        if (item.name == name) return &item;
    return nullptr;
}

}  // namespace

int SkeletonData::bone(std::string_view name) const {
    const Bone* found = findNamed(bones, name);
    return found ? static_cast<int>(found - bones.data()) : -1;
}

const SkeletonData::Animation* SkeletonData::animation(std::string_view name) const {
    return findNamed(animations, name);
}

std::shared_ptr<const SkeletonData> loadSkeletonData(std::string_view rig, const SpriteSet& drawing,
                                                     SkeletonTimes times) {
    try {
        // The temporary Rig lives to the end of this statement, so the views into its XML hold
        // throughout build(); the finished data has strings of its own.
        return Builder(Rig(rig), drawing, times).build();
    } catch (const std::exception& e) {
        log::error(e.what());
        return nullptr;
    }
}

}  // namespace engine
