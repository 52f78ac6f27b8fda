#include "features/hub/ComingPage.h"

#include "features/hub/MainMapConfigVO.h"
#include "features/title/Actor.h"
#include "runtime/display/Quad.h"
#include "runtime/display/SlicedImages.h"

namespace game {

void ComingPage::bind(rt::Binder& b) {
    IMainMapScreen::bind(b);
    b.need("title", _title);
    b.need("body", _body);
    b.need("wares", _wares);
    b.need("keeper", _keeper);
    b.need("homeButton", _homeButton);
}

void ComingPage::init() {
    IMainMapScreen::init();
    const std::string key = "coming_" + std::string(_screenId);
    _title->setText(localized(key + "_title"));
    _body->setText(localized(key + "_body"));
    for (std::size_t i = 0; i < std::min(_look.wares.size(), _wares->children().size()); ++i)
        if (const auto ware = _wares->children()[i].as<rt::Image>())
            ware->setTexture(texture(_look.wares[i]), rt::Image::Fit::KeepSize);
    _keeper->add<Actor>(Actor::Role{.rig = _look.keeper.text(), .shadowWidth = 190});
    tap(_homeButton, [] {
        bus().send(NotificationType::CHANGE_CURRENT_SCREEN, std::string(MainMapScreenTypes::DIORAMA_SCREEN));
    });
}

rt::Ref<rt::DisplayObject> ComingPage::getBackground(float width, float height) {
    const auto background = rt::make<rt::Container>();
    background->add<rt::Quad>(width, height).setVerticalGradient({_look.top}, {_look.bottom});
    auto& pattern = background->add<rt::Tiled>(texture("loading_icon_pattern"));
    pattern.setSize(width, height);
    pattern.setAlpha(0.1f);
    return background;
}

}  // namespace game
