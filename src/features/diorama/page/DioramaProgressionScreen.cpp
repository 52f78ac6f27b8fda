#include "features/diorama/page/DioramaProgressionScreen.h"

#include "features/diorama/flow/DioramaScreenFlowFactory.h"
#include "features/diorama/page/ProgressionButton.h"
#include "features/diorama/scene/DioramaNewBackground.h"

namespace game {

std::vector<std::string> DioramaProgressionScreen::assetsToLoad() {
    std::vector<std::string> scenes = _swapperState->assetsToLoad();
    scenes.emplace_back("dioramaTutorials");
    return scenes;
}

std::vector<rt::Name> DioramaProgressionScreen::skeletonsToLoad() const {
    return DioramaScene::castOf(_controllers.diorama->currentDiorama().layout());
}

void DioramaProgressionScreen::postInit(MainMapTopElement& topBar, MainMapBottomElement& bottomBar) {
    // The stars' button comes first: the tutorial takes the first "_claimButton" that it finds.
    const auto stars = rt::make<StarsProgressionButton>(_controllers);
    const auto chest = rt::make<ChestProgressionButton>(_controllers);
    addControls(topBar, bottomBar, {stars, chest}, NotificationType::DIORAMA_SCREEN_FLOW_UPDATE);
    _swapperState->postInit();
    on(*this, DioramaSpot::TAPPED, [stars = rt::Weak<ProgressionButton>(stars)] {
        stars.with([](ProgressionButton& button) { button.press(); });
    });

    const DioramaScreenFlowFactory factory(
        _controllers, {_levelWinState, _swapperState, rt::make<CRMState>(promoPlace()), _badgesState,
                       rt::make<UpdateProgressionButtonState>(_controllers, *stars, *chest)});
    _flow = rt::make<DioramaScreenFlow>(factory.getFlow());
}

}  // namespace game
