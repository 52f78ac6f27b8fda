#pragma once
#include "features/social/avatars/AvatarsConfigVO.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// An avatar has been won. It can be put on at once.
class NewAvatarPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "NewAvatarPopup";
    explicit NewAvatarPopup(AvatarDef avatar)
        : UIBuilderPopup(NAME, "avatar_reward_popup", BackKey::Closes), _avatar(std::move(avatar)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void equip();

    const AvatarDef _avatar;
    rt::Image* _avatarIcon = nullptr;
    rt::TextField *_avatarName = nullptr, *_avatarRequirement = nullptr;
    ContainerButton *_equipButton = nullptr, *_exitButton = nullptr;
};

}  // namespace game
