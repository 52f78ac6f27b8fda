#include "features/rewards/FirstTryWinConfigVO.h"

namespace game {

Config<FirstTryWinConfigVO> FirstTryWinConfigVO::get() {
    return BootstrapConfig::getConfig<FirstTryWinConfigVO>(ConfigsNames::FIRST_TRY_WIN_CONFIG);
}

const rt::FieldList& FirstTryWinConfigVO::fields() {
    using VO = FirstTryWinConfigVO;
    static const rt::FieldList list{
        {"enabled", &VO::enabled},
        {"minLevel", &VO::minLevel},
        {"ftueLevel", &VO::ftueLevel},
        {"rewardMultiplier", &VO::rewardMultiplier},
        {"useExtraRewards", &VO::useExtraRewards},
        {"extraRewards", &VO::extraRewards},
        {"currencyEnabled", &VO::currencyEnabled},
        {"eventsBadges", &VO::eventsBadges},
        {"showTopHud", &VO::showTopHud},
        {"pregamePopupHeader", &VO::pregamePopupHeader},
        {"postgamePopupHeader", &VO::postgamePopupHeader},
        {"losegamePopupHeader", &VO::losegamePopupHeader},
        {"skipFanfarePosition", &VO::skipFanfarePosition},
        {"ciclingEventsBarDuration", &VO::ciclingEventsBarDuration},
        {"ciclingEventsTransitionDuration", &VO::ciclingEventsTransitionDuration},
        {"ciclingEventsFadeInDuration", &VO::ciclingEventsFadeInDuration},
        {"ciclingEventsFadeOutDuration", &VO::ciclingEventsFadeOutDuration},
        {"oomTransitionDuration", &VO::oomTransitionDuration},
        {"oomChangeDuration", &VO::oomChangeDuration},
        {"shakeActive", &VO::shakeActive},
        {"shakingDuration", &VO::shakingDuration},
        {"shakingIntensity", &VO::shakingIntensity},
        {"shakingTimes", &VO::shakingTimes},
    };
    return list;
}

}  // namespace game
