// STAND-IN
#pragma once
#include "runtime/display/Container.h"

namespace game {

class BadgesOrder;

// No event is featured.
class DioramaExtraEventPanel : public rt::Container {
public:
    explicit DioramaExtraEventPanel(const BadgesOrder&) {}

    bool inited = false;  // it has something to show
};

}  // namespace game
