// Who is served, and when
//
// Every goal of the level is one customer. Three of them stand at the counter, and only their orders are
// counted; the others queue. A customer is served the moment the last piece of the order breaks, and gives up
// the place when that move ends. The next in the queue takes the place, and can be served from then on.
//
// None of this waits for the characters on screen, who are always some seconds behind: a customer may still
// be drinking when the rules have already called the next. That way a level plays the same with and without a
// picture. Only the fanfare of a won level waits for the characters: it begins when the last of them has
// left.
#include "board/objectives/orders/OrderFulfillmentManager.h"

#include "board/model/GameObjectUtil.h"
#include "board/pieces/components/CollectibleComponent.h"
#include "board/session/Board.h"

namespace game {
namespace {

constexpr double LONGEST_FAREWELL = 15;

bool wantsPowerups(const Customer& customer) {
    return customer.goal().object_type == LevelRequirementDef::POWERUPS;
}

std::string keyOf(const LevelRequirementDef& goal) {
    std::string key(goal.object_type);
    if (goal.object_type == GameObjectType::MATCH_OBJECT) key.append("_").append(nameOf(goal.color));
    return key;
}

}  // namespace

OrderFulfillmentManager::OrderFulfillmentManager(Board& board, rt::Name mode)
    : _board(board), _mode(mode), _aiMatchCalculator(board) {}

void OrderFulfillmentManager::init() {
    reset();
    _customerSlots.init(getCustomerLimit());
    _customerSlots.createCustomersFromGoals(_board);
    _maxGoalsRemaining = countObstructions();
    listenTo(_board.bus());
}

void OrderFulfillmentManager::reset() {
    stopListening();
    _customerSlots.reset();
    _customersRemoved = 0;
    _secondsSinceWin = 0;
    _openingOver = false;
    _fanfareReleased = false;
}

Recollection OrderFulfillmentManager::remember() {
    std::vector<Customer::Progress> before;
    for (const Customer& customer : customers()) before.push_back(customer.progress());
    return [this, before = std::move(before)] {
        for (std::size_t i = 0; i < before.size(); ++i) _customerSlots.customers()[i].goBackTo(before[i]);
    };
}

// ---- counting ----

// A piece counts for only one order. An order for special pieces of any kind is tried last, because another
// customer may want exactly this kind.
void OrderFulfillmentManager::updateGoal(GameObject& piece) {
    Customer* powerupCustomer = nullptr;
    for (Customer& customer : _customerSlots.customers()) {
        if (!customer.active()) continue;
        if (!wantsPowerups(customer))
            incrementCustomerGoal(customer, piece);
        else if (!powerupCustomer && canIncrementGoal(customer.goal(), piece))
            powerupCustomer = &customer;
    }
    if (powerupCustomer) incrementCustomerGoal(*powerupCustomer, piece);
}

void OrderFulfillmentManager::incrementCustomerGoal(Customer& customer, GameObject& piece) {
    if (!canIncrementGoal(customer.goal(), piece)) return;
    updateGoalValues(customer, piece);
    for (int unit = 0; unit < piece.multiplier; ++unit) dispatchCollectGoal(piece, customer);
}

bool OrderFulfillmentManager::canIncrementGoal(const LevelRequirementDef& goal, const GameObject& piece) {
    return GameObjectUtil::matchesObject(goal, &piece) && !goal.isComplete() &&
           !CollectibleComponent::collected(piece);
}

void OrderFulfillmentManager::updateGoalValues(Customer& customer, GameObject& piece) {
    customer.goal().current += piece.multiplier;
    CollectibleComponent::markCollected(piece);
    if (!customer.goal().isComplete()) return;
    customer.complete();
    _board.matchManager().checkGameComplete();
}

// A customer who is still in the queue cannot be served.
bool OrderFulfillmentManager::takesNow(const LevelRequirementDef& goal) const {
    return !goal.isComplete() && std::ranges::any_of(customers(), [&goal](const Customer& customer) {
        return customer.active() && &customer.goal() == &goal;
    });
}

void OrderFulfillmentManager::dispatchCollectGoal(const GameObject& piece, const Customer& customer) const {
    _board.bus().send(&BoardListener::onCollectGoal, piece, customer.goal());
}

// ---- progress ----

int OrderFulfillmentManager::customersLeft() const {
    return int(std::ranges::count(_board.goals, false, &LevelRequirementDef::isComplete));
}

double OrderFulfillmentManager::calculateGoalsRemainingRatio() {
    if (_mode == ObjectiveType::COLLECT_TARGET && _maxGoalsRemaining > 0)
        return double(_maxGoalsRemaining - countObstructions()) / _maxGoalsRemaining;
    if (_board.goals.empty()) return 1;

    double sum = 0;
    for (const LevelRequirementDef& goal : _board.goals) {
        _requirementGoalsLeft[keyOf(goal)] = goal.left();
        sum += goal.value > 0 ? double(goal.current) / goal.value : 1;
    }
    return sum / double(_board.goals.size());
}

int OrderFulfillmentManager::countObstructions() const {
    int hits = 0;
    for (const GameObject* target : _board.objects(Layer::TARGETS))
        for (const GameObject* cover : _board.objects(Layer::OBSTRUCTIONS))
            if (target->state.occupiedKeys[cover->key()]) hits += cover->layerCount() + 1;
    return hits;
}

// ---- coming and going ----

void OrderFulfillmentManager::activateNextCustomer() {
    while (_customerSlots.activateNextCustomer()) continue;
}

void OrderFulfillmentManager::onFinalizeMove() {
    if (countsMoves())
        for (Customer& customer : _customerSlots.customers()) customer.countMove();
    _customerSlots.removeServedCustomers();
    activateNextCustomer();
}

void OrderFulfillmentManager::customerRemoved() {
    ++_customersRemoved;
    releaseFanfareWhenDue();
}

void OrderFulfillmentManager::onTimePassed(double seconds) {
    if (!_board.matchManager().complete()) return;
    _secondsSinceWin += seconds;
    releaseFanfareWhenDue();
}

void OrderFulfillmentManager::releaseFanfareWhenDue() {
    if (!_board.matchManager().complete() || _fanfareReleased) return;
    const int served = _customerSlots.getNumberOfCustomersInState(Customer::State::COMPLETED);
    if (_customersRemoved < served && _secondsSinceWin < LONGEST_FAREWELL) return;
    _fanfareReleased = true;
    _board.matchManager().setObjectiveViewCleared();
}

// ---- reactions ----

void OrderFulfillmentManager::makeAllActiveCustomersReact(rt::Name reaction) const {
    for (const Customer& customer : customers())
        if (customer.active()) customer.react(reaction);
}

void OrderFulfillmentManager::onMatch(const MatchCombo& match) {
    if (!match.isPowerUpCombination()) return;
    for (const GameObject* piece : match.matches)
        if (piece->is(GameObjectType::RAINBOW) || piece->is(GameObjectType::DOUBLE_RAINBOW))
            makeAllActiveCustomersReact(REACT_RAINBOW);
}

void OrderFulfillmentManager::onMoveComplete() {
    if (_board.matchManager().moveLeft() < NERVOUS_MOVES_THRESHOLD)
        makeAllActiveCustomersReact(REACT_NERVOUS);
}

void OrderFulfillmentManager::onGameStateChanged(GameState state) {
    if (state == GameState::GAME_OVER) makeAllActiveCustomersReact(REACT_FAILED_LEVEL);
}

void OrderFulfillmentManager::onKeepPlaying(int) {
    makeAllActiveCustomersReact(REACT_KEEP_PLAYING);
}

}  // namespace game
