#pragma once
// How many pixels a device can paint without becoming slow. It begins with all that the display has, paints fewer while
// the pictures come too late, and stays there. Where fewer don't help, something else is slow, and all come back.
namespace platform {

class Sharpness {
public:
    // For every picture that the display could have shown: seconds since the one before, and those of them in which the
    // game itself worked. `least`: the part below which the picture would be too coarse.
    void count(double between, double work, float least);
    float part() const { return part_; }  // of the display's width and height

private:
    float part_ = 1;
    double before_ = 0;  // mean seconds between pictures with more pixels, until it is clear whether fewer help
    double sum_ = 0;
    int pictures_ = 0;
    bool isSettled_ = false;
};

}  // namespace platform
