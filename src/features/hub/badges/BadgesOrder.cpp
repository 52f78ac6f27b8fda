#include "features/hub/badges/BadgesOrder.h"

namespace game {

rt::Ref<IBadge> BadgesOrder::getNextBadge() {
    return _index < _badgesOrder.size() ? getBadge(_badgesOrder[_index++]) : nullptr;
}

rt::Ref<IBadge> BadgesOrder::getBadge(std::string_view) const {
    return nullptr;
}

}  // namespace game
