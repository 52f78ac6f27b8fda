#pragma once
#include "rigs/Figure.h"
#include "rigs/PoseBook.h"

namespace pack {

// Puts one armature together: figures first, then anchors and states.
class ArmatureBuilder {
public:
    ArmatureBuilder(std::string_view name, const PoseBook&);

    void addFigure(const Figure&, const std::string& sheet);  // the first one says where the floor is
    void place(float scale, float offsetX, float offsetY);
    void addAnchors(const rt::Value& pointsByName);
    void addStates(const Source& table);

    const rt::ArmatureData& data() const { return _data; }

private:
    int boneIndex(std::string_view name) const;
    int poseIndex(const Source& table, const std::string& name);
    rt::StateData readState(const Source& table, const std::string& name, const rt::Value&);

    const PoseBook& _book;
    rt::ArmatureData _data;
    std::string _mainFigure;
    std::map<std::string, int> _families, _poses;
};

}  // namespace pack
