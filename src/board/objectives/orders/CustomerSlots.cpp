#include "board/objectives/orders/CustomerSlots.h"

#include "board/session/Board.h"

namespace game {
namespace {

constexpr rt::Name ALWAYS_FIRST = "grisk";

bool isWaiting(const Customer& customer) {
    return customer.state() == Customer::State::INACTIVE && !customer.goal().isComplete();
}

}  // namespace

void CustomerSlots::init(int slotCount) {
    _slots.assign(std::size_t(slotCount), nullptr);
}

void CustomerSlots::reset() {
    _slots.clear();
    _customers.clear();
}

void CustomerSlots::createCustomersFromGoals(Board& board) {
    for (const bool jumpsQueue : {true, false})
        for (std::size_t i = 0; i < board.goals.size(); ++i)
            if ((board.goals[i].armature == ALWAYS_FIRST) == jumpsQueue)
                _customers.emplace_back(board, int(i) + 1);
}

int CustomerSlots::getNumberOfCustomersInState(Customer::State state) const {
    return int(std::ranges::count(_customers, state, &Customer::state));
}

int CustomerSlots::openSlots() const {
    return int(std::ranges::count(_slots, nullptr));
}

bool CustomerSlots::activateNextCustomer() {
    const auto next = std::ranges::find_if(_customers, isWaiting);
    if (next == _customers.end() || openSlots() == 0) return false;
    next->activate(lockCustomerSlot(*next));
    return true;
}

void CustomerSlots::removeServedCustomers() {
    for (Customer*& customer : _slots)
        if (customer && !customer->active()) customer = nullptr;
}

// The only customer of a level stands in the middle.
int CustomerSlots::lockCustomerSlot(Customer& customer) {
    const auto slot =
        customerCount() == 1 ? _slots.begin() + std::ssize(_slots) / 2 : std::ranges::find(_slots, nullptr);
    *slot = &customer;
    return int(slot - _slots.begin());
}

}  // namespace game
