// What a skeleton file holds: the constant description of its armatures. The packer writes these records and
// the game reads them; bones and poses refer to each other by index.
#pragma once
#include "data/Record.h"
#include "runtime/clock/Ease.h"

namespace rt {

struct BoneData {
    static constexpr int NONE = -1;

    Name name;
    int parent = NONE;
    float x = 0, y = 0;  // the joint
    int family = NONE;   // only one bone of a family is shown at a time
    bool shown = true;
    std::string texture;      // empty for a bone without a picture
    std::string tintTexture;  // drawn over the picture in the armature's paint colour; may be empty
    float left = 0, top = 0;  // where both textures lie in the drawing

    static const FieldList& fields();
};

enum class PoseChannel { Rotation, Offset, Scale, Alpha };

struct PoseKey {
    float time = 0;
    float x = 0, y = 0;  // rotation (in radians) and alpha use x alone
    Name easeName = "sineInOut";
    Ease ease = ease::SineInOut;  // towards this key
};

struct PoseTrack {
    int bone = 0;
    PoseChannel channel = PoseChannel::Rotation;
    std::vector<PoseKey> keys;

    static const FieldList& fields();
};

// From `time` on, this bone is shown, and the others of its family are hidden.
struct PoseCue {
    float time = 0;
    int bone = 0;

    static const FieldList& fields();
};

struct Pose {
    float duration = 0;
    bool loops = false;
    std::vector<PoseTrack> tracks;
    std::vector<PoseCue> cues;

    static const FieldList& fields();
};

// A pose, and when a state plays it.
struct StateLayer {
    static constexpr float NEVER = 1e6f;

    int pose = 0;
    float from = 0, to = NEVER;
    float speed = 1;

    static const FieldList& fields();
};

struct FrameLabel {
    float time = 0;
    Name label;

    static const FieldList& fields();
};

struct StateData {
    Name name;
    float duration = 0;
    int playTimes = 1;  // 0: forever
    float fadeIn = 0;
    std::optional<int> tint;
    std::vector<StateLayer> layers;
    std::vector<FrameLabel> labels;

    static const FieldList& fields();
};

struct ArmatureData {
    Name name;
    float scale = 1;
    float x = 0, y = 0;           // where the origin of the drawing lies in the armature
    std::vector<BoneData> bones;  // in drawing order
    std::vector<Pose> poses;
    std::vector<StateData> states;

    std::vector<int> parentsFirst;  // indices of the bones, each after its parent

    const StateData* findState(Name) const;

    static const FieldList& fields();
    void afterRead(const Value&);  // throws a LoadError for anything that could not be played
};

struct SkeletonData {
    std::vector<ArmatureData> armatures;

    const ArmatureData* findArmature(std::string_view name) const;

    static const FieldList& fields();
};

void fromValue(const Value&, PoseChannel&);
Value toValue(PoseChannel);
void fromValue(const Value&, PoseKey&);
Value toValue(const PoseKey&);

}  // namespace rt
