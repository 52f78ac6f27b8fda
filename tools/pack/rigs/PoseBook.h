#pragma once
#include "core/Job.h"
#include "runtime/rig/SkeletonData.h"

namespace pack {

// All of content/rigs/poses.
class PoseBook {
public:
    explicit PoseBook(const std::vector<Source>&);

    // The pose as that figure does it, for these bones. Empty if the figure has no such pose.
    std::optional<rt::Pose> find(const std::string& figure, std::string_view pose,
                                 const std::vector<rt::BoneData>&) const;

private:
    rt::Value describe(const std::string& figure, std::string_view pose) const;

    rt::Value _sets, _cast;
};

}  // namespace pack
