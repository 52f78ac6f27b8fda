#include "features/loading/LoadingGameScreenBackground.h"

#include "features/title/TitleBackground.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "services/assets/AssetManager.h"
#include "services/config/ThemeManager.h"
#include "ui/UIBuilderUIElement.h"

namespace game::LoadingGameScreenBackground {
namespace {

constexpr float GLOW_SCALE = 5;
constexpr float ICONS_SCALE = 1.3f;

class LoadingBackgroundElement : public UIBuilderUIElement {
public:
    explicit LoadingBackgroundElement(rt::Color iconColor)
        : UIBuilderUIElement("LoadingBackgroundElement", "generic_loading_screen_background",
                             Scaling::ToParent),
          _iconColor(iconColor) {}

private:
    void bind(rt::Binder& b) override {
        UIBuilderUIElement::bind(b);
        b.need("iconContainer", _iconContainer);
    }
    void build() override {
        UIBuilderUIElement::build();
        _iconContainer->setTint(_iconColor);
        _iconContainer->setScale(ICONS_SCALE);
        alignPivot();
    }

    rt::Color _iconColor;
    rt::Container* _iconContainer = nullptr;
};

}  // namespace

Parts createBackground(rt::Container& container, OldChildren oldChildren) {
    if (oldChildren == OldChildren::Remove) container.removeChildren();
    const rt::Rect stage = rt::Rect::of(rt::runtime().stage().size());
    ThemeManager& theme = Singleton::themeManager();

    const Parts parts{container.add<rt::Quad>(stage.width, stage.height, theme.getThemedColor("background")),
                      container.add<rt::Image>(Singleton::assetManager().getTexture("vip_background_glow")),
                      container.add<LoadingBackgroundElement>(theme.getThemedColor("icons"))};
    parts.glow.alignPivot();
    parts.glow.setPosition(stage.center());
    parts.glow.setScale(GLOW_SCALE);
    parts.glow.setTint(theme.getThemedColor("glow"));
    parts.icons.setPosition(stage.center());
    return parts;
}

void createTitleBackground(rt::Container& container) {
    container.removeChildren();
    container.add<TitleBackground>();
}

}  // namespace game::LoadingGameScreenBackground
