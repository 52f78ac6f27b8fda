// How an armature moves
//
// A state is not a recording but a recipe: a few poses, each at its time and speed, whose motions add up.
// That is why customers of all shapes can share the same states, and why a tipsy customer is an idle one plus
// a sway. Each frame the recipe gives a Posture; fading into a state blends from the posture that was on
// screen when it began, so a state may be cut short at any moment without a jump.
//
// The pictures are all direct children, in drawing order, which is not the order of the bones: an ear belongs
// to the head but is drawn behind it. So the bones' matrices are multiplied here and not by the display tree.
#include "runtime/rig/Armature.h"

#include "runtime/clock/FrameClock.h"
#include "runtime/display/Image.h"

namespace rt {
namespace {

constexpr float MISSING_STATE_SECONDS = 0.1f;
constexpr int MOST_PLAYS_HEARD_IN_A_STEP = 4;

}  // namespace

void Bone::setVisible(bool visible) {
    _visible = visible;
    place(_shown);
}

void Bone::place(bool shown) {
    _shown = shown;
    for (const auto& [image, corner] : {std::pair{_picture, _pictureCorner}, {_tinted, _tintedCorner}}) {
        if (!image) continue;
        image->setVisible(_shown && _visible);
        if (!_shown) continue;
        image->setMatrix(_matrix * Matrix::translation(corner));
        image->setAlpha(_alpha);
    }
}

Armature::Armature(std::shared_ptr<const ArmatureData> data, const TextureSource& textures)
    : _data(std::move(data)), _posture(*_data), _fadingFrom(*_data) {
    for (const BoneData& boneData : _data->bones) {
        Bone& bone = _bones.emplace_back();
        bone._origin = drawingToOwnSpace().apply(Point{boneData.x, boneData.y});
        if (!boneData.texture.empty())
            bone._picture = addPicture(textures(boneData.texture), boneData, bone._pictureCorner);
        if (boneData.tintTexture.empty()) continue;
        bone._tinted = addPicture(textures(boneData.tintTexture), boneData, bone._tintedCorner);
        if (bone._tinted) bone._tinted->setBlendMode(BlendMode::Add);
    }
    pose();
}

// Each texture is as large as the whole figure, and transparent except for one part of it. The image gets
// only that part, so that its bounds are right and a touch beside it misses.
Image* Armature::addPicture(const Texture& texture, const BoneData& bone, Point& corner) {
    if (!texture) return nullptr;
    corner = Point{bone.left, bone.top} + texture.content().origin();
    return &add<Image>(texture.cut(texture.content()));
}

Ref<Armature> Armature::standIn(std::initializer_list<StateLabel> labels) {
    auto data = std::make_shared<ArmatureData>();
    for (const auto& [name, label] : labels) {
        if (!data->findState(name)) data->states.push_back({.name = name, .duration = MISSING_STATE_SECONDS});
        std::ranges::find(data->states, name, &StateData::name)->labels.push_back({0, label});
    }
    return make<Armature>(std::move(data), TextureSource());
}

void Armature::gotoAndPlay(Name state, Playback playback) {
    const bool wasPosed = _state != nullptr;
    _stateName = state;
    _state = _data->findState(state);
    _playTimes = playback.playTimes.value_or(_state ? _state->playTimes : 1);
    _speed = playback.duration > 0 ? stateSeconds() / playback.duration : 1;
    _time = 0;
    _playing = true;
    ++_starts;
    if (!_state) return;

    _fadingFrom = _posture;
    _fadeSeconds = playback.fadeIn >= 0 ? playback.fadeIn : _state->fadeIn;
    _fadeLeft = wasPosed ? _fadeSeconds : 0;
    if (_state->tint) setPaintColor(Color(*_state->tint));
    pose();
}

void Armature::gotoAndStop(Name state, double time) {
    gotoAndPlay(state, {.fadeIn = 0, .playTimes = 1});
    _time = std::clamp(time, 0.0, stateSeconds());
    _playing = false;
    pose();
}

void Armature::advance(double seconds) {
    const double step = seconds * _timeScale;
    if (!_playing || step <= 0) return;

    const double before = _time;
    const double end = _playTimes * stateSeconds();
    _time += step * _speed;
    _fadeLeft -= step;
    const bool over = _playTimes > 0 && _time >= end - TIME_TOLERANCE;
    if (over) {
        _time = end;
        _fadeLeft = 0;
        _playing = false;
    }
    pose();

    const Ref<Armature> keptForListeners(this);
    const unsigned start = _starts;
    sendLabels(before, _time);
    if (over && start == _starts) send(COMPLETE);
}

void Armature::setPaintColor(Color color) {
    _paintColor = color;
    for (Bone& bone : _bones)
        if (bone._tinted) bone._tinted->setTint(color);
}

Bone* Armature::getBone(Name name) {
    const auto found = std::ranges::find(_data->bones, name, &BoneData::name);
    return found == _data->bones.end() ? nullptr : &_bones[found - _data->bones.begin()];
}

Matrix Armature::drawingToOwnSpace() const {
    return Matrix::translation({_data->x, _data->y}) * Matrix::scaling(_data->scale, _data->scale);
}

double Armature::stateSeconds() const {
    return _state ? _state->duration : MISSING_STATE_SECONDS;
}

double Armature::timeInState() const {
    const bool atTheEnd = _playTimes > 0 && _time >= _playTimes * stateSeconds();
    return atTheEnd ? stateSeconds() : std::fmod(_time, stateSeconds());
}

void Armature::pose() {
    if (_state) _posture.take(*_state, float(timeInState()));
    if (_state && _fadeLeft > 0)
        _posture.blendFrom(_fadingFrom, ease::SineOut(float(1 - _fadeLeft / _fadeSeconds)));

    for (const int index : _data->parentsFirst) {
        const BoneData& data = _data->bones[index];
        const BoneMotion& motion = _posture.motion(index);
        const Bone* parent = data.parent == BoneData::NONE ? nullptr : &_bones[data.parent];
        const Point joint{data.x, data.y};
        const Matrix moved = Matrix::placing(joint + Point{motion.x, motion.y}, joint, motion.scaleX,
                                             motion.scaleY, motion.rotation);
        Bone& bone = _bones[index];
        bone._matrix = (parent ? parent->_matrix : drawingToOwnSpace()) * moved;
        bone._alpha = (parent ? parent->_alpha : 1) * motion.alpha;
        bone.place(_posture.shows(index));
    }
}

// Sends the labels between two times. A label exactly at `to` is left for the next call, unless the last play
// is over.
void Armature::sendLabels(double from, double to) {
    if (!_state || _state->labels.empty()) return;
    const StateData& state = *_state;
    const unsigned start = _starts;
    const bool over = !_playing;
    const double lastPlay = over ? _playTimes - 1 : std::floor(to / state.duration);
    const double firstPlay =
        std::max({std::floor(from / state.duration) - 1, lastPlay - MOST_PLAYS_HEARD_IN_A_STEP, 0.0});

    for (double play = firstPlay; play <= lastPlay; ++play) {
        for (const FrameLabel& label : state.labels) {
            const double time = play * state.duration + label.time;
            if (time < from || (time >= to && !over)) continue;
            send(ANIMATION_FRAME_EVENT, label.label);
            if (start != _starts) return;
        }
    }
}

}  // namespace rt
