#include "ui/UIBuilder.h"

#include "data/Log.h"
#include "runtime/controls/Theme.h"
#include "runtime/display/Quad.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/config/BootstrapConfig.h"
#include "services/device/CrashUploader.h"
#include "services/texts/FontsManager.h"
#include "services/texts/TextManager.h"
#include "ui/BendableTextField.h"
#include "ui/ContainerButton.h"
#include "ui/FLTextField.h"
#include "ui/ImageButton.h"

namespace game {

namespace {

constexpr rt::Logger LOG = rt::getLogger("UIBuilder");
constexpr rt::Color INK = 0x2a1050, LACQUER = 0x5f45dc, GREEN = 0x4fb81e, TEXT_ON_CREAM = 0x4a2060;

class GameSource final : public rt::LayoutSource {
    rt::Texture texture(std::string_view name) override { return Singleton::assetManager().getTexture(name); }
    std::vector<rt::Texture> textures(std::string_view prefix) override {
        return Singleton::assetManager().getTextures(prefix);
    }
    rt::Value style(std::string_view name) override { return BootstrapConfig::getLayout("styles")[name]; }
    void localize(rt::DisplayObject& object, std::string_view key) override {
        DefaultLocalizationHandler::localize(object, Singleton::textManager().getLocalizedText(key));
    }
};

std::string_view drawingOf(rt::Skin skin) {
    switch (skin) {
    case rt::Skin::Button: return "button_secondary";
    case rt::Skin::SelectedButton: return "button_primary";
    case rt::Skin::Field: return "well";
    case rt::Skin::Track: return "progress_back";
    case rt::Skin::TrackFill: return "progress_fill";
    case rt::Skin::Knob: return "knob";
    case rt::Skin::Tick: return "check";
    case rt::Skin::ScrollThumb: return "scroll_thumb";
    case rt::Skin::Header: return "panel";
    }
    return {};
}

}  // namespace

rt::Ref<rt::LayoutRoot> UIBuilder::load(std::string_view layoutName, const rt::Binder& binder) {
    try {
        const rt::Value& document = BootstrapConfig::getLayout(layoutName);
        if (document.isNothing()) throw rt::LoadError("there is none of this name");
        GameSource source;
        return rt::buildLayout(document, source, binder);
    } catch (const rt::LoadError& error) {
        const std::string message = "Layout \"" + std::string(layoutName) + "\": " + error.what();
        LOG.error("%s", message.c_str());
        Singleton::crashUploader().uploadErrorException(message);
        return nullptr;
    }
}

rt::Ref<rt::LayoutRoot> UIBuilder::standInFor(const rt::Binder& binder) {
    constexpr float WIDTH = 600, ROW = 100, MARGIN = 20, INNER = WIDTH - 2 * MARGIN;
    auto root = rt::make<rt::LayoutRoot>();
    auto& panel = root->add<rt::Quad>(WIDTH, 1, LACQUER);
    auto& unseen = root->add<rt::Container>();
    unseen.setVisible(false);
    float y = MARGIN;
    for (const rt::Ref<rt::DisplayObject>& blank : binder.fillWithBlanks()) {
        if (const auto button = blank.as<ContainerButton>()) {
            button->add<rt::Quad>(INNER, ROW, GREEN);
            button->add<rt::TextField>(INNER, ROW, blank->name().substr(1));
        } else if (const auto text = blank.as<rt::TextField>()) {
            text->setSize(INNER, ROW);
            text->setAutoScale(true);
        } else {
            unseen.addChild(blank);
            continue;
        }
        root->addChild(blank).setPosition(MARGIN, y);
        y += ROW + MARGIN;
    }
    panel.setHeight(y);
    return root;
}

void UIBuilder::applyControlTheme() {
    rt::Theme& theme = rt::Theme::current();
    const std::string textFont = FontsManager::getFontNameByLanguage(Fonts::contemp_white_86);
    theme.label = {.font = textFont, .size = 26, .outlines = {{INK, 2.6f}}};
    theme.title = {.font = FontsManager::getFontNameByLanguage(Fonts::rizuz_header),
                   .size = 36,
                   .outlines = {{INK, 3.6f}}};
    theme.input = {.font = textFont, .size = 26, .color = TEXT_ON_CREAM, .hAlign = rt::HAlign::Left};
    theme.controlHeight = 72;
    theme.setPictures([](rt::Skin skin) {
        AssetManager& assets = Singleton::assetManager();
        return assets.hasTexture(drawingOf(skin)) ? assets.getTexture(drawingOf(skin)) : rt::Texture();
    });
}

void DefaultLocalizationHandler::localize(rt::DisplayObject& object, std::string_view text) {
    if (auto* bent = dynamic_cast<BendableTextField*>(&object)) return bent->setText(text);
    if (auto* button = dynamic_cast<TextureButton*>(&object)) return button->setLabel(text);
    auto* field = dynamic_cast<rt::TextField*>(&object);
    if (!field) return;
    field->setText(text.empty() ? " " : text);
    field->setFont(FontsManager::getFontNameByLanguage(field->format().font));
    if (field->autoSize() != rt::TextField::AutoSize::None) field->alignPivot();
}

}  // namespace game
