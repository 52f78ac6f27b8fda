#include "features/events/maps/territory/MinimapTerritoryPopup.h"

#include "features/events/EventClock.h"
#include "features/events/maps/territory/TerritoryEventLevelFlowManager.h"
#include "features/events/popups/EventHelpPopup.h"
#include "runtime/Runtime.h"
#include "runtime/display/FrameClip.h"
#include "services/assets/AssetManager.h"
#include "services/sound/Sounds.h"
#include "services/texts/TextManager.h"
#include "services/texts/TimeFormat.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {
namespace {

using Flow = TerritoryEventLevelFlowManager;

const PopupClasses::Entry ENTRY{MinimapTerritoryPopup::NAME, EventPopup::named<MinimapTerritoryPopup>};

constexpr const char* TRUCKS[] = {"event9_truck_default", "event9_truck_orlo", "event9_truck_tebbin",
                                  "event9_truck_default", "event9_truck_tebbin"};  // by state
constexpr rt::Name BURSTS[] = {"truck_cloud_light_burst_01", "truck_star_burst_01",
                               "truck_cloud_light_big_01",   "truck_cloud_dark_big_01",
                               "truck_cloud_dark_burst_02",  "truck_cloud_orange_burst_01",
                               "truck_cloud_pink_burst_01",  "truck_dust_burst_light_01"};

bool isJustWon(int state) {
    return state == Flow::PREV_UNCLAIMED || state == Flow::PREV_AI_CLAIMED;
}

std::string entryOf(const std::vector<std::string>& list, int index) {
    return index >= 0 && index < std::ssize(list) ? list[std::size_t(index)] : "";
}

}  // namespace

MinimapTerritoryPopup::MinimapTerritoryPopup(const EventDef& event)
    : EventMapPopup(NAME, event.minimap ? event.minimap->dispLayout : "", event, BackKey::Closes) {}

// ---- opening and closing ----

void MinimapTerritoryPopup::bind(rt::Binder& b) {
    EventMapPopup::bind(b);
    b.need("button_help", _button_help);
    b.need("stunTimerText", _stunTimerText);
    b.need("aiImage", _aiImage);
    b.need("playerImage", _playerImage);
    b.need("statusText", _statusText);
    b.need("prizes", _prizes);
    b.maybe("totalGoal", _totalGoal);
    b.maybe("pointsText", _pointsText);
    b.maybe("dayText", _dayText);
}

void MinimapTerritoryPopup::init() {
    flow().startFlow();
    EventMapPopup::init();
    addParticleField();
    playMusic();
    tap(_button_close, [this] { closePopUp(); });
    tap(_button_help, [this] { showHelp(); });
    tween(*_button_help, 1).scale(1.1f).delay(7).endless().yoyo();
    if (_dayText) _dayText->setText(_event.dayText);
    findNodes();
    showPrizes();
    initNodes(Changes::Show);
    if (!_event.progress().completed) {
        _rival.everyMs(1000, [this] { onTimer(); });
        onTimer();
    }
    exitWhenItExpires();
    bus().send(NotificationType::MAP_ACTIVATED);
}

void MinimapTerritoryPopup::findNodes() {
    while (auto* node = _sprite->childByName<ContainerButton>(
               std::string("node_").append(std::to_string(_nodes.size())))) {
        tap(node, [this, index = int(_nodes.size())] { onNode(index); });
        _nodes.push_back(node);
    }
    if (_nodes.empty()) throw rt::LoadError("Its map has no nodes");
    Progress::edit(_event.id, [count = int(_nodes.size())](Progress& progress) {
        progress.territoryNodes.resize(std::size_t(count), int(Flow::UNCLAIMED));
        if (progress.eventModPosition < 0 || progress.eventModPosition >= count)
            progress.eventModPosition = rt::runtime().random().below(count);
    });
}

// Hides the prizes already won, and centres the others.
void MinimapTerritoryPopup::showPrizes() {
    const Progress progress = _event.progress();
    const std::vector<EventGoalDef>& goals = _event.getGoals();
    for (std::size_t i = 0; i < goals.size(); ++i) {
        auto* prize = _prizes->childByName<ContainerButton>(std::string("prize").append(std::to_string(i)));
        if (!prize) continue;
        tap(prize, [this, i] { showRewardInfo(int(i)); });
        if (!progress.hasCompleted(goals[i].id)) continue;
        _prizes->setX(_prizes->x() - prize->width() / 2 * _prizes->scaleX());
        prize->setVisible(false);
    }
}

void MinimapTerritoryPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    EventMapPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (_event.progress().hasShown("help")) return;
    Progress::edit(_event.id, [](Progress& progress) { progress.shownPopups.emplace_back("help"); });
    after(visible() ? 0 : 2.2, [this] {  // waits until the clouds that cover the screen have gone
        rt::make<EventHelpPopup>(_event, EventHelpPopup::Options{.onlyOne = true})->displayPopUp();
    });
}

