#pragma once
#include "runtime/rig/SkeletonData.h"

namespace rt {

// How far a bone is from where it was drawn.
struct BoneMotion {
    float rotation = 0;
    float x = 0, y = 0;
    float scaleX = 1, scaleY = 1;
    float alpha = 1;
};

// Where every bone of an armature is at one moment, and which of them show.
class Posture {
public:
    explicit Posture(const ArmatureData&);

    void take(const StateData&, float time);
    void blendFrom(const Posture& earlier, float progress);  // 0: the result is `earlier`; 1: no change

    const BoneMotion& motion(int bone) const { return _motions[bone]; }
    bool shows(int bone) const;

private:
    void rest();
    void add(const Pose&, float time, float weight);
    void follow(const std::vector<PoseCue>&, float time);

    const ArmatureData* _data;
    std::vector<BoneMotion> _motions;
    std::vector<int> _shownOfFamily;
};

}  // namespace rt
