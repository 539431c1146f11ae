#include "battle/session/OuterDelayMethodController.h"

#include <utility>

void OuterDelayMethodController::AddNewDelayMethod(Method method, float delay) {
    _DelayMethodList.push_back({std::move(method), delay});
}

// A call added by a callback stands behind the one that added it and is stepped in the same pass. One that has fired
// stays listed until the next pass.
void OuterDelayMethodController::UpdateDelayMethod(float updateTime) {
    std::erase_if(_DelayMethodList, [](const auto& entry) { return entry.IsCompleted; });
    for (std::size_t i = 0; i < _DelayMethodList.size(); ++i) {
        OuterDelayMethod& entry = _DelayMethodList[i];
        entry.DelayTime -= updateTime;
        if (entry.DelayTime > 0) continue;
        entry.IsCompleted = true;
        Method method = std::move(entry.method);  // the list may grow under the call
        engine::guarded(method, "delayed call");  // the others are due all the same
    }
}

void OuterDelayMethodController::DestroyVornGameObject(float delay) {
    _DelayMethodList.clear();
    VornGameObject::DestroyVornGameObject(delay);
}
