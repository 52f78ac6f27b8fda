#include "ui/developer/InfoPopup.h"

#include "runtime/controls/Theme.h"
#include "ui/developer/PlumageUIUtil.h"

namespace game {

using namespace PlumageUIUtil;

rt::Ref<InfoPopup> InfoPopup::show(std::string_view title, const std::vector<std::string>& buttons) {
    const auto popup = rt::make<InfoPopup>();
    popup->setTitle(title);
    popup->setButtons(buttons);
    popup->addPopUp();
    return popup;
}

void InfoPopup::build() {
    BasePopupDev::build();
    setName("InfoPopup");
    setBackgroundSkin(rt::Theme::current().makeSkin(rt::Skin::Header));
    auto& list = add<rt::Group>(rt::Arrangement{.kind = rt::Arrangement::Vertical,
                                                .gap = 3 * GAP,
                                                .hAlign = rt::HAlign::Center,
                                                .vAlign = rt::VAlign::Center});
    list.setSize(width(), height());
    _title = &list.addChild(labelWithText(""));
    _title->setWidth(width() - 8 * GAP);
    _buttons = &list.addChild(layoutGroupWithLayout(rt::Arrangement::Horizontal));
}

void InfoPopup::setButtons(const std::vector<std::string>& labels) {
    _buttons->removeChildren();
    for (int index = 0; index < int(labels.size()); ++index)
        _buttons->addChild(buttonWithLabelAndCallback(scope(), labels[std::size_t(index)], [this, index] {
            send(COMPLETE, index);
            removePopUp();
        }));
}

}  // namespace game
