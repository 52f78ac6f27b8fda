#pragma once
#include "features/social/inbox/AbstractMessage.h"
#include "features/social/inbox/UserMessageVO.h"

namespace game {

// A letter that this device has written. It is saved in the profile until it is accepted.
class LocalMessage : public AbstractMessage {
public:
    explicit LocalMessage(const UserMessageVO&);
    void accept() override;
    bool waits() const override;
};

}  // namespace game
