#pragma once
#include "features/social/inbox/AbstractMessage.h"
#include "features/social/requests/GameSocialHelper.h"

namespace game {

// A letter that came through our server, from a friend or from the game's operators. Friends can give and
// wish for hearts, and nothing else.
class SocialMessage : public AbstractMessage {
public:
    explicit SocialMessage(const rt::Value& record);  // in the form that SocialMessageStorage saves
    void accept() override;  // works once; a wish stays until its heart has been sent
    bool waits() const override;

private:
    bool isFromOperators() const { return type == "adminGift" || sender == GameSocialHelper::FROM_ADMIN; }
    bool isFromMyself() const;
    bool isWishToAnswer() const;
    void answer();
    void receive();
    void addLife() override;  // always one heart
};

}  // namespace game
