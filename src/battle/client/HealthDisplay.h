#pragma once
// The bar of hit points over a unit, and the one with a number over castle and wall archers. Hidden while its owner is
// unharmed, it slides to the new value with a white flash, and fades out when nothing is left.
#include "engine/Canvas.h"
#include "engine/CanvasGroup.h"
#include "engine/SpriteRenderer.h"
#include "engine/TextControl.h"
#include "foundation/VornGameObject.h"

class HealthDisplay : public VornGameObject {
public:
    void created() override;
    virtual void Initialize();  // for each use of the owner: full and hidden
    void UpdateHealthCoreByTween(float fraction, bool isDisplay);
    virtual void UpdateHealthDisplay();  // every frame: reads from left to right, whichever way the owner looks
    void Reset();                        // full and shown

    engine::SpriteRenderer *HealthBar = nullptr, *HealthCore = nullptr, *HealthCoreWhite = nullptr;
    engine::Vec3 MinimumPos;  // x of the fill's middle when it is empty: the end that it shrinks to

protected:
    virtual void setAlpha(float alpha);
    bool isShown() const { return HealthBar->color().a > 0; }

private:
    void fill(float fraction);
    void setOrder(int order);
    void fadeOut();

    float fullWidth_ = 1;  // scale of the whole fill
    engine::Color color_;
    bool isEmpty_ = false, isFading_ = false;
};

class HealthTextDisplay : public HealthDisplay {
public:
    void Initialize(int hp);
    void UpdateHealthCoreByTween(int currentHp, int maxHp, bool isDisplay);
    void UpdateHealthDisplay() override;
    void Upgrade(int currentHp);  // the number jumps when it can be seen

    engine::TextControl* HealthGUIText = nullptr;
    engine::CanvasGroup* HealthCanvas = nullptr;

private:
    void setAlpha(float alpha) override;
};
