#include "features/events/maps/trail/MiniMapDisplayPopup.h"

#include "features/events/EventManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/events/popups/KeyPopups.h"
#include "features/rewards/RewardElement.h"
#include "runtime/controls/ScrollContainer.h"
#include "services/ScreenID.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/config/ConfigsNames.h"
#include "services/player/Components.h"
#include "services/player/User.h"
#include "ui/developer/Shortcuts.h"
#include "ui/popups/NamedPopups.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

using namespace NotificationType;

const PopupClasses::Entry ENTRY{MiniMapDisplayPopup::NAME, EventPopup::named<MiniMapDisplayPopup>};

std::string layoutOf(const EventDef& event, const std::string& subMap) {
    return !event.minimap ? "" : subMap.empty() ? event.minimap->dispLayout : event.minimap->linkedMapLayout;
}

Rewards componentsOf(const EventDef& event) {
    Rewards components;
    for (const EventGoalDef& goal : event.getGoals()) {
        for (const RewardDef& reward : goal.cachedRewards)
            if (reward.type == Rewarder::REWARD_COMPONENT) components.push_back(reward);
        for (const RewardDef& reward : goal.rewards)
            if (reward.type == Rewarder::REWARD_COMPONENT &&
                std::ranges::count(components, reward.name, &RewardDef::name) == 0)
                components.push_back(reward);
    }
    return components;
}

}  // namespace

MiniMapDisplayPopup::MiniMapDisplayPopup(const EventDef& event, std::string subMap)
    : EventMapPopup(NAME, layoutOf(event, subMap), event, BackKey::Closes), _subMap(std::move(subMap)) {}

MiniMapDisplayPopup::~MiniMapDisplayPopup() = default;

// ---- opening ----

void MiniMapDisplayPopup::bind(rt::Binder& b) {
    EventMapPopup::bind(b);
    b.need("scrollContainer", _scrollContainer);
    isForTeams() ? b.need("scorePosition", _scorePosition) : b.maybe("scorePosition", _scorePosition);
    b.maybe("frame", _frame);
    b.maybe("helpButton", _helpButton);
    b.maybe("button_help", _button_help);
    b.maybe("addKeys", _addKeys);
    b.maybe("keysAmount", _keysAmount);
    b.maybe("keyPos", _keyPos);
    b.maybe("leaderboard", _leaderboard);
    b.maybe("vs", _vs);
    b.maybe("battleText", _battleText);
    b.maybe("collectibleImage", _collectibleImage);
    b.maybe("titleTF", _titleTF);
    b.maybe("rerunSprite", _rerunSprite);
    b.maybe("subMinimaps", _subMinimaps);
    for (std::size_t i = 0; i < _components.size(); ++i) {
        b.maybe(std::string("component").append(std::to_string(i)), _components[i]);
        b.maybe(std::string("majorComponent").append(std::to_string(i)), _majorCollection[i]);
    }
    b.maybe("majorCollectibleImage", _majorCollection.back());
}

void MiniMapDisplayPopup::init() {
    flow().startFlow();
    Singleton::eventManager().setHardLevel(_event, EventManager::HardNode::PlaceOnce);
    EventMapPopup::init();
    for (const RewardDef& component : componentsOf(_event))
        Singleton::assetLoader().loadSceneAtOnce(collectibleOf(component.name));
    playMusic();
    _background.emplace(_event, *_scrollContainer, MiniMapUnlockableNode::KeyRing{_keysAmount, _keyPos});
    _scrollContainer->scrollTo(_scrollContainer->maxScrollPosition());
    _background->scrollTo(nodeInView());
    wireButtons();
    showKeys();
    Shortcuts::add(scope(), "^k", [this] {
        Singleton::user().changeKeyTotalAmount(_event.id, 3);
        showKeys();
    });
    if (_frame) _frame->setTouchable(false);
    if (_vs) _vs->setText(localized("event_team_vs"));
    if (_battleText) _battleText->setText(localized("event_team_roundend"));
    if (_rerunSprite && _event.minimap->rerunOffset(_event.progress()) > 0) _rerunSprite->setAlpha(1);
    if (isForTeams()) initTeams();
    showComponents();
    showMajorCollection();
    showLinks();

    on(bus(), EVENT_RESET_NODES, [this] { onExit(); });
    on(bus(), EVENT_EXPIRED, [this](const AboutEvent& expired) {
        if (expired.id == _event.id) closePopUp();
    });
    bus().send(MAP_ACTIVATED);
    testInstance = this;
}

// The current node, or the last one if the trail is complete.
int MiniMapDisplayPopup::nodeInView() const {
    return std::min(int(_event.progress().currentProgress), int(_event.getGoals().size()) - 1);
}

void MiniMapDisplayPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    EventMapPopup::onDisplayPopUpTweenComplete(std::move(shown));
    const int node = nodeInView();
    if (isForTeams()) checkRound();
    after(0, [this, node] {
        _background->unlockEffect();
        _background->scrollTo(node);
    });
}