void MinimapTerritoryPopup::onNode(int index) {
    if (hasExpired()) return closePopUp();
    if (!lacksAHeartFor(_event, guarded([this, index] { onNode(index); }))) flow().playLevel(index);
}

void MinimapTerritoryPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (isClosing()) return;
    const rt::Ref<MinimapTerritoryPopup> self(this);
    _rival.end();
    _changing.end();
    EventMapPopup::closePopUp(std::move(closed), std::move(motion));
    leaveFlow();
}

// ---- the rival ----

void MinimapTerritoryPopup::onTimer() {
    if (_event.progress().territoryTime <= EventClock::now()) onTimerOver();
    const double left = std::floor((_event.progress().territoryTime - EventClock::now()) / 1000);
    _stunTimerText->setText(TimeFormat::formatTimeAbv(left, {TimeFormat::HOURS, true}));
}

void MinimapTerritoryPopup::onTimerOver() {
    Progress progress = _event.progress();
    const double period = Flow::capturePeriodOf(_event), overdue = EventClock::now() - progress.territoryTime;
    const bool wasStunned = progress.territoryStatus == Flow::RIVAL_STUNNED;
    double captures = std::min(std::floor(overdue / period) + !wasStunned, double(_nodes.size()));
    if (wasStunned) {
        progress.territoryStatus = Flow::RIVAL_ACTIVE;
        if (!_event.getGoals().empty())
            captures = std::min<double>(captures, _event.getGoals().back().amount);
    }
    progress.territoryTime = EventClock::now() + period - std::fmod(overdue, period);
    progress.save();

    for (int left = int(captures); left > 0; --left)
        aiClaimNode(left == 1 ? Capture::Animated : Capture::Quiet);
    _lost = Flow::getNodeCount(progress) - Flow::getNodeCount(_event.progress());
    showStatus(_event.progress());
}

// When the rival has its maximum number of nodes, it only marks nodes of its own.
int MinimapTerritoryPopup::nextTarget(const Progress& progress) const {
    const int count = int(_nodes.size()), marked = progress.eventModPosition;
    const auto stateOf = [&progress](int node) { return progress.territoryNodes[std::size_t(node)].toInt(); };
    int held = 0;
    for (int node = 0; node < count; ++node) held += node == marked || stateOf(node) == Flow::AI_CLAIMED;
    const bool isSated = double(held) / count >= _event.minimap->maxTerritoryPercentage;

    std::vector<int> targets;
    for (int node = 0; node < count; ++node)
        if (node != marked && !isJustWon(stateOf(node)) && (stateOf(node) == Flow::AI_CLAIMED) == isSated)
            targets.push_back(node);
    rt::Random& random = rt::runtime().random();
    return targets.empty() ? random.below(count) : random.pick(targets);
}

void MinimapTerritoryPopup::aiClaimNode(Capture capture) {
    Progress progress = _event.progress();
    const auto marked = std::size_t(progress.eventModPosition);
    const bool isShown =
        capture == Capture::Animated && progress.territoryNodes[marked].toInt() != Flow::AI_CLAIMED;
    progress.eventModPosition = nextTarget(progress);
    progress.territoryNodes[marked] = int(Flow::AI_CLAIMED);
    if (isShown) progress.territoryStatus = Flow::NODE_LOST;
    progress.save();
    if (!isShown) return initNodes(Changes::Settle);
    showStatus(progress);
    nodeChange(*_nodes[marked], Winner::Rival);
}

// ---- the picture ----

void MinimapTerritoryPopup::initNodes(Changes changes) {
    Progress progress = _event.progress();
    if (changes == Changes::Settle) {
        _changing.end();
        _particleField->removeEmitters();
        for (const auto& truck : std::exchange(_arrivals, {}))
            truck.with([](rt::DisplayObject& it) { it.dispose(); });
        if (progress.territoryStatus != Flow::RIVAL_STUNNED && !progress.completed)
            progress.territoryStatus = Flow::RIVAL_ACTIVE;
        for (rt::Value& node : progress.territoryNodes)
            if (isJustWon(node.toInt())) node = int(Flow::USER_CLAIMED);
        progress.save();
    }
    for (int i = 0; ContainerButton * node : _nodes) {
        const int state =
            std::clamp(progress.territoryNodes[std::size_t(i)].toInt(), 0, int(std::size(TRUCKS)) - 1);
        const bool isMarked = i++ == progress.eventModPosition;  // the player can defend a marked node
        const bool isSafe = !isMarked || progress.territoryStatus == Flow::RIVAL_STUNNED;
        if (const auto truck = node->children().front().as<rt::Image>())
            truck->setTexture(texture(TRUCKS[state]), rt::Image::Fit::KeepSize);
        node->setAlpha(1);
        node->setTouchable(!progress.completed && !isJustWon(state) &&
                           (state != Flow::USER_CLAIMED || !isSafe));
        if (isJustWon(state)) nodeChange(*node, Winner::Player);
    }
    showStatus(progress);
}

