// STAND-IN
#pragma once
#include "features/promotions/IronSourceManager.h"

namespace game {

// The adverts of cloud games: there are none either.
class FacebookAdvertisementManager : public IronSourceManager {
public:
    static constexpr rt::Name NAME = "FacebookAdvertisementManager";
};

}  // namespace game
