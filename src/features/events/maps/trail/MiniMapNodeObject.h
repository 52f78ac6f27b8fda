// The nodes of a trail.
#pragma once
#include "features/events/EventDef.h"
#include "features/events/maps/trail/MiniMapNodeEffects.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

struct LevelDef;

// One goal on the map: its number, the type of its level and its prize. It is locked, playable or completed.
class MiniMapNodeObject : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "MiniMapNodeObject";
    enum class Look { Locked, Playable, Completed };

    // The event belongs to the map's popup, which exists longer than the node.
    MiniMapNodeObject(const EventDef&, Look, int index);
    static std::string iconOf(const LevelDef*, Look);

    bool isLocked() const { return _look == Look::Locked; }
    bool isPlayable() const { return _look == Look::Playable; }
    virtual void onPlay();

    virtual void alreadyComplete();
    virtual void toggleComplete() { alreadyComplete(); }  // for the newest completed node, with its animation
    void toggleLocked();
    void returnCovering();
    void resetNode() { returnCovering(); }
    void turnRound();  // puts its prize on the left, and the team's points on the right

protected:
    void bind(rt::Binder&) override;
    void build() override;
    void show(Look);
    const EventGoalDef& goal() const;

    const EventDef& _event;
    const int _index, _goalIndex;
    rt::Ref<MiniMapNodeEffects> _effects;
    rt::Image* _covering = nullptr;

    ContainerButton *_containerButton = nullptr, *_rewardContainerButton = nullptr;
    rt::TextField *_rewardAmount = nullptr, *_nodeNumber = nullptr;
    rt::DisplayObject *_nodeUnlocked = nullptr, *_nodeBanner = nullptr, *_effectsPivot = nullptr;
    rt::Container *_nodeOverLayer = nullptr, *_scoreCounter = nullptr;
    std::array<rt::Container*, 5> _keyHolePos{};

private:
    void showReward();
    void showPlayer();

    Look _look;
    rt::Image *_rewardIcon = nullptr, *_nodeImage = nullptr, *_playerPin = nullptr;
    rt::DisplayObject *_rewardPos = nullptr, *_nodeLocked = nullptr, *_nodeCompleted = nullptr;
};

// A node with a covering that is washed away after the win.
class MiniMapCleanableNode : public MiniMapNodeObject {
public:
    using MiniMapNodeObject::MiniMapNodeObject;
    void toggleComplete() override;
};

// A node that shows how many points it earns for the team. It is overgrown until the player reaches it.
class MiniMapCounterNode : public MiniMapNodeObject {
public:
    using MiniMapNodeObject::MiniMapNodeObject;
    void alreadyComplete() override;
    void toggleComplete() override;
    void cutGrass();

private:
    void build() override;
};

// A gate. Keys fly into its locks, and then its level starts. The keys are only paid at the level's first
// move.
class MiniMapUnlockableNode : public MiniMapNodeObject {
public:
    struct KeyRing {  // parts of the map popup
        rt::TextField* counter = nullptr;
        rt::DisplayObject* position = nullptr;
    };
    MiniMapUnlockableNode(const EventDef& event, Look look, int index, KeyRing keys)
        : MiniMapNodeObject(event, look, index), _keys(keys) {}

    void onPlay() override;
    void alreadyComplete() override;

private:
    enum class Lock { Shut, Turning, Opening, Open };

    void build() override;
    void ending() override { removeKeys(); }
    void flyKey(rt::Container& hole);
    void turnKey(rt::Container& hole);
    void removeKeys();
    void openLock();
    void finish();

    KeyRing _keys;
    Lock _lock = Lock::Shut;
    int _keysAmount = 0;  // keys that have not turned yet
    std::vector<rt::Container*> _holes;
    std::vector<rt::Weak<rt::DisplayObject>> _flyingKeys;
    rt::Scope _turning{*this};
};

}  // namespace game