void MiniMapDisplayPopup::wireButtons() {
    tapUnlessAnimating(_button_close, [this] { onExit(); });
    tapUnlessAnimating(_addKeys,
                       [this] { rt::make<BuyKeysPopup>(_event, _keysAmount, this)->displayPopUp(); });
    if (_helpButton) _helpButton->setVisible(_event.tvt.has_value());
    tap(_helpButton, [this] { showHelp(); });
    tap(_button_help, [this] { showRewardInfo(int(_event.progress().currentProgress)); });
    tap(_leaderboard, [this] {
        if (const std::string board = _event.getClass("leaderboard"); !board.empty())
            NamedPopups::display(board, {.eventId = _event.id});
        if (isForTeams()) loadScores();
    });
}

void MiniMapDisplayPopup::showKeys() {
    if (_keysAmount) _keysAmount->setText(std::to_string(Singleton::user().getKeyTotalAmount(_event.id)));
}

// ---- components to collect ----

void MiniMapDisplayPopup::showComponents() {
    const Rewards components = componentsOf(_event);
    for (std::size_t i = 0; i < std::min(components.size(), _components.size()); ++i) {
        const bool isOwned = Singleton::user().getCollectionValue(components[i].name) >= 0;
        if (_components[i])
            RewardElement::showIcon(*_components[i], isOwned ? components[i].asset : "unearned_component");
    }
    if (components.empty() || !_collectibleImage) return;

    const std::string& first = components.front().name;
    const rt::Rect place = _collectibleImage->bounds();
    RewardElement::showIcon(*_collectibleImage, collectibleOf(first));
    if (!_titleTF) return;
    _titleTF->setText(localized(std::string(first).append("-name")));
    auto& piece = _collectibleImage->parent()->add<rt::Image>(texture(first));
    piece.setSize(place.width, place.height);
    piece.setPosition(place.origin());
}

void MiniMapDisplayPopup::showMajorCollection() {
    const std::vector<std::string>& pictures = _event.minimap->majorCollections;
    if (!_majorCollection.front() || pictures.size() != _majorCollection.size()) return;
    for (std::size_t i = 0; i < pictures.size(); ++i)
        if (_majorCollection[i]) RewardElement::showIcon(*_majorCollection[i], pictures[i]);
}

// ---- the parts of a linked map ----

void MiniMapDisplayPopup::showLinks() {
    const EventMiniMapDef& map = *_event.minimap;
    for (std::size_t i = 0; i < map.mapLinks.size(); ++i) {
        auto* link = _sprite->find<ContainerButton>(std::string("link_").append(std::to_string(i)));
        if (!link) continue;
        if (!map.hardLevels.empty() && i < map.mapLinkAmounts.size())
            showLinkProgress(*link, i == 0 ? 0 : map.mapLinkAmounts[i - 1], map.mapLinkAmounts[i]);
        tap(link, [this, name = map.mapLinks[i]] { changeTo(name); });
    }
    if (_subMap.empty() || !_subMinimaps) return;
    for (const auto& child : _subMinimaps->children()) child->setVisible(child->name() == _subMap);
}

void MiniMapDisplayPopup::showLinkProgress(ContainerButton& link, int from, int to) {
    const EventMiniMapDef& map = *_event.minimap;
    const UserEventProgressVO progress = _event.progress();
    int done = 0;
    for (int i = std::max(from, 0); i < std::min(to, int(map.goals.size())); ++i)
        done += progress.hasCompleted(map.goals[std::size_t(i)].id);
    auto& amount = part<rt::TextField>(link, "amount");
    rt::DisplayObject& check = part(link, "check_icon");
    amount.setText(std::to_string(done).append("/").append(std::to_string(to - from)));
    amount.setAlpha(done == to - from ? 0 : 1);
    check.setAlpha(1 - amount.alpha());

    if (progress.eventModPosition < from || progress.eventModPosition >= to ||
        map.hardLevelsLevel > std::ssize(progress.completedGoals))
        return;
    const float width = link.localBounds().width / 2;
    auto& marker = link.add<rt::Image>(texture(map.hardLevels));
    marker.setName("hardMarker");
    marker.setTouchable(false);
    marker.alignPivot();
    marker.setScale(width / marker.width());
    marker.setPosition(check.boundsIn(link).center());
}

void MiniMapDisplayPopup::changeTo(std::string subMap) {
    rt::make<MiniMapDisplayPopup>(_event, std::move(subMap))->displayPopUp();
    shouldExitFlow = false;
    closePopUp();
}

// ---- closing ----

void MiniMapDisplayPopup::onExit() {
    if (isClosing() || std::exchange(_isLeaving, true)) return;
    if (!_subMap.empty() && _background) return changeTo({});
    if (!parent() || ScreenID::active() != ScreenID::MAIN_MAP_SCREEN) return closePopUp();
    minimapTransition(*this, Clouds::Close);
    leaveFlow();
}

void MiniMapDisplayPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (isClosing()) return;
    const rt::Ref<MiniMapDisplayPopup> self(this);
    if (testInstance.get() == this) testInstance = nullptr;
    EventMapPopup::closePopUp(std::move(closed), std::move(motion));
    if (_event.isPaidWithKeys() && _event.progress().claimedGoals.size() == _event.getGoals().size())
        Singleton::eventManager().endNow(_event.id);
    leaveFlow();
}

bool MiniMapDisplayPopup::testOpenLevel() {
    const auto& nodes = _background->nodes();
    const auto first = std::ranges::find_if(nodes, &MiniMapNodeObject::isPlayable);
    if (first == nodes.end()) return false;
    (*first)->onPlay();
    return true;
}

}  // namespace game