// Nodes that the player has just lost are reported first. The "_own" text is for a rival that already has its
// maximum number of nodes, and waits at one of them.
std::string MinimapTerritoryPopup::statusWords(const Progress& progress) const {
    constexpr int COMPLETED = 4;
    const std::vector<std::string>& texts = _event.minimap->territoryTexts;
    const int status = progress.territoryStatus;
    if (progress.completed) return localized(entryOf(texts, COMPLETED));
    if (_lost > 0 && (status == Flow::RIVAL_ACTIVE || status == Flow::NODE_LOST)) {
        const std::string words = entryOf(texts, Flow::NODE_LOST);
        return _lost == 1 ? localized(words) : Singleton::textManager().getText(words + "_some", _lost);
    }
    const rt::Value& marked = progress.territoryNodes[std::size_t(progress.eventModPosition)];
    const bool isItsOwn = status == Flow::RIVAL_ACTIVE && marked.toInt() == Flow::AI_CLAIMED;
    return localized(entryOf(texts, status) + (isItsOwn ? "_own" : ""));
}

void MinimapTerritoryPopup::showStatus(const Progress& progress) {
    const EventMiniMapDef& map = *_event.minimap;
    const int status = progress.territoryStatus, held = Flow::getNodeCount(progress);
    const auto next = std::ranges::find_if(map.goals, [&](const EventGoalDef& goal) {
        return goal.amount > held && !progress.hasCompleted(goal.id);
    });
    if (_pointsText) _pointsText->setText(std::to_string(held));
    if (_totalGoal && !map.goals.empty())
        _totalGoal->setText(std::to_string(next == map.goals.end() ? map.goals.back().amount : next->amount));

    _aiImage->setTexture(texture(entryOf(map.territoryImages, status)), rt::Image::Fit::KeepSize);
    _playerImage->setTexture(texture(entryOf(map.territoryPlayerImages, status)), rt::Image::Fit::KeepSize);
    _statusText->setText(statusWords(progress));

    if (status != Flow::RIVAL_STUNNED) {
        _stars.with([](rt::DisplayObject& stars) { stars.dispose(); });
        return showMarker(progress);
    }
    if (const auto routine = map.animations["stunned"].elements(); routine.size() == 3 && !_stars)
        stunnedStars({float(routine[1].toDouble()), float(routine[2].toDouble())});
}

void MinimapTerritoryPopup::showMarker(const Progress& progress) {
    const ContainerButton& node = *_nodes[std::size_t(progress.eventModPosition)];
    const bool isNew = !_marker;
    if (isNew) {
        _marker = &_sprite->add<rt::Image>(texture(_event.minimap->territoryHardLevel));
        _marker->setName("marker");
        _marker->setTouchable(false);
        _marker->alignPivot();
        _marker->setScale(0.7f);
    }
    const rt::Point place{node.x(), node.y() + _marker->height() / 2};
    isNew ? _marker->setPosition(place) : void(tween(*_marker, 1).position(place));
}

void MinimapTerritoryPopup::nodeChange(ContainerButton& node, Winner winner) {
    const rt::Point centre = node.bounds().center();
    node.setTouchable(false);
    _changing.tween(node, 0.5).alpha(0);
    playSound(Sounds::SOUND_CREATE_BOMB);
    const auto bursts = Singleton::particleEffects().createPresetEffects(*_particleField, centre, BURSTS);
    _changing.after(1, [bursts] { ParticleEffects::removePresetEffects(bursts); });
    _changing.after(1.5, [this, centre, winner, above = _sprite->indexOf(node) + 1] {
        const auto frames = Singleton::assetManager().getTextures(
            winner == Winner::Player ? "orlo_truck_000" : "tebbin_truck_000");
        auto& truck = _sprite->addChildAt(rt::make<rt::FrameClip>(frames, 7), above);
        truck.setTouchable(false);
        truck.alignPivot();
        truck.setPosition(centre);
        truck.setLoop(false);
        truck.play();
        _arrivals.emplace_back(truck);
        playSound(winner == Winner::Player ? Sounds::SOUND_USER_TRUCK_CAPTURED
                                           : Sounds::SOUND_ENEMY_TRUCK_CAPTURED);
    });
    _changing.after(2, [this] { initNodes(Changes::Settle); });
}

void MinimapTerritoryPopup::stunnedStars(rt::Point at) {
    auto& stars = _aiImage->parent()->add<rt::FrameClip>(
        Singleton::assetManager().getTextures("event9_stunnedStars"), 15);
    stars.setName("stunnedStars");
    stars.setTouchable(false);
    stars.alignPivot();
    stars.setPosition(at);
    stars.play();
    _stars = stars;
}

}  // namespace game
