#include "features/diorama/flow/DioramaScreenFlowFactory.h"

#include "features/diorama/flow/CommonStates.h"
#include "features/diorama/flow/ProgressStates.h"
#include "features/diorama/tutorial/TutorialScripts.h"

#include <algorithm>

namespace game {

using namespace DioramaAnimationOrder;

std::vector<std::string_view> DioramaScreenFlowFactory::getFlowConfig() const {
    std::vector order{WIN_LEVEL_ANIMATION, STICKER_PLACED, STICKER_REWARDS_CLAIM};
    if (_userType == DioramaTutorialController::USER_NEW)
        order = {TUTORIAL_NP_P1_S1,     WIN_LEVEL_ANIMATION,     TUTORIAL_NP_P1_S3, STICKER_PLACED,
                 STICKER_REWARDS_CLAIM, TUTORIAL_NP_P1_S6_to_S8, TUTORIAL_NP_P2_S9};
    if (_userType == DioramaTutorialController::USER_EXISTING)
        order = {TUTORIAL_EP_P1_S1_to_S6, WIN_LEVEL_ANIMATION, TUTORIAL_EP_P1_S7, STICKER_PLACED,
                 STICKER_REWARDS_CLAIM};

    order.insert(order.end(),
                 {COMPLETE_DIORAMA, DIORAMA_CONTENT_UNLOCK, SWAP_DIORAMA_ANIMATION, UPDATE_PROGRESSION_BUTTON,
                  DIORAMA_REWARDS_CLAIM, PENDING_PURCHASE, DEEP_LINK, CASCADE_SALES, RACE_EVENT, POPUPS, CRM,
                  BADGES_ANIMATION, TUTORIAL_DLC, OLD_TUTORIALS});
    return order;
}

DioramaScreenFlow::States DioramaScreenFlowFactory::getFlow() const {
    using rt::make;
    constexpr FlowReport REPORT = NotificationType::DIORAMA_SCREEN_FLOW_UPDATE;
    DioramaScreenFlow::States all{make<EmptyState>(STICKER_PLACED),
                                  make<ClaimStickerRewardsState>(_controllers.diorama),
                                  make<CompleteDioramaState>(_controllers),
                                  make<ContentUnlockPopupState>(_controllers.contentUnlock),
                                  make<ClaimDioramaRewardsState>(_controllers.diorama),
                                  make<PendingPurchasesState>(REPORT),
                                  make<DeepLinkState>(REPORT),
                                  make<CascadeSalesState>(REPORT),
                                  make<RaceEventState>(REPORT),
                                  make<PopupFlowState>(REPORT),
                                  make<TutorialManagerStep>(REPORT),
                                  make<Tutorial_DLC>(_controllers),
                                  make<Tutorial_NP_P1_S1>(_controllers),
                                  make<Tutorial_NP_P1_S3>(_controllers),
                                  make<Tutorial_NP_P1_S6_to_S8>(_controllers),
                                  make<Tutorial_NP_P2_S9>(_controllers),
                                  make<Tutorial_EP_P1_S1_to_S6>(_controllers),
                                  make<Tutorial_EP_P1_S7>(_controllers)};
    all.insert(all.end(), _ofThePage.begin(), _ofThePage.end());

    DioramaScreenFlow::States inOrder;
    for (const std::string_view name : getFlowConfig())
        std::ranges::copy_if(all, std::back_inserter(inOrder),
                             [name](const auto& state) { return state->name() == name; });
    return inOrder;
}

}  // namespace game
