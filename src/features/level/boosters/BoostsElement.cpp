#include "features/level/boosters/BoostsElement.h"

#include "board/session/GameController.h"
#include "features/level/boosters/BoostSlot.h"
#include "features/level/boosters/BoosterManager.h"
#include "features/level/boosters/BoosterOffer.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "services/bus/BoardEventType.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/NotificationRecords.h"
#include "services/player/User.h"
#include "services/sound/SoundIds.h"
#include "services/sound/SoundNotification.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr std::string_view POSITION_PRIORITY[] = {
    "single_block_breaker", "row_breaker",     "column_breaker", "swap_anywhere",    "bomb_breaker",
    "bonus_detonator",      "shuffle_booster", "undo_move_spam", "plus_extra_moves", "whip_breaker"};
constexpr rt::Point MIDDLE{320, 26};
constexpr float SLOT_SCALE = 0.7f, SLOT_PITCH = 104;

long rankOf(const std::string& boost) {
    const auto found = std::ranges::find(POSITION_PRIORITY, boost);
    return found == std::end(POSITION_PRIORITY) ? -1 : found - std::begin(POSITION_PRIORITY);
}

void command(const std::string& text) {
    Singleton::gameCommandDispatcher().executeCommandFromString(text);
}

}  // namespace

BoostsElement::Stock BoostsElement::stockFor(const rt::Value& allowance) {
    if (allowance.isNothing()) return {NORMAL, Singleton::user().gameBoosters()};
    rt::Value amounts = allowance["boosters"];  // {"row_breaker": 3}, or a list of {type, amount}
    if (amounts.isArray()) {
        amounts = rt::Value::object();
        for (const rt::Value& entry : allowance["boosters"].elements())
            amounts.set(entry["type"].text(), entry["amount"]);
    }
    return {UNLIMITED, amounts, allowance["move_interval"].toInt(), allowance["uses_per_move"].toInt()};
}

BoostsElement::BoostsElement(Stock stock, std::vector<std::string> levelBoosts)
    : _stock(std::move(stock)), _levelBoosts(std::move(levelBoosts)) {
    std::ranges::stable_sort(_levelBoosts, {}, rankOf);
    if (_levelBoosts.size() > MOST_SLOTS) _levelBoosts.resize(MOST_SLOTS);
}

void BoostsElement::build() {
    Container::build();
    setName("boosterBar");
    setTouchable(false);
    addSlots();
    listen();
    onCurrentBoosterChange();
    testInstance = this;
}

void BoostsElement::addSlots() {
    for (const std::string& boost : _levelBoosts) {
        const std::size_t index = _boostSlots.size();
        auto& slot = add<BoostSlot>(BoostSlot::BOOSTERS, boost, _stock.amounts[boost].toInt(), buyMode());
        slot.init();
        slot.setName("boostSlot" + std::to_string(index));
        slot.setScale(SLOT_SCALE);
        slot.setPosition(MIDDLE +
                         rt::Point{SLOT_PITCH * (float(index) - float(_levelBoosts.size() - 1) / 2), 0});
        on(slot, BoostSlot::PICKED, [this, index] { onPicked(*_boostSlots[index]); });
        _boostSlots.push_back(&slot);
    }
}

void BoostsElement::listen() {
    on(bus(), BoardEventType::BOARD_SLIDE_IN_COMPLETE, [this] { setTouchable(true); });
    on(bus(), CURRENT_BOOSTER_CHANGE, [this] { onCurrentBoosterChange(); });
    on(bus(), BOOSTER_USED, [this](const std::string& boost) { onBoosterUsed(boost); });
    on(bus(), BOOSTERS_CHANGE, [this](const BoostersChange& change) { onBoostersChange(change); });
    on(bus(), BoardEventType::SHUFFLING, [this] { enableAll(false); });
    on(bus(), BoardEventType::BONUS_DETONATE, [this] { enableAll(false); });
    on(bus(), SHUFFLE_ANIMATION_COMPLETE, [this] { enableAll(!_locked); });
    on(bus(), BoardEventType::SHUFFLE_FAIL, [this] { enableAll(!_locked); });
    on(bus(), BONUS_DETONATOR_ANIMATION_COMPLETE, [this] { enableAll(!_locked); });
    if (buyMode() == UNLIMITED) on(bus(), GameLoopEvent::REDUCE_COMPLETE, [this] { onReduceComplete(); });

    // The bar hides for the celebration.
    on(bus(), PLAY_FANFARE, [this] { tween(0.3).alpha(0).then([this] { setVisible(false); }); });
}

