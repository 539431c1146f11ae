// How the field is marked while a card is dragged: the ground where its team may land stays clean within a dashed
// border, the rest is hatched.
#include "engine/controls/Graphic.h"
#include "engine/scene/ComponentTable.h"

using namespace engine;

namespace {

class DeployArea : public Graphic {
public:
    void paint(const Painter& painter) const override {
        const Rect field = area();
        if (field.empty()) return;
        constexpr Color kBorder = Color::rgb(0xf4fbff), kWarning = Color::rgb(0xf0504a).withAlpha(0.16f);
        const Color color = IsAllowed ? kBorder : kWarning;
        const Pen pen{painter, painter.place(object()), color.withAlpha(color.a * painter.alpha)};
        IsAllowed ? paintBorder(pen, field) : paintHatching(pen, field);
    }

    bool IsAllowed = false;

private:
    struct Pen {
        const Painter& painter;
        Affine place;
        Color color;

        void fill(const Vec2 (&corners)[4]) const {
            constexpr Vec2 kWhite{0.5f, 0.5f};
            Vec2 at[4];
            for (int i = 0; i < 4; ++i) at[i] = place.apply(corners[i]);
            painter.list.quad(0, at, {kWhite, kWhite, kWhite, kWhite}, {color, color, color, color});
        }
    };

    // Slanted at 45 degrees; each ends where it would leave the field.
    static void paintHatching(const Pen& pen, const Rect& field) {
        constexpr float kWidth = 11, kStep = 34;
        const float height = field.size().y;
        for (float x = field.min.x - height; x < field.max.x; x += kStep) {
            const float from = std::max(0.0f, field.min.x - x), to = std::min(height, field.max.x - kWidth - x);
            if (from >= to) continue;
            const Vec2 low{x + from, field.min.y + from}, high{x + to, field.min.y + to};
            pen.fill({low, low + Vec2{kWidth, 0}, high + Vec2{kWidth, 0}, high});
        }
    }

    static void paintBorder(const Pen& pen, const Rect& field) {
        const Vec2 corners[] = {field.min, {field.max.x, field.min.y}, field.max, {field.min.x, field.max.y}};
        // The glow is in the colour of the side, so that the border is seen on snow too.
        const Pen glow{pen.painter, pen.place, Color::rgb(0x2f86ee).withAlpha(pen.color.a * 0.3f)};
        for (int side = 0; side < 4; ++side) {
            const Vec2 from = corners[side], to = corners[(side + 1) % 4];
            paintDashes(glow, from, to, 14, 4);
            paintDashes(glow, from, to, 9, 2);
            paintDashes(pen, from, to, 4, 0);
        }
    }

    // Each begins and ends so much beyond its place.
    static void paintDashes(const Pen& pen, Vec2 from, Vec2 to, float width, float beyond) {
        constexpr float kDash = 22, kStep = 36;
        const float length = distance(from, to);
        if (length <= 0) return;
        const Vec2 along = (to - from) * (1 / length), across = Vec2{-along.y, along.x} * (width / 2);
        for (float way = (kStep - kDash) / 2; way < length; way += kStep) {
            const Vec2 begin = from + along * (way - beyond);
            const Vec2 end = from + along * (std::min(way + kDash, length) + beyond);
            pen.fill({begin - across, end - across, end + across, begin + across});
        }
    }
};

}  // namespace

COMPONENT(DeployArea) { TAKES(IsAllowed); }
