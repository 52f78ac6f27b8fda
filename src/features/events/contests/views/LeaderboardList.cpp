#include "features/events/contests/views/LeaderboardList.h"

#include "ui/UIBuilderUIElement.h"

namespace game {

LeaderboardList::LeaderboardList(MakeItem makeItem)
    : VirtualList(
          ROW_HEIGHT, [] { return rt::make<rt::Control>(); },
          [this](rt::Control& row, int index) { fill(row, index); }),
      _makeItem(std::move(makeItem)) {}

LeaderboardList& LeaderboardList::inPlaceOf(rt::DisplayObject& placeholder, MakeItem makeItem) {
    const rt::Rect place = placeholder.bounds();
    auto& list = placeholder.parent()->add<LeaderboardList>(std::move(makeItem));
    list.setName("rows");
    list.setOptions({.horizontal = false, .scrollBar = false});
    list.setSize(place.width, place.height);
    list.setPosition(place.origin());
    placeholder.setVisible(false);
    return list;
}

bool LeaderboardList::isAllTownsfolk(const GSUsers& users) {
    constexpr std::string_view FROM_THIS_DEVICE = "fake";
    return std::ranges::all_of(users, [=](const GSUserInfo& user) {
        return user.isMe || user.isBot() || user.id.starts_with(FROM_THIS_DEVICE);
    });
}

void LeaderboardList::fill(rt::Control& row, int index) const {
    row.removeChildren();
    if (std::size_t(index) < _users.size()) row.addChild(_makeItem(_users[std::size_t(index)]));
}

void LeaderboardList::show(GSUsers users) {
    _users = std::move(users);
    setCount(int(_users.size()));
    refresh();
}

void LeaderboardList::scrollToThePlayer() {
    const auto own = std::ranges::find_if(_users, &GSUserInfo::isMe);
    if (own != _users.end()) scrollToMiddle(int(own - _users.begin()));
}

}  // namespace game
