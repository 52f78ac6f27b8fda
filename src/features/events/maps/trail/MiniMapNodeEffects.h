#pragma once
#include "runtime/core/Object.h"
#include "runtime/display/Image.h"

namespace rt {
class Container;
}

namespace game {

struct EventMiniMapDef;
class ParticleField;

// The animations of one node of a trail. The node owns this object and all parts that it animates.
class MiniMapNodeEffects : public rt::Object {
public:
    MiniMapNodeEffects(rt::Container& mapSection, ParticleField&, const EventMiniMapDef&);

    void cleanNode(rt::Point, rt::Image& covering, const std::string& nodeCleanItem);
    void cutGrass(rt::Point, rt::Image& covering, rt::Container& overLayer);
    void applyCoveringAgain(rt::Image* covering);
    void addNodeCheck(rt::Point);  // also enables the map's buttons again
    void nodeWiggle(rt::DisplayObject& node);

    rt::Handle wiggleAnim;

private:
    rt::Container& _mapSection;
    ParticleField& _particleField;
    const std::array<std::string, 3> _grass;
    rt::Weak<rt::DisplayObject> _checkMC;
};

}  // namespace game
