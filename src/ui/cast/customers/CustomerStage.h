#pragma once
#include "ui/cast/customers/Counter.h"
#include "ui/cast/customers/CustomerView.h"

namespace game {

// The customers of a level on screen. The rules give a place away as soon as its customer is served; here the
// next one waits until it is really free.
class CustomerStage : public rt::Container {
public:
    static constexpr rt::Message<> CUSTOMER_REMOVED{"customerRemoved"};

    CustomerStage(const CastLayers&, const CounterPlaces&);

    void addCustomer(rt::Ref<CustomerView>);  // in the order of the level's goals
    void call(int number, int slot);
    void open();  // nobody walks in before
    void react(int number, rt::Name trigger);

    void sendEveryoneHome();  // the level is lost
    void clear();             // the level is won, whoever is still there

    CustomerView* customer(int number) const;  // none once he has left

private:
    void admit();  // whoever waits for a free place, all at once
    void onGone(int number);

    rt::Weak<rt::Container> _frontLayer, _topLayer;
    CounterPlaces _places;
    std::vector<rt::Ref<CustomerView>> _customers;
    std::array<std::vector<int>, 3> _queues;  // of each slot, by number; the first may stand there
    bool _open = false, _closed = false;
};

}  // namespace game
