#include "features/events/maps/territory/TerritoryDisplayPopup.h"

#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/maps/territory/TerritoryEnemyManager.h"
#include "features/events/maps/territory/TerritoryPopups.h"
#include "features/level/popups/before/Pregame.h"
#include "features/level/popups/events/EventParts.h"
#include "runtime/display/FrameClip.h"
#include "services/assets/AssetManager.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NextLevelDef.h"
#include "services/bus/StartGameDef.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"
#include "services/texts/TimeFormat.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"
#include "ui/ProgressBar.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

using namespace NotificationType;
using Progress = UserEventProgressVO;
using Rules = EventTerritoryDef;

rt::Ref<BaseUIBuilderPopup> makeMarket(const PopupContext& context) {
    const EventDef* event = EventPopup::eventOf(context);
    return event && event->territory ? rt::make<TerritoryDisplayPopup>(*event) : nullptr;
}

const PopupClasses::Entry ENTRY{TerritoryDisplayPopup::NAME, makeMarket};

std::string outOf(std::ptrdiff_t some, std::ptrdiff_t all) {
    return std::to_string(some).append("/").append(std::to_string(all));
}

}  // namespace

// ---- a stall ----

void TerritoryNode::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("nodeButton", _nodeButton);
    b.need("image", _image);
}

void TerritoryNode::build() {
    UIBuilderUIElement::build();
    setName(std::string("stall").append(std::to_string(_index)));
    setNode();
    tap(_nodeButton, [this] { onNodeTriggered(); });
    on(bus(), CAPTURE_ENEMY, [this](int index) {
        if (index != int(_index)) return;
        setNode();
        startTruckAnimation();
    });
}

rt::Value TerritoryNode::nodeData() const {
    const std::vector<rt::Value> nodes = _event.progress().territoryNodes;
    return _index < nodes.size() ? nodes[_index] : rt::Value();
}

void TerritoryNode::setNode() {
    const Rules& rules = *_event.territory;
    const int owner = nodeData()["owner"].toInt(Rules::OWNER_NOBODY);
    _image->setTexture(texture(owner == Rules::OWNER_YOU     ? rules.imageOwnerYou
                               : owner == Rules::OWNER_RIVAL ? rules.imageOwnerRival
                                                             : rules.imageOwnerNobody),
                       rt::Image::Fit::KeepSize);
    _nodeButton->setTouchable(owner != Rules::OWNER_YOU);
}

// The level's popup is queued behind the map, and would wait until the map closes. `forceDisplayNextPopup`
// opens it above the map.
void TerritoryNode::onNodeTriggered() const {
    const int levelId = nodeData()["level"].toInt();
    if (LevelDef* level = BootstrapConfig::getLevelDictionary().find(levelId)) {
        level->source = _event.id;
        level->sourceType = _event.type;
    }
    UserUtil::standBefore(levelId);
    bus().send(REQUEST_START_GAME, {.eventId = _event.id});
    FLPopUpManager::forceDisplayNextPopup();
}

void TerritoryNode::startTruckAnimation() {
    auto& smoke =
        _sprite->add<rt::FrameClip>(Singleton::assetManager().getTextures("Humo_Animacion_000"), 24);
    smoke.setName("smoke");
    smoke.setTouchable(false);
    smoke.alignPivot();
    smoke.setPosition(_nodeButton->bounds().center());
    smoke.setLoop(false);
    smoke.play();
    playSound(Sounds::SOUND_CREATE_BOMB);
    after(smoke.seconds(), [this, blown = rt::Weak(smoke)] {
        blown.with([](rt::FrameClip& it) { it.dispose(); });
        const rt::Value owner = nodeData()["owner"];
        if (owner == Rules::OWNER_RIVAL) playSound(Sounds::SOUND_ENEMY_TRUCK_CAPTURED);
        if (owner == Rules::OWNER_YOU) playSound(Sounds::SOUND_USER_TRUCK_CAPTURED);
    });
}

// ---- the market ----

void TerritoryDisplayPopup::bind(rt::Binder& b) {
    EventMapPopup::bind(b);
    b.maybe("button_help", _button_help);
    b.need("startButton", _startButton);
    b.need("prizesContainer", _prizesContainer);
    b.need("trucksPositions", _trucksPositions);
    b.maybe("enemyProgressBar", _enemyProgressBar);
    b.need("levelEndContainer", _levelEndContainer);
    b.need("spidersContainer", _spidersContainer);
    b.need("timerText", _timerText);
    b.need("title", _title);
    b.need("currentRoundText", _currentRoundText);
    b.need("currentTruckAmount", _currentTruckAmount);
    b.need("levelEndText", _levelEndText);
}

void TerritoryDisplayPopup::init() {
    EventMapPopup::init();
    addParticleField();
    // This text shows the time left in the round, not in the event.
    Singleton::eventManager().endTimer(*_timerText, _event.id);
    EventParts::showSpidersInSeason(_spidersContainer);
    tapUnlessAnimating(_button_close, [this] { onExit(); });
    tap(_button_help, [this] { rt::make<EventTerritoryHelpPopup>(_event)->displayPopUp(); });
    tap(_prizesContainer, [this] { rt::make<EventTerritoryRewardInfoPopup>(_event)->displayPopUp(); });
    tap(_startButton, [this] { onStartButton(); });
    for (const auto& place : _trucksPositions->children()) _places.push_back(place->position());
    refreshMap();

    exitWhenItExpires();
    on(bus(), TERRITORY_ROUND_END, [this] { refreshMap(); });
    on(bus(), CAPTURE_ENEMY, [this] { refreshTrucksAmount(); });
    on(bus(), RESET_ENEMY_PROGRESS_BAR, [this] { resetProgressBar(); });
}

void TerritoryDisplayPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    EventMapPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (_event.hasUnclaimedRewards()) Singleton::eventRewardManager().showReward(_event);
    Progress::edit(_event.id, [this](Progress& progress) {
        for (std::size_t i = 0; i < std::min(_nodes.size(), progress.territoryNodes.size()); ++i) {
            if (!progress.territoryNodes[i]["recentlyClaimed"].toBool()) continue;
            progress.territoryNodes[i].set("recentlyClaimed", false);
            _nodes[i]->startTruckAnimation();
        }
    });
}

void TerritoryDisplayPopup::refreshMap() {
    playMusic();
    buildNodes();
    showRound();
    toggleObtainedPrize();
    refreshTrucksAmount();
    resetProgressBar();
}

void TerritoryDisplayPopup::buildNodes() {
    _nodes.clear();
    _trucksPositions->removeChildren();
    for (std::size_t i = 0; i < _places.size() && int(i) < _event.territory->levelByMap; ++i) {
        auto& node = _trucksPositions->add<TerritoryNode>(_event, i);
        node.alignPivot();
        node.setPosition(_places[i]);
        _nodes.push_back(&node);
    }
}

void TerritoryDisplayPopup::showRound() {
    const Rules& rules = *_event.territory;
    const Progress progress = _event.progress();
    const int round = rules.roundId(_event, EventClock::now()),
              lastRound = rules.roundId(_event, _event.endTime);
    const bool isNew = progress.roundPlayed && progress.territoryRoundIndex != round;
    const bool isWon = !isNew && rules.roundCompleted(_event), isBeaten = isWon && round == lastRound;

    _currentRoundText->setText(outOf(round, lastRound));
    _title->setText(localized(isWon && !isBeaten ? "event_ftw_next_round_in" : "event_nubbley_title"));
    if (TextFieldTimerUtil* countdown = Rules::timerUtil(_event)) {
        countdown->removeTextField(*_timerText);
        if (!isBeaten) countdown->addTextField(*_timerText);
    }
    if (isBeaten) _timerText->setText(TimeFormat::formatTimeAbv(0));

    _celebration.end();
    _particleField->removeParticles();
    _levelEndContainer->setVisible(false);
    _startButton->setVisible(isNew);
    if (isNew) showOverlay("event_ftw_round_start_sub");
    if (!isWon) return;
    showOverlay(isBeaten ? "event_generic_beattheevent" : "event_ftw_round_win");
    for (const float height : {568.f, 901.f, 1234.f}) particleEffect(height);
    bus().send(ALL_NODES_COMPLETED);
}

void TerritoryDisplayPopup::showOverlay(std::string_view textKey) {
    _levelEndContainer->setVisible(true);
    _levelEndText->setText(localized(textKey));
}

void TerritoryDisplayPopup::toggleObtainedPrize() {
    const std::size_t completed = _event.progress().completedGoals.size();
    for (std::size_t i = 0;
         auto* check = _prizesContainer->find(std::string("checkIcon").append(std::to_string(i))); ++i)
        check->setVisible(i < completed);
}

void TerritoryDisplayPopup::refreshTrucksAmount() {
    const Progress progress = _event.progress();
    _currentTruckAmount->setText(
        outOf(Rules::countOwnedBy(progress, Rules::OWNER_YOU), std::ssize(progress.territoryNodes)));
}

void TerritoryDisplayPopup::resetProgressBar() {
    constexpr float WIDTH = 725;
    TerritoryEnemyManager* rival = Rules::enemyManager(_event);
    if (!_enemyProgressBar || !rival) return;
    _enemyProgressBar->removeChildren();
    auto& bar = _enemyProgressBar->add<ProgressBar>(_event.layoutOf("progressBar"), 0,
                                                    ProgressBar::Scaling::ToParent);
    bar.alignPivot();
    bar.scaleToWidth(WIDTH);
    rival->setProgressBar(bar);
}

// `height` is in units of the design stage, whatever the layout's own size.
void TerritoryDisplayPopup::particleEffect(float height) {
    const rt::Rect frame = _sprite->localBounds();
    const float y = height / rt::LayoutRoot::DESIGN_STAGE.height * frame.height;
    ParticleEffects& effects = Singleton::particleEffects();
    effects.executePresetEffects(*_particleField, {0, y},
                                 {"confettiFireworksBlast", "confettiFireworksTrail", "confettiLR",
                                  "confettiLG", "confettiLB", "confettiLY", "confettiLP"});
    effects.executePresetEffects(*_particleField, {frame.width, y},
                                 {"confettiFireworksBlast", "confettiFireworksTrail", "confettiRR",
                                  "confettiRG", "confettiRB", "confettiRY", "confettiRP"});
    _celebration.after(2.5, [this, height] { particleEffect(height); });
}

void TerritoryDisplayPopup::onStartButton() {
    Progress::edit(_event.id, [](Progress& progress) { progress.roundPlayed = false; });
    refreshMap();
}

void TerritoryDisplayPopup::onExit() {
    if (isClosing()) return;
    closePopUp();
    UserUtil::standBefore(Singleton::user().unlockedLevelId());
    if (Pregame::isOnLevelScreen()) bus().send(NEXT_LEVEL);
}

}  // namespace game
