#pragma once
#include "features/social/inbox/AbstractMessage.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// A row of the mail list: a letter, or the row that is shown if there are no letters.
class MailRowItem : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "MailRowItem";
    enum class Kind { Connect, Empty };
    explicit MailRowItem(Kind);
    explicit MailRowItem(rt::Ref<AbstractMessage>);

private:
    void bind(rt::Binder&) override;
    void build() override;
    void showMessage();
    void onClaim();
    void onConnect();

    const rt::Ref<AbstractMessage> _message;
    const Kind _kind = Kind::Empty;
    rt::Image* _portrait = nullptr;
    ContainerButton *_Send_heart_button = nullptr, *_Claim_button = nullptr, *_Sent_button = nullptr;
    ContainerButton *_connect = nullptr, *_invite = nullptr;
    rt::TextField *_Friends_name = nullptr, *_receive_text = nullptr, *_Sent_text = nullptr;
    rt::TextField *_Request_text = nullptr, *_incentiveQty = nullptr;
    rt::Container* _incentive = nullptr;
};

}  // namespace game
