#include "runtime/rig/SkeletonData.h"

#include "data/Errors.h"

#include <algorithm>
#include <cmath>

namespace rt {
namespace {

constexpr float SHORTEST_DURATION = 0.001f;

void expect(bool sound, const ArmatureData& armature, const char* fault) {
    if (!sound) throw LoadError(std::string("armature ") + armature.name.text() + ": " + fault);
}

bool isIndexOf(const auto& list, int index) {
    return index >= 0 && index < std::ssize(list);
}

bool isPlayable(float duration) {
    return std::isfinite(duration) && duration >= SHORTEST_DURATION;
}

void checkBone(const BoneData& bone, const ArmatureData& armature) {
    for (const int index : {bone.parent, bone.family})
        expect(index == BoneData::NONE || isIndexOf(armature.bones, index), armature,
               "a bone has an unknown parent or family");
}

void checkPose(const Pose& pose, const ArmatureData& armature) {
    expect(isPlayable(pose.duration), armature, "a pose takes no time");
    for (const PoseTrack& track : pose.tracks) {
        expect(isIndexOf(armature.bones, track.bone), armature, "a track moves an unknown bone");
        expect(!track.keys.empty() && std::ranges::is_sorted(track.keys, {}, &PoseKey::time), armature,
               "a track needs keys in the order of their times");
    }
    for (const PoseCue& cue : pose.cues)
        expect(isIndexOf(armature.bones, cue.bone) && armature.bones[cue.bone].family != BoneData::NONE,
               armature, "a pose shows a bone that has no alternative");
}

void checkState(const StateData& state, const ArmatureData& armature) {
    expect(isPlayable(state.duration), armature, "a state takes no time");
    for (const StateLayer& layer : state.layers)
        expect(isIndexOf(armature.poses, layer.pose), armature, "a state plays an unknown pose");
}

// Leaves out bones whose parents form a circle; `afterRead` then refuses the armature.
std::vector<int> orderParentsFirst(const std::vector<BoneData>& bones) {
    std::vector<int> order;
    const auto addChildrenOf = [&](int parent) {
        for (int bone = 0; bone < std::ssize(bones); ++bone)
            if (bones[bone].parent == parent) order.push_back(bone);
    };
    addChildrenOf(BoneData::NONE);
    for (std::size_t i = 0; i < order.size(); ++i) addChildrenOf(order[i]);
    return order;
}

}  // namespace

const StateData* ArmatureData::findState(Name wanted) const {
    const auto found = std::ranges::find(states, wanted, &StateData::name);
    return found == states.end() ? nullptr : &*found;
}

void ArmatureData::afterRead(const Value&) {
    for (const BoneData& bone : bones) checkBone(bone, *this);
    for (const Pose& pose : poses) checkPose(pose, *this);
    for (const StateData& state : states) checkState(state, *this);
    parentsFirst = orderParentsFirst(bones);
    expect(parentsFirst.size() == bones.size(), *this, "a bone hangs on itself");
}

const ArmatureData* SkeletonData::findArmature(std::string_view name) const {
    for (const ArmatureData& armature : armatures)
        if (std::string_view(armature.name) == name) return &armature;
    return nullptr;
}

// ---- as documents ----

void fromValue(const Value& value, PoseChannel& channel) {
    channel = PoseChannel(std::clamp(value.toInt(), 0, int(PoseChannel::Alpha)));
}

Value toValue(PoseChannel channel) {
    return int(channel);
}

// A skeleton has very many keys, so each is a bare list: time, x, y, ease.
void fromValue(const Value& value, PoseKey& key) {
    const std::optional<Ease> curve = ease::named(value[3].text());
    if (!curve) throw LoadError("unknown ease \"" + value[3].toString() + "\"");
    key = {value[0].toFloat(), value[1].toFloat(), value[2].toFloat(), Name::of(value[3].text()), *curve};
}

Value toValue(const PoseKey& key) {
    return Value::array({key.time, key.x, key.y, key.easeName.text()});
}

const FieldList& BoneData::fields() {
    static const FieldList list{
        {"name", &BoneData::name},
        {"parent", &BoneData::parent},
        {"x", &BoneData::x},
        {"y", &BoneData::y},
        {"family", &BoneData::family},
        {"shown", &BoneData::shown},
        {"texture", &BoneData::texture},
        {"tintTexture", &BoneData::tintTexture},
        {"left", &BoneData::left},
        {"top", &BoneData::top},
    };
    return list;
}

const FieldList& PoseTrack::fields() {
    static const FieldList list{
        {"bone", &PoseTrack::bone}, {"channel", &PoseTrack::channel}, {"keys", &PoseTrack::keys}};
    return list;
}

const FieldList& PoseCue::fields() {
    static const FieldList list{{"time", &PoseCue::time}, {"bone", &PoseCue::bone}};
    return list;
}

const FieldList& Pose::fields() {
    static const FieldList list{{"duration", &Pose::duration},
                                {"loops", &Pose::loops},
                                {"tracks", &Pose::tracks},
                                {"cues", &Pose::cues}};
    return list;
}

const FieldList& StateLayer::fields() {
    static const FieldList list{{"pose", &StateLayer::pose},
                                {"from", &StateLayer::from},
                                {"to", &StateLayer::to},
                                {"speed", &StateLayer::speed}};
    return list;
}

const FieldList& FrameLabel::fields() {
    static const FieldList list{{"time", &FrameLabel::time}, {"label", &FrameLabel::label}};
    return list;
}

const FieldList& StateData::fields() {
    static const FieldList list{
        {"name", &StateData::name},           {"duration", &StateData::duration},
        {"playTimes", &StateData::playTimes}, {"fadeIn", &StateData::fadeIn},
        {"tint", &StateData::tint},           {"layers", &StateData::layers},
        {"labels", &StateData::labels},
    };
    return list;
}

const FieldList& ArmatureData::fields() {
    static const FieldList list{
        {"name", &ArmatureData::name},     {"scale", &ArmatureData::scale}, {"x", &ArmatureData::x},
        {"y", &ArmatureData::y},           {"bones", &ArmatureData::bones}, {"poses", &ArmatureData::poses},
        {"states", &ArmatureData::states},
    };
    return list;
}

const FieldList& SkeletonData::fields() {
    static const FieldList list{{"armatures", &SkeletonData::armatures}};
    return list;
}

}  // namespace rt
