#include "features/social/avatars/NewAvatarPopup.h"

#include "features/rewards/RewardElement.h"
#include "features/rewards/RewardPopupClasses.h"
#include "features/rewards/Rewarder.h"
#include "features/social/avatars/AvatarsManager.h"
#include "services/bus/StoreNotifications.h"
#include "services/sound/SoundIds.h"
#include "services/texts/NameText.h"
#include "services/texts/TextManager.h"
#include "ui/popups/PopupClasses.h"

namespace game {

static const PopupClasses::Entry ENTRY{NewAvatarPopup::NAME,
                                       [](const PopupContext& context) -> rt::Ref<BaseUIBuilderPopup> {
                                           const auto config = AvatarsConfigVO::get();
                                           const AvatarDef* avatar = config->find(context.subject);
                                           return avatar ? rt::make<NewAvatarPopup>(*avatar) : nullptr;
                                       }};

static const RewardPopupClasses::Entry AS_A_PRIZE{
    Rewarder::REWARD_AVATAR, [](const RewardDef&, const RewardOccasion&) -> rt::Ref<BaseUIBuilderPopup> {
        const std::optional<AvatarDef> won = Singleton::avatarsManager().getLastUnlockedAvatar();
        return won ? rt::make<NewAvatarPopup>(*won) : nullptr;
    }};

void NewAvatarPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("avatarIcon", _avatarIcon);
    b.need("avatarName", _avatarName);
    b.need("avatarRequirement", _avatarRequirement);
    b.need("equipButton", _equipButton);
    b.need("exitButton", _exitButton);
}

void NewAvatarPopup::init() {
    UIBuilderPopup::init();
    RewardElement::showIcon(*_avatarIcon, _avatar.avatarAsset);
    _avatarName->setText(nameText(_avatar.avatarName));
    _avatarRequirement->setText(Singleton::textManager().getText(
        _avatar.textDescription, rt::numberToText(_avatar.requiredGoalAmount)));
    playSound(SoundIds::SOUND_STAR_LEVELCOMPLETE_SPARKLE);
    tap(_equipButton, [this] { equip(); });
    tap(_exitButton, [this] { onExit(); });
}

void NewAvatarPopup::equip() {
    Singleton::avatarsManager().equipAvatar(_avatar);
    bus().send(NotificationType::REFRESH_TRUCK);
    closePopUp();
}

}  // namespace game
