#pragma once
// A picture that is there while a paged view rests on a page and fades as soon as that moves.
#include "engine/controls/Image.h"
#include "engine/controls/SnapView.h"
#include "services/VornGameObject.h"

class StateSpacingLineController : public VornGameObject {
public:
    void update(float) override;

    engine::SnapView* ScrollSnap_GC = nullptr;
};
