#include "ui/developer/GenericTextViewPopup.h"

#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "runtime/controls/Theme.h"
#include "runtime/display/Stage.h"
#include "services/Singleton.h"
#include "services/config/BootstrapConfig.h"
#include "ui/developer/PlumageUIUtil.h"

namespace game {
namespace {

constexpr float TEXT_WIDTH = 1.6f, TEXT_SCALE = 0.6f;
constexpr float FONT_SIZE = 32, BORDER = 36;

}  // namespace

using namespace PlumageUIUtil;

void GenericTextViewPopup::build() {
    BasePopupDev::build();
    setName("GenericTextViewPopup");
    setHeight(std::min(height(), rt::runtime().stage().stageHeight()));  // keeps "Close" within reach
    setBackgroundSkin(rt::Theme::current().makeSkin(rt::Skin::Header));
    const auto close = buttonWithLabelAndCallback(scope(), "Close", [this] { removePopUp(); });
    addChild(close).setPosition((width() - close->width()) / 2, height() - BORDER - close->height());

    rt::ScrollContainer& page = addChild(scrollContainerWithVerticalLayout());
    page.setPosition(BORDER, BORDER);
    page.setSize(width() - 2 * BORDER, close->y() - GAP - BORDER);
    const auto label = labelWithText(_text, &page);
    label->setName("text");
    rt::TextFormat format = rt::Theme::current().label;
    format.hAlign = rt::HAlign::Left;
    format.size = FONT_SIZE;
    label->setFormat(format);
    label->setWidth(page.width() * TEXT_WIDTH);
    label->setScale(TEXT_SCALE);
}

void ConfigViewPopup::build() {
    _text = rt::toJson(Singleton::bootstrapConfig().getConfigDataByName(_configName), rt::JsonLayout::Pretty);
    GenericTextViewPopup::build();
    rt::runtime().setClipboard(_text);
}

}  // namespace game
