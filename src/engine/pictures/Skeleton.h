#pragma once
// A figure of pictures on bones that plays one animation at a time, in the world or on the screen.
//
// Notices are queued and sent once every skeleton of the world has stepped, never inside a call to the skeleton; what
// handlers cause in turn is sent in the next frame. Handlers may set animations, recycle or destroy the object.
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/pictures/SkeletonData.h"
#include "engine/scene/Drawable.h"

namespace engine {

// One run of an animation, from set() until it is replaced.
struct SkeletonEntry {
    std::string name;
    bool loop = false;  // may change while it runs
    float length = 0;   // seconds
    float timeScale = 1;
    float trackTime = 0;       // seconds into the present round
    float mixDuration = 0.1f;  // seconds in which the figure glides over from its last pose, 0: none
    float mixTime = 0;         // how much of them is over
    bool isComplete = false;   // has reached its end at least once
    bool isEnded = false;      // replaced, cleared or played out

private:
    friend class Skeleton;
    const SkeletonData::Animation* animation_ = nullptr;
    std::size_t nextEvent_ = 0;
    float steppedTo_ = 0;
};
using SkeletonEntryPtr = std::shared_ptr<SkeletonEntry>;

class Skeleton : public Drawable, public Tinted {
public:
    Skeleton() = default;
    Skeleton(std::shared_ptr<const SkeletonData> data, std::shared_ptr<const SpriteSet> look);

    // Replaces the present animation at once. Never null: for an unknown name, which is logged and changes nothing, the
    // answer is an entry that has ended already.
    SkeletonEntryPtr set(std::string_view animation, bool loop);
    void clear();           // no animation; the figure stands as it is drawn
    void setToSetupPose();  // the next animation doesn't glide over from the last pose
    // The last animation that was set, also when it has played out (its last pose stays); null after clear().
    const SkeletonEntryPtr& current() const { return entry_; }

    float timeScale = 1;  // of the whole figure; 0 freezes it

    // A line around the whole figure and a disc on the ground below it, where its drawing has them; clear: none.
    Color rim{0, 0, 0, 0};

    Color color() const override { return color_; }
    void setColor(Color color) override { color_ = color; }

    // ---- notices ----
    using EventHandler = std::function<void(const std::string& event, const SkeletonEntryPtr&)>;
    using CompleteHandler = std::function<void(const SkeletonEntryPtr&)>;
    using EndHandler = std::function<void(const SkeletonEntryPtr&, bool replaced)>;
    // Each ends with its owner.
    int onEvent(const Referable& owner, EventHandler handler);
    int onComplete(const Referable& owner, CompleteHandler handler);  // at the end of every round
    // Once for each entry: replaced or cleared, or played out without loop.
    int onEnd(const Referable& owner, EndHandler handler);
    void unsubscribe(int subscription);

    // ---- figure ----
    // Takes another figure or look: drawn as it stands, opaque; animation and subscriptions are gone without notices.
    void swap(std::shared_ptr<const SkeletonData> data, std::shared_ptr<const SpriteSet> look);
    // Another look of the same drawing; whatever the figure does goes on.
    void wear(std::shared_ptr<const SpriteSet> look) { look_ = std::move(look); }
    const std::shared_ptr<const SkeletonData>& data() const { return data_; }
    const std::shared_ptr<const SpriteSet>& look() const { return look_; }

    // Bones by their number in data()->bones; -1 stands for the foot. Places are in the object's own space: world units
    // in the world, logical pixels on the screen.
    int bone(std::string_view name) const { return data_ ? data_->bone(name) : -1; }
    Vec2 boneLocalPlace(int bone) const;            // from the parent bone
    Vec2 bonePlace(int bone) const;                 // from the object
    float boneAngle(int bone) const;                // degrees, from the object
    float boneTurn(int bone, float seconds) const;  // degrees in the last seconds of the present animation

    void paint(const Painter& painter) const override;
    Rect worldBounds() const override;  // of all pictures in the present pose
    bool reaches(const Rect& area) const override;

    void created() override;
    void destroyed() override;
    void activated(bool active) override;

private:
    friend class SkeletonSystem;
    friend class SkeletonFront;
    friend class SkeletonShadow;
    struct Notice;
    struct Subscription;

    void step(float dt);
    void advance(SkeletonEntry& entry, float seconds);
    void end(bool replaced);
    void notify(Notice notice);
    void deliver(const Notice& notice);
    int subscribe(Subscription subscription);
    void updatePose() const;
    void forgetPose();
    float unitsPerPixel() const;
    void paintParts(const Painter& painter, bool front) const;
    void paintPart(const Painter& painter, const Affine& base, const SkeletonData::Part& part) const;
    void paintRim(const Painter& painter, bool ofShadow) const;
    void paintShadow(const Painter& painter) const;

    std::shared_ptr<const SkeletonData> data_;
    std::shared_ptr<const SpriteSet> look_;
    SkeletonEntryPtr entry_;
    std::vector<std::shared_ptr<Subscription>> subscriptions_;
    int nextSubscription_ = 1;
    int figure_ = 0;              // counts swaps: notices of an earlier figure are void
    std::string front_;           // bone of the first part that a SkeletonFront paints; empty: none does
    bool isShadowApart_ = false;  // a SkeletonShadow paints it
    Color color_;

    // Worked out only when somebody looks: a battle without a window never poses a bone.
    mutable bool posed_ = false;           // the pose below is that of the present moment
    mutable std::vector<BonePose> local_;  // empty: no pose was shown since the figure appeared
    mutable std::vector<Affine> place_;    // pixels, from the foot
    mutable std::vector<float> alpha_;     // with that of the bones above
    std::vector<BonePose> mixFrom_;
};

// A piece of the skeleton on the parent object that is painted at a depth of its own.
class SkeletonPiece : public Drawable {
public:
    void created() override;
    Rect worldBounds() const override;
    bool reaches(const Rect& area) const override;

protected:
    Skeleton* figure_ = nullptr;
};

// Its foremost parts, from one bone on: what stands between the two depths stands inside the figure, like an archer in
// a battlement.
class SkeletonFront : public SkeletonPiece {
public:
    std::string from;  // the bone

    void created() override;
    void paint(const Painter& painter) const override;
};

// Its shadow and the disc there: they lie on the ground, below those over whom a flyer flies.
class SkeletonShadow : public SkeletonPiece {
public:
    void created() override;
    void paint(const Painter& painter) const override;
};

// Keeps its object at a bone of a skeleton that hangs on the same parent and lives as long. Switched off, it leaves the
// object alone.
class BoneFollower : public Component {
public:
    Skeleton* skeleton = nullptr;
    std::string bone;
    bool followsAngle = true;

    void created() override;
    void destroyed() override;
    void follow();
};

}  // namespace engine
