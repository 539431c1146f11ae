#pragma once
// Calls back once after a delay in battle time. Stops with the battle's main loop.
#include <functional>
#include <vector>

#include "services/VornGameObject.h"

class OuterDelayMethodController : public VornGameObject {
public:
    using Method = std::function<void()>;

    void Initialize() { _DelayMethodList.clear(); }
    // Never fires at once, whatever the delay; still fires when the one who asked is dead.
    void AddNewDelayMethod(Method method, float delay);
    void UpdateDelayMethod(float updateTime);
    void DestroyVornGameObject(float delay) override;

private:
    struct OuterDelayMethod {
        Method method;
        float DelayTime;  // seconds left
        bool IsCompleted = false;
    };
    std::vector<OuterDelayMethod> _DelayMethodList;  // in the order of adding
};
