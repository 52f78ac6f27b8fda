#pragma once
#include "features/events/maps/trail/MiniMapNodeObject.h"

namespace rt {
class ScrollContainer;
}

namespace game {

// Makes the scrolling trail out of the one screen that the layout shows, repeated upwards as often as the
// nodes need. `currentProgress` is the node to play, `previousProgress` how many have been shown as
// completed.
class MiniMapBackground {
public:
    // All arguments belong to the popup, which outlives this object.
    MiniMapBackground(const EventDef&, rt::ScrollContainer&, MiniMapUnlockableNode::KeyRing);

    const std::vector<MiniMapNodeObject*>& nodes() const { return _nodes; }
    void unlockEffect();  // shows one new completion, or that the path was reset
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
