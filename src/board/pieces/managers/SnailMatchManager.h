#pragma once
#include "board/model/ObjectId.h"
#include "board/session/SpecialObjectManager.h"

#include <vector>

namespace game {

class GameObject;

// Collects the hits on snails until all of a step's pieces have exploded. If a snail's head was hit, the hits
// on the rest of that snail do not count.
class SnailMatchManager : public SpecialObjectManager {
public:
    explicit SnailMatchManager(Board&);
    static SnailMatchManager& of(Board&);

    void addSnailObject(const GameObject& part, const GameObject& source);  // something broke beside the part
    void applyExplosion();

    void addSnailObjectFromVector(const GameObject& part);  // a special piece or a booster hit the part
    bool hasPartsFromVectors() const { return !_vectorBreakObjects.empty(); }
    void forceExplode(rt::Name source);

    void reset() override;
    void afterExplosions() override { applyExplosion(); }

private:
    struct NearHit {
        ObjectId part;
        ObjectId source;
    };

    Board& _board;
    std::vector<NearHit> _snailObjects;
    std::vector<ObjectId> _vectorBreakObjects;
};

}  // namespace game
