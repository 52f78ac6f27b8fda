#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

// "FirstTryWinConfig": what a first win pays, and settings of the popups before and after a level.
struct FirstTryWinConfigVO {
    static Config<FirstTryWinConfigVO> get();

    bool enabled = false;
    int minLevel = 0;
    int ftueLevel = 0;
    rt::Value rewardMultiplier;  // stars, or "default" -> multiplier
    bool useExtraRewards = false;
    std::vector<rt::Value> extraRewards;
    bool currencyEnabled = false;  // a first win also pays its stars as a currency

    bool eventsBadges = false;
    bool showTopHud = false;
    rt::Value pregamePopupHeader, postgamePopupHeader, losegamePopupHeader;  // level mode -> texture
    std::vector<std::string> skipFanfarePosition;

    // Seconds.
    double ciclingEventsBarDuration = 0, ciclingEventsTransitionDuration = 0;
    double ciclingEventsFadeInDuration = 0, ciclingEventsFadeOutDuration = 0;
    double oomTransitionDuration = 0, oomChangeDuration = 0;

    bool shakeActive = false;
    int shakingDuration = 0, shakingIntensity = 0, shakingTimes = 0;

    static const rt::FieldList& fields();
};

}  // namespace game