BoostSlot* BoostsElement::slotOf(std::string_view boost) const {
    const auto found = std::ranges::find(_boostSlots, boost, &BoostSlot::boost);
    return found == _boostSlots.end() ? nullptr : *found;
}

void BoostsElement::update() {
    for (BoostSlot* slot : _boostSlots) slot->update();
}

void BoostsElement::enableAll(bool enabled) {
    for (BoostSlot* slot : _boostSlots) slot->setEnabled(enabled);
}

// ---- taking and putting back ----

void BoostsElement::onPicked(BoostSlot& slot) {
    if (!Singleton::gameController().board().interactable() || BoosterManager::instance().activated()) return;
    _latestTouchedBoost.clear();
    if (_selectedBoost) {
        bus().send(BOOSTER_UNSELECTED);
        return command("cancel_booster");
    }

    SoundNotification::play(SoundIds::SOUND_BOOSTER_BUTTON_READY);
    bus().send(BOOSTER_SELECTED);
    if (slot.count() > 0 || Singleton::user().infiniteBoosterIsActive(slot.boost())) return take(slot);
    if (buyMode() != NORMAL) return;
    _latestTouchedBoost = slot.boost();
    offerBooster(User::BOOSTER, slot.boost(), guarded([this, boost = slot.boost()](std::optional<int> price) {
                     _latestTouchedBoost.clear();
                     if (price) slotOf(boost)->showPrice(*price);
                 }));
}

void BoostsElement::take(BoostSlot& slot) {
    command("booster -type " + slot.boost());
}

// The selected slot always follows the manager's current booster.
void BoostsElement::onCurrentBoosterChange() {
    const AbstractBooster* inHand = BoosterManager::instance().currentBooster();
    BoostSlot* selected = inHand ? slotOf(inHand->type) : nullptr;
    if (std::exchange(_selectedBoost, selected) == selected) return;
    for (BoostSlot* slot : _boostSlots) {
        slot->setSelected(slot == selected);
        slot->setEnabled(selected ? slot == selected : !_locked);
    }
}

// ---- paying ----

void BoostsElement::onBoosterUsed(const std::string& boost) {
    ++_uses_during_current_move;
    if (!_selectedBoost) return;
    _moves = 0;
    if (buyMode() == NORMAL) return Singleton::user().adjustBooster(User::BOOSTER, boost, -1);
    _locked = _uses_during_current_move >= _stock.uses_per_move;
    _stock.amounts.set(boost, std::max(_selectedBoost->count() - 1, 0));
    bus().send(BOOSTERS_CHANGE, {.boosters = _stock.amounts});
}

// A level that gives its own boosters ignores the player's stock. That stock changes during the level too,
// for example when the pre-level boosters are paid for.
void BoostsElement::onBoostersChange(const BoostersChange& change) {
    if (buyMode() == NORMAL) _stock.amounts = change.boosters;
    for (BoostSlot* slot : _boostSlots) slot->setCount(_stock.amounts[slot->boost()].toInt());

    const bool bought = change.purchased && change.type == User::BOOSTER;
    if (!bought || change.boost != _latestTouchedBoost) return;
    if (BoostSlot* slot = slotOf(std::exchange(_latestTouchedBoost, {}))) take(*slot);
}

// The board also settles after a booster, and sometimes more than once in a move. So a move is counted only
// if the player has swapped pieces since the last call.
void BoostsElement::onReduceComplete() {
    const int swaps = Singleton::gameController().board().swapCount();
    if (std::exchange(_swapsSeen, swaps) == swaps) return;
    _uses_during_current_move = 0;
    ++_moves;
    if (_stock.move_interval > 0 && _moves % _stock.move_interval != 0) return;
    _moves = 0;
    _locked = false;
    enableAll(true);
}

void BoostsElement::testRandomBoosterSelection() {
    if (_boostSlots.empty()) return;
    const int index = std::min(rt::runtime().random().below(int(_boostSlots.size())), 2);
    _boostSlots[index]->button()->bubble(rt::TRIGGERED);
}

}  // namespace game
