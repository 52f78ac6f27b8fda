#include "runtime/rig/Posture.h"

#include <algorithm>
#include <cmath>

namespace rt {
namespace {

constexpr float LAYER_BLEND_SECONDS = 0.15f;

struct Sample {
    float x, y;
};

Sample between(const PoseKey& from, const PoseKey& to, float elapsed, float length) {
    const float progress = length > 0 ? to.ease(elapsed / length) : 1;
    return {std::lerp(from.x, to.x, progress), std::lerp(from.y, to.y, progress)};
}

Sample sample(const Pose& pose, const std::vector<PoseKey>& keys, float time) {
    const auto next = std::ranges::upper_bound(keys, time, {}, &PoseKey::time);
    if (next != keys.begin() && next != keys.end()) {
        const PoseKey& previous = next[-1];
        return between(previous, *next, time - previous.time, next->time - previous.time);
    }
    const PoseKey& first = keys.front();
    const PoseKey& last = keys.back();
    const bool beforeFirst = next == keys.begin();
    if (!pose.loops) return beforeFirst ? Sample{first.x, first.y} : Sample{last.x, last.y};

    const float sinceLast = time - last.time + (beforeFirst ? pose.duration : 0);
    return between(last, first, sinceLast, pose.duration - last.time + first.time);
}

// If one layer begins when another ends, their weights add up to 1 during the change.
float weightOf(const StateLayer& layer, float time) {
    const auto ramp = [time](float start) {
        return std::clamp((time - start) / LAYER_BLEND_SECONDS, 0.f, 1.f);
    };
    return (layer.from > 0 ? ramp(layer.from) : 1) - ramp(layer.to);
}

}  // namespace

Posture::Posture(const ArmatureData& data)
    : _data(&data), _motions(data.bones.size()), _shownOfFamily(data.bones.size()) {
    rest();
}

void Posture::take(const StateData& state, float time) {
    rest();
    for (const StateLayer& layer : state.layers) {
        const float weight = weightOf(layer, time);
        if (weight <= 0) continue;

        const Pose& pose = _data->poses[layer.pose];
        const float elapsed = (time - layer.from) * layer.speed;
        const float poseTime = pose.loops ? std::fmod(elapsed, pose.duration) : elapsed;
        add(pose, poseTime, weight);
        follow(pose.cues, poseTime);
    }
}

void Posture::blendFrom(const Posture& earlier, float progress) {
    static constexpr float BoneMotion::*PARTS[] = {&BoneMotion::rotation, &BoneMotion::x,
                                                   &BoneMotion::y,        &BoneMotion::scaleX,
                                                   &BoneMotion::scaleY,   &BoneMotion::alpha};
    for (std::size_t bone = 0; bone < _motions.size(); ++bone)
        for (auto part : PARTS)
            _motions[bone].*part = std::lerp(earlier._motions[bone].*part, _motions[bone].*part, progress);
}

bool Posture::shows(int bone) const {
    const BoneData& data = _data->bones[bone];
    return data.family == BoneData::NONE ? data.shown : _shownOfFamily[data.family] == bone;
}

void Posture::rest() {
    std::ranges::fill(_motions, BoneMotion{});
    std::ranges::fill(_shownOfFamily, BoneData::NONE);
    for (int bone = 0; bone < std::ssize(_motions); ++bone) {
        const BoneData& data = _data->bones[bone];
        if (data.family != BoneData::NONE && data.shown) _shownOfFamily[data.family] = bone;
    }
}

void Posture::add(const Pose& pose, float time, float weight) {
    for (const PoseTrack& track : pose.tracks) {
        const Sample value = sample(pose, track.keys, time);
        BoneMotion& motion = _motions[track.bone];
        switch (track.channel) {
        case PoseChannel::Rotation: motion.rotation += value.x * weight; break;
        case PoseChannel::Alpha: motion.alpha *= std::lerp(1.f, value.x, weight); break;
        case PoseChannel::Offset:
            motion.x += value.x * weight;
            motion.y += value.y * weight;
            break;
        case PoseChannel::Scale:
            motion.scaleX *= std::lerp(1.f, value.x, weight);
            motion.scaleY *= std::lerp(1.f, value.y, weight);
            break;
        }
    }
}

void Posture::follow(const std::vector<PoseCue>& cues, float time) {
    for (const PoseCue& cue : cues)
        if (cue.time <= time) _shownOfFamily[_data->bones[cue.bone].family] = cue.bone;
}

}  // namespace rt
