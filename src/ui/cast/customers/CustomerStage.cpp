#include "ui/cast/customers/CustomerStage.h"

namespace game {

CustomerStage::CustomerStage(const CastLayers& layers, const CounterPlaces& places)
    : _frontLayer(layers.front), _topLayer(layers.topUI), _places(places) {
    setName("customerStage");
}

CustomerView* CustomerStage::customer(int number) const {
    return number >= 1 && number <= std::ssize(_customers) ? _customers[number - 1].get() : nullptr;
}

void CustomerStage::addCustomer(rt::Ref<CustomerView> view) {
    _customers.push_back(view);
    on(*view, ObjectiveView::GONE, [this, number = int(_customers.size())] { onGone(number); });
    addChild(std::move(view));
}

void CustomerStage::call(int number, int slot) {
    CustomerView* view = customer(number);
    if (!view || slot < 0 || slot >= std::ssize(_queues)) return;
    view->reserve({slot, _places.ENTER_LOCATION, _places.ofSlot(slot), _frontLayer, _topLayer});
    _queues[slot].push_back(number);
    admit();
}

void CustomerStage::open() {
    _open = true;
    admit();
}

void CustomerStage::react(int number, rt::Name trigger) {
    if (CustomerView* view = customer(number)) view->react(trigger);
}

void CustomerStage::admit() {
    if (!_open || _closed) return;
    for (const std::vector<int>& queue : _queues)
        if (!queue.empty() && !customer(queue.front())->isActive()) customer(queue.front())->activate();
}

void CustomerStage::onGone(int number) {
    _customers[number - 1] = nullptr;
    for (std::vector<int>& queue : _queues) std::erase(queue, number);
    admit();
    if (!_closed) send(CUSTOMER_REMOVED);
}

void CustomerStage::sendEveryoneHome() {
    _closed = true;
    for (const rt::Ref<CustomerView>& view : std::vector(_customers))
        if (view) view->leaveDisappointed();
}

void CustomerStage::clear() {
    _closed = true;
    for (const rt::Ref<CustomerView>& view : std::vector(_customers))
        if (view) view->leave();
}

}  // namespace game
