#include "services/gs/popup/assets/PhasedMoviq.h"

#include "services/gs/core/APIError.h"

namespace game::gs::popup {

using rt::Value;

static constexpr int HEAVIEST = 10'000;
static constexpr std::size_t MOST_IDLES = 1000;

// ---- Phase ----

const rt::FieldList& Phase::Settings::fields() {
    static const rt::FieldList list{{"frameRate", &Settings::frameRate},
                                    {"startDelay", &Settings::startDelay}};
    return list;
}

Phase::Phase(const std::string& id, rt::FrameClip& clip, const Value& settings, SystemServices& system)
    : _clip(clip), _settings(rt::readRecord<Settings>(settings)), _stepper(system) {
    if (!(_settings.frameRate > 0)) throw APIError("Missing Moviq framerate in phase " + id);
    const Value& bounds = settings["bounds"];
    if (!bounds.isArray() || bounds.size() != 2)
        throw APIError("Missing/Invalid Moviq phase bounds in phase " + id);
    const int end = clip.numFrames() - 1;
    _first = std::clamp(bounds[0].toInt(), 1, end + 1) - 1;
    _last = std::clamp(bounds[1].toInt(), 1, end + 1) - 1;
}

void Phase::play() {
    if (_playing.active()) return;
    if (_settings.startDelay > 0)
        _playing = afterMs(std::int64_t(std::min(_settings.startDelay, 1e9)), [this] { start(); });
    else
        start();
}

void Phase::start() {
    _frame = _first;
    _clip.setCurrentFrame(_frame);
    _stepper.start(_settings.frameRate);
    _playing = everyFrame([this](double) { step(); });
}

void Phase::step() {
    const int due = _stepper.framesDue();
    if (due == 0) return;
    _frame = std::min(_frame + due, _last + 1);
    _clip.setCurrentFrame(std::min(_frame, _last));
    if (_frame <= _last) return;
    _playing.cancel();
    send(rt::COMPLETE);
}

// ---- PhasedMoviq ----

PhasedMoviq::PhasedMoviq(const Clip& clip, const Value& phases, const std::string& url,
                         SystemServices& system)
    : _phases(phases), _url(url), _system(system), _clip(add<rt::FrameClip>(clip.frames, clip.fps)) {}

void PhasedMoviq::build() {
    Asset::build();
    for (const auto& [id, settings] : _phases.members()) {
        if (id != "idle") {
            const rt::Ref<Phase> phase = makePhase(id, settings);
            if (id == "intro") _intro = phase;
            if (id == "outro") _outro = phase;
            continue;
        }
        for (const Value& idle : settings.elements()) {
            if (_idles.size() == MOST_IDLES) break;
            const int weight = idle["weight"].toInt();
            _idles.push_back({makePhase("idle-" + std::to_string(_idles.size()), idle),
                              weight > 0 ? std::min(weight, HEAVIEST) : 1});
            _sumOfWeights += _idles.back().weight;
        }
    }
    if (!_intro && _idles.empty()) throw APIError("Missing intro and idle phases for " + _url);
    play(_intro ? _intro : randomIdle());
}

rt::Ref<Phase> PhasedMoviq::makePhase(const std::string& id, const Value& settings) {
    auto phase = rt::make<Phase>(id, _clip, settings, _system);
    on(*phase, rt::COMPLETE, [this, ended = phase.get()] { playNext(*ended); });
    return phase;
}

void PhasedMoviq::play(const rt::Ref<Phase>& phase) {
    _playing = bool(phase);
    if (phase) phase->play();
}

void PhasedMoviq::playNext(const Phase& ended) {
    _playing = false;
    if (&ended == _outro.get()) return send(rt::COMPLETE);
    play(_outroWanted ? _outro : randomIdle());
}

rt::Ref<Phase> PhasedMoviq::randomIdle() {
    if (_idles.empty()) return nullptr;
    int rest = _system.randomInt(0, _sumOfWeights);
    for (const auto& [phase, weight] : _idles)
        if ((rest -= weight) < 0) return phase;
    return _idles.back().phase;
}

void PhasedMoviq::triggerOutro() {
    _outroWanted = hasOutro();
    if (_outroWanted && !_playing) play(_outro);
}

}  // namespace game::gs::popup
