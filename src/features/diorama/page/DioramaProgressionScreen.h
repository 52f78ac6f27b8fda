#pragma once

#include "features/diorama/flow/ProgressStates.h"
#include "features/diorama/page/DioramaPage.h"

namespace game {

// Home in the star form. It has no rules of its own: it hands the controllers to its buttons and its flow.
class DioramaProgressionScreen : public DioramaPage {
public:
    explicit DioramaProgressionScreen(DioramaControllers controllers)
        : DioramaPage("DioramaProgressionScreen"), _controllers(std::move(controllers)) {}

    std::vector<std::string> assetsToLoad() override;
    std::vector<rt::Name> skeletonsToLoad() const override;
    void postInit(MainMapTopElement&, MainMapBottomElement&) override;

private:
    DioramaControllers _controllers;
    rt::Ref<DioramaSwapperState> _swapperState = rt::make<DioramaSwapperState>(_controllers, *this);
};

}  // namespace game
