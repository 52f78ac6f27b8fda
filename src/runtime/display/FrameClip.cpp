#include "runtime/display/FrameClip.h"

#include "runtime/clock/FrameClock.h"

namespace rt {

FrameClip::FrameClip(std::vector<Texture> frames, float fps) : _fps(fps) {
    setFrames(std::move(frames));
}

void FrameClip::play() {
    if (_runOver && !_loop) setCurrentFrame(0);
    if (!playing()) _ticking = everyFrame([this](double seconds) { advance(seconds); });
}

void FrameClip::pause() {
    _ticking.cancel();
}

void FrameClip::stop() {
    pause();
    setCurrentFrame(0);
}

void FrameClip::reverse() {
    std::ranges::reverse(_frames);
    setCurrentFrame(numFrames() - 1 - _frame);
}

void FrameClip::setFrames(std::vector<Texture> frames) {
    _frames = std::move(frames);
    setCurrentFrame(0);
}

void FrameClip::setCurrentFrame(int frame) {
    show(frame);
    _time = _fps > 0 ? _frame / double(_fps) : 0;
    _runOver = false;
}

void FrameClip::advance(double passed) {
    _time += passed;
    show(int((_time + TIME_TOLERANCE) * _fps));
    if (_time < seconds() - TIME_TOLERANCE) return;

    const bool justOver = !std::exchange(_runOver, true);
    const double period = seconds() + _loopDelay;
    if (!_loop || period <= 0) {
        pause();
    } else if (_time >= period - TIME_TOLERANCE) {
        _time = std::fmod(std::max(_time - period, 0.0), period);
        _runOver = false;
        show(int(_time * _fps));
    }
    if (justOver) send(COMPLETE);
}

void FrameClip::show(int frame) {
    _frame = std::max(0, std::min(frame, numFrames() - 1));
    setTexture(_frames.empty() ? Texture() : _frames[_frame]);
}

}  // namespace rt
