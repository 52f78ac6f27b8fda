#include "services/gs/popup/assets/Moviq.h"

namespace game::gs::popup {

static constexpr double USUAL_INTERVAL_MS = 3000, USUAL_CHANCE = 0.8, FASTEST = 1000;

// ---- Stepper ----

void Stepper::start(double framesPerSecond) {
    _fps = std::min(framesPerSecond, FASTEST);
    _owed = 0;
    _last = _system.epochMilliseconds();
}

int Stepper::framesDue() {
    const rt::Milliseconds now = _system.epochMilliseconds();
    constexpr rt::Milliseconds LONGEST = 3'600'000;
    _owed += double(std::clamp<rt::Milliseconds>(now - std::exchange(_last, now), 0, LONGEST)) * _fps / 1000;
    const double due = std::floor(_owed);
    _owed -= due;
    return int(due);
}

// ---- Moviq ----

const rt::FieldList& Moviq::Settings::fields() {
    static const rt::FieldList list{{"delay", &Settings::delay},
                                    {"frameRate", &Settings::frameRate},
                                    {"int", &Settings::checkInterval},
                                    {"prob", &Settings::restartChance}};
    return list;
}

Moviq::Moviq(const Clip& clip, const rt::Value& settings, SystemServices& system)
    : _settings(rt::readRecord<Settings>(settings)), _system(system),
      _clip(add<rt::FrameClip>(clip.frames, clip.fps)), _stepper(system) {
    _clip.setLoop(false);
}

void Moviq::build() {
    Asset::build();
    on(_clip, rt::COMPLETE, [this] { finish(); });
    on(*this, rt::REMOVED_FROM_STAGE, [this] { _restarting.cancel(); });
    if (_settings.delay > 0)
        afterMs(std::int64_t(std::min(_settings.delay, 1e9)), [this] { start(); });
    else
        start();
}

void Moviq::start() {
    if (!(_settings.frameRate > 0)) return _clip.play();
    _frame = 0;
    _stepper.start(_settings.frameRate);
    _stepping = everyFrame([this](double) { step(); });
}

void Moviq::step() {
    _frame += _stepper.framesDue();
    if (_frame < _clip.numFrames()) return _clip.setCurrentFrame(_frame);
    _stepping.cancel();
    finish();
}

void Moviq::finish() {
    const auto& [delay, rate, interval, chance] = _settings;
    if (!(interval > 0) && !(chance > 0)) return;
    const double checkMs = interval > 0 ? std::min(interval, 1e9) : USUAL_INTERVAL_MS;
    _restarting = everyMs(std::max<std::int64_t>(std::int64_t(checkMs), 1), [this, chance = chance] {
        if (_system.random() >= (chance > 0 ? chance : USUAL_CHANCE)) return;
        _restarting.cancel();
        start();
    });
}

}  // namespace game::gs::popup
