#pragma once
#include "runtime/display/Image.h"

#include <vector>

namespace rt {

// Shows textures one after another, once `play` has started it. It sends COMPLETE after each run. A clip that
// does not loop stays on its last picture.
class FrameClip : public Image {
public:
    explicit FrameClip(std::vector<Texture> frames = {}, float fps = 12);

    void play();
    void pause();
    void stop();     // also goes back to the first picture
    void reverse();  // reverses the order, but keeps the current picture
    bool playing() const { return _ticking.active(); }

    void setFrames(std::vector<Texture>);
    void setLoop(bool loop) { _loop = loop; }  // default: true
    void setLoopDelay(double seconds) { _loopDelay = seconds; }

    int numFrames() const { return int(_frames.size()); }
    int currentFrame() const { return _frame; }
    void setCurrentFrame(int);
    double seconds() const { return _fps > 0 ? double(_frames.size()) / _fps : 0; }  // the length of one run

    void advance(double seconds);

private:
    void show(int frame);

    std::vector<Texture> _frames;
    float _fps;
    bool _loop = true, _runOver = false;
    double _loopDelay = 0, _time = 0;
    int _frame = 0;
    Handle _ticking;
};

}  // namespace rt
