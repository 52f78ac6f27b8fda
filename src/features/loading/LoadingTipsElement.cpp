#include "features/loading/LoadingTipsElement.h"

#include "features/events/EventManager.h"
#include "features/navigation/RootScreen.h"
#include "features/navigation/UIManager.h"
#include "runtime/Runtime.h"
#include "services/SessionFlagsVO.h"
#include "services/assets/AssetManager.h"
#include "services/player/User.h"

namespace game {

std::optional<LoadingTipDef> LoadingTipsElement::chooseTip() {
    const RootScreen* root = Singleton::uiManager().rootScreen();
    if (!root) return std::nullopt;

    const std::string& mapEvent = Singleton::sessionFlags().minimapCurrentFlow;
    const TipOccasion occasion{.unlockedLevel = Singleton::user().unlockedLevelId(),
                               .screenID = std::string(root->activeScreenID()),
                               .levelMode = root->lastLevel().mode,
                               .mapEventId = Singleton::eventManager().isActive(mapEvent) ? mapEvent : "",
                               .hasDownloadedPictures =
                                   bool(Singleton::assetManager().getTextureAtlas("loadingTips_v1-0"))};

    const Config<LoadingTipsConfigVO> config = LoadingTipsConfigVO::get();
    const LoadingTipDef* tip = config->choose(occasion, rt::runtime().random());
    return tip ? std::optional(*tip) : std::nullopt;
}

void LoadingTipsElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("image", _image);
    b.need("text", _text);
}

void LoadingTipsElement::build() {
    UIBuilderUIElement::build();
    setName("loadingTip");
    _text->setText(localized(_tip.text));

    const rt::Rect place = _image->bounds();
    _image->setTexture(texture(_tip.image));
    _image->alignPivot();
    _image->setPosition(place.center());
    _image->setScale(place.height / _image->texture().height());
}

}  // namespace game
