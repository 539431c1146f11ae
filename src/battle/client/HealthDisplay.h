#pragma once
// The bar of hit points over a unit, and the one with a number over castle and wall archers. Hidden while its owner is
// unharmed, it slides to the new value with a white flash, and fades out when nothing is left. It moves by itself and
// reads from left to right, whichever way its owner looks.
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/TextControl.h"
#include "engine/pictures/SpriteRenderer.h"
#include "services/VornGameObject.h"

class HealthDisplay : public VornGameObject {
public:
    void created() override;
    void SetWidth(float width);    // of the whole fill, in pixels
    void Initialize(bool isHome);  // for each use of the owner: full, hidden, in the colour of its side
    void UpdateHealthCoreByTween(float fraction, bool isDisplay);
    void update(float updateTime) override;
    void Reset();  // full and shown

    engine::SpriteRenderer *HealthBar = nullptr, *HealthCore = nullptr, *HealthCoreWhite = nullptr;

protected:
    virtual void setAlpha(float alpha);
    bool isShown() const { return object().isActiveSelf(); }

private:
    void fill(float fraction);

    engine::Vec2 full_;        // size of the whole fill, in pixels
    float from_ = 1, to_ = 1;  // of the hit points, while it slides
    float age_ = 0;            // seconds since the last change
    bool isMoving_ = false, isEmpty_ = false;
};

class HealthTextDisplay : public HealthDisplay {
public:
    void Initialize(bool isHome, int hp);
    void UpdateHealthCoreByTween(int currentHp, int maxHp, bool isDisplay);
    void Upgrade(int currentHp);  // the number jumps when it can be seen

    engine::TextControl* HealthGUIText = nullptr;
    engine::CanvasGroup* HealthCanvas = nullptr;

private:
    void setAlpha(float alpha) override;
};
