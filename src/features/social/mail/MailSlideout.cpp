#include "features/social/mail/MailSlideout.h"

#include "features/social/inbox/InboxManager.h"
#include "features/social/mail/MapSlideoutMailElement.h"
#include "services/ScreenID.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {
namespace {

class MailSlideoutPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "MailSlideoutPopup";
    MailSlideoutPopup() : UIBuilderPopup(NAME, "mail_slideout", BackKey::Closes) {}

    void closePopUp(rt::Action closed = nullptr, TweenMotion motion = nullptr) override {
        UIBuilderPopup::closePopUp(std::move(closed), motion ? std::move(motion) : TweenOutToRight);
    }

private:
    void bind(rt::Binder& b) override {
        UIBuilderPopup::bind(b);
        b.need("placeholder", _placeholder);
        b.need("closeButton", _closeButton);
    }

    void init() override {
        UIBuilderPopup::init();
        rt::Container& parent = *_placeholder->parent();
        auto& mail = parent.addChildAt(rt::make<MapSlideoutMailElement>(), parent.indexOf(*_placeholder));
        mail.setPosition(_placeholder->x(), _placeholder->y());
        mail.init(_placeholder->width());
        tap(_closeButton, [this] { closePopUp(); });
        InboxManager::instance().refresh();
    }

    rt::DisplayObject* _placeholder = nullptr;
    ContainerButton* _closeButton = nullptr;
};

}  // namespace

void MailSlideout::build() {
    Object::build();
    on(bus(), NotificationType::DISPLAY_MAIL_SLIDEOUT, [this] { show(); });
}

void MailSlideout::show() {
    const auto open = [] { rt::make<MailSlideoutPopup>()->pushToQueue(nullptr, TweenInFromRight); };
    _waiting.end();
    if (ScreenID::active() == "mainMapScreen") return open();
    _waiting.once(bus(), NotificationType::MAP_ACTIVATED, open);
}

}  // namespace game
