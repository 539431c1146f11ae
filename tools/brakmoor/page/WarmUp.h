#pragma once
// Browsers compile what is called for the first time, and look for memory when it is first written to. Both take longer
// than a picture may. So it is done while nobody minds that one comes late.
class WarmUp {
public:
    void step();  // once a frame, as long as that holds

private:
    bool isDone_ = false;
};
