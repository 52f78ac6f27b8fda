#pragma once
#include "ui/developer/GenericTextViewPopup.h"
#include "ui/screens/LayoutUtils.h"

namespace game {

// Why an advert between levels would show now, or not.
class DEVInterstitialInfo : public GenericTextViewPopup {
public:
    explicit DEVInterstitialInfo(std::string log)
        : GenericTextViewPopup(std::move(log),
                               {0.9f * LayoutUtils::stageWidth(), 0.8f * LayoutUtils::stageHeight()}) {}
};

}  // namespace game
