#pragma once
#include "ui/cast/customers/Counter.h"
#include "ui/cast/customers/CustomerView.h"

namespace game {

// The customers of a level on screen. The rules give a place to the next customer as soon as one is served;
// here the next one waits until the place is really free.
class CustomerStage : public rt::Container {
public:
    static constexpr rt::Message<> CUSTOMER_REMOVED{"customerRemoved"};

    CustomerStage(const CastLayers&, const CounterPlaces&);

    void addCustomer(rt::Ref<CustomerView>);  // in the order of the level's goals
    void call(int number, int slot);
    void open();  // customers walk in only after this
    void react(int number, rt::Name trigger);

    void sendEveryoneHome();  // the level is lost
    void clear();             // removes all customers at once

    CustomerView* customer(int number) const;  // null once the customer has left

private:
    void admit();  // lets in every customer whose place is free
    void onGone(int number);

    rt::Weak<rt::Container> _frontLayer, _topLayer;
    CounterPlaces _places;
    std::vector<rt::Ref<CustomerView>> _customers;
    std::array<std::vector<int>, 3> _queues;  // customer numbers by slot; the first is served, the rest wait
    bool _open = false, _closed = false;
};

}  // namespace game
