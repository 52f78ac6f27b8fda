#pragma once
#include "features/events/contests/GSUserInfo.h"
#include "runtime/controls/VirtualList.h"

namespace game {

class UIBuilderUIElement;

class LeaderboardList : public rt::VirtualList {
public:
    static constexpr float ROW_HEIGHT = 92;
    using MakeItem = std::function<rt::Ref<UIBuilderUIElement>(const GSUserInfo&)>;

    explicit LeaderboardList(MakeItem);
    static LeaderboardList& inPlaceOf(rt::DisplayObject& placeholder, MakeItem);

    static bool isAllTownsfolk(const GSUsers&);  // true if the player has no human rivals

    void show(GSUsers);  // keeps the scroll position
    void scrollToThePlayer();

private:
    void fill(rt::Control& row, int index) const;

    MakeItem _makeItem;
    GSUsers _users;
};

}  // namespace game
