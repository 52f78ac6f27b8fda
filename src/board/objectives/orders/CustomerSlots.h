#pragma once
#include "board/objectives/orders/Customer.h"

#include <span>
#include <vector>

namespace game {

// The queue of a level's customers, and the places at the counter.
class CustomerSlots {
public:
    void init(int slotCount);
    void reset();
    void createCustomersFromGoals(Board&);

    std::span<Customer> customers() { return _customers; }  // in the order in which they come
    std::span<const Customer> customers() const { return _customers; }
    int customerCount() const { return int(_customers.size()); }
    int getNumberOfCustomersInState(Customer::State) const;
    int openSlots() const;

    bool activateNextCustomer();  // false when the queue is empty or no place is free
    void removeServedCustomers();

private:
    int lockCustomerSlot(Customer&);

    std::vector<Customer> _customers;
    std::vector<Customer*> _slots;  // null where the place is free
};

}  // namespace game
