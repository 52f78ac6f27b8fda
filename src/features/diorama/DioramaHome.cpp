#include "features/diorama/DioramaHome.h"

#include "features/hub/MainMapConfigVO.h"
#include "features/hub/MainMapLevelButton.h"
#include "features/hub/bars/MainMapBottomElement.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/title/Scenery.h"

namespace game {
namespace {

class PlainHomePage : public IMainMapScreen {
public:
    PlainHomePage() : IMainMapScreen("PlainHomePage", "hub_deck") {}

    std::string_view getScreenId() const override { return MainMapScreenTypes::DIORAMA_SCREEN; }
    std::vector<rt::Name> skeletonsToLoad() const override { return {"vessa", "nubbley"}; }

    rt::Ref<rt::DisplayObject> getBackground(float, float) override {
        return rt::make<Scenery>("hub_sky", Scenery::Fit::Cover);
    }

    void postInit(MainMapTopElement&, MainMapBottomElement& bottomBar) override {
        _bottomBar = &bottomBar;
        _levelButton = &parent()->add<MainMapLevelButton>();
        _levelButton->alignPivot();
        windowResized();
        _levelButton->init();
    }

    void windowResized() override {
        _levelButton->setScale(_bottomBar->scale());
        _levelButton->setPosition(_bottomBar->bounds().center().x,
                                  _bottomBar->y() - _levelButton->height() * 2 / 3);
    }

    void enabled(bool shown) override {
        if (shown) after(0, [] { Singleton::popupFlowManager().afterMapReady(); });
    }

private:
    MainMapBottomElement* _bottomBar = nullptr;
    MainMapLevelButton* _levelButton = nullptr;
};

}  // namespace

DioramaHome DioramaHome::make() {
    return {rt::make<PlainHomePage>(), rt::make<IAlbumDioramaController>()};
}

}  // namespace game
