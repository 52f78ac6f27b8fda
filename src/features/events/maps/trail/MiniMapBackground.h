#pragma once
#include "features/events/maps/trail/MiniMapNodeObject.h"

namespace rt {
class ScrollContainer;
}

namespace game {

// Builds the scrolling trail from the single screen in the layout, which is repeated upwards until there is
// room for all nodes. `currentProgress` is the node to play, `previousProgress` the number of nodes that were
// shown as completed.
class MiniMapBackground {
public:
    // All arguments belong to the popup, which exists longer than this object.
    MiniMapBackground(const EventDef&, rt::ScrollContainer&, MiniMapUnlockableNode::KeyRing);

    const std::vector<MiniMapNodeObject*>& nodes() const { return _nodes; }
    void unlockEffect();  // animates the next completed node; if the trail starts again, resets its nodes
    void scrollTo(int currentLevel);

private:
    struct Template;

    void buildBaseLayout();
    void instanceMap(rt::Container& screen, const Template&, int nodeCount);
    rt::Ref<MiniMapNodeObject> makeNode(int index) const;
    void turnPrizesOutwards() const;

    const EventDef& _event;
    rt::ScrollContainer& _scrollContainer;
    MiniMapUnlockableNode::KeyRing _keys;
    std::vector<MiniMapNodeObject*> _nodes;
};

}  // namespace game
