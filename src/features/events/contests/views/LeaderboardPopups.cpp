#include "features/events/contests/views/LeaderboardPopups.h"

#include "features/events/EventManager.h"
#include "features/events/contests/Contests.h"
#include "features/events/contests/views/LeaderboardList.h"
#include "features/events/contests/views/RankPrizePopups.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/rewards/RewardElement.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/config/FeaturesConfigVO.h"

namespace game {

static const PopupClasses::Entry ENTRIES[] = {
    {EventLeaderboardPopup::NAME, EventPopup::named<EventLeaderboardPopup>},
    {PvpLeaderboardPopup::NAME, EventPopup::named<PvpLeaderboardPopup>}};

void EventLeaderboardPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("list", _list);
    b.maybe("button_close", _button_close);
    b.maybe("okButton", _okButton);
    b.maybe("helpButton", _helpButton);
    b.maybe("rankButton", _rankButton);
    b.maybe("prizesButton", _prizesButton);
    b.maybe("icon", _icon);
    b.maybe("title", _title);
    b.maybe("podium", _podium);
    b.maybe("townsfolkNote", _townsfolkNote);
}

void EventLeaderboardPopup::init() {
    EventPopup::init();
    _leaderBoardScroller =
        &LeaderboardList::inPlaceOf(*_list, [this](const GSUserInfo& user) { return makeItem(user); });
    for (ContainerButton* close : {_button_close, _okButton}) tap(close, [this] { onExit(); });
    tap(_helpButton, [this] { onHelp(); });
    tap(_rankButton, [this] { _leaderBoardScroller->scrollToThePlayer(); });
    tap(_prizesButton, [this] { PopupFlowManager::showCheckRewardsPopup(_event); });
    if (_prizesButton)
        _prizesButton->setVisible(BootstrapConfig::getFeaturesConfig()->checkRewardsUI &&
                                  !_event.getClass("checkRewards").empty());
    if (_title && !_event.title.empty()) _title->setText(localized(_event.title));
    if (_icon) RewardElement::showIcon(*_icon, questIconOf(_event));
    if (rt::DisplayObject* front = _sprite->find("popup_front")) front->setTouchable(false);

    loadLeadBoardData();
    updateUsers();
    _leaderBoardScroller->scrollToThePlayer();
    on(bus(), NotificationType::GROUP_UPDATED, [this](const AboutEvent& about) {
        if (about.id == _event.id) updateUsers();
    });
    exitWhenItExpires();
}

const EventDef& EventLeaderboardPopup::latest() const {
    const EventDef* event = Singleton::eventManager().getConfiguredEvent(_event.id);
    return event ? *event : _event;
}

void EventLeaderboardPopup::loadLeadBoardData() {
    Contests::instance().updateScore(_event);
    UserEventProgressVO::edit(_event.id, [](UserEventProgressVO& progress) {
        progress.previousPvpScore = progress.pvpScore;
        progress.previousCollectionScore = progress.collectionScore;
    });
}

GSUsers EventLeaderboardPopup::getUsers() const {
    return Contests::instance().processUsers(_event);
}

rt::Ref<UIBuilderUIElement> EventLeaderboardPopup::makeItem(const GSUserInfo& user) const {
    return rt::make<EventLeaderboardItem>(_event, user);
}

void EventLeaderboardPopup::updateUsers() {
    GSUsers users = getUsers();
    if (_podium) showPodium(users);
    if (_townsfolkNote) _townsfolkNote->setVisible(isAmongTownsfolk(users));
    _leaderBoardScroller->show(std::move(users));
}

// True if all rivals are bots. They always are, unless several players' games share one server.
bool EventLeaderboardPopup::isAmongTownsfolk(const GSUsers& users) const {
    const auto& teams = latest().tvt;
    return LeaderboardList::isAllTownsfolk(users) &&
           (!teams || std::ranges::all_of(teams->opponents, [](const auto& team) {
               return LeaderboardList::isAllTownsfolk(team.second);
           }));
}

void EventLeaderboardPopup::showPodium(const GSUsers& users) {
    for (std::size_t rank = 0; rank < 3; ++rank) {
        auto& place = part<rt::Container>(*_podium, std::string("place").append(std::to_string(rank)));
        place.setVisible(rank < users.size());
        if (!place.visible()) continue;
        RewardElement::showIcon(part<rt::Image>(place, "face"), "generic_mugshot");
        GSLeaderboardItem::showPortrait(part<rt::Image>(place, "face"), users[rank]);
    }
}

GSUsers GSLeaderboardPopup::getUsers() const {
    const Standings* standings = latest().standings();
    if (!standings) return {};
    GSUsers users = standings->users;
    if (standings->user && std::ranges::count(users, standings->user->id, &GSUserInfo::id) == 0)
        users.push_back(*standings->user);
    return users;
}

// Marks the score as shown, so that home opens the standings only after a change.
void PvpLeaderboardPopup::loadLeadBoardData() {
    UserEventProgressVO::edit(_event.id, [](UserEventProgressVO& progress) {
        progress.previousCollectionScore = progress.collectionScore;
    });
}

void PvpLeaderboardPopup::onHelp() {
    rt::make<EventLeaderBoardHelpPopupV2>(_event)->displayPopUp();
}

}  // namespace game
