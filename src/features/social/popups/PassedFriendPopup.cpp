#include "data/StringUtil.h"
#include "features/social/PassedFriendManager.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/social/pictures/Portrait.h"
#include "services/player/User.h"
#include "services/sound/SoundIds.h"
#include "ui/popups/PopupClasses.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {
namespace {

using rt::StringUtil::replace;

// Tells the player that they have overtaken a friend.
class PassedFriendPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "PassedFriendPopup";
    PassedFriendPopup() : UIBuilderPopup(NAME, "passed_friend", BackKey::Closes) {}

private:
    void bind(rt::Binder& b) override {
        UIBuilderPopup::bind(b);
        b.need("button_okay", _button_okay);
        b.maybe("button_facebook", _button_facebook);
        b.need("bodyText", _bodyText);
        b.need("player_score", _player_score);
        b.need("friend_score", _friend_score);
        b.need("player_avatar", _player_avatar);
        b.need("friend_avatar", _friend_avatar);
    }

    void init() override {
        UIBuilderPopup::init();
        const PassedFriendManager& manager = PassedFriendManager::instance();
        const auto passed = manager.passedFriend();
        const int level = manager.currentLevel();
        _bodyText->setText(
            replace(localized("passed_friend_body"), passed ? passed->name : "Unknown Unknown"));
        if (manager.currentMode() == PassedFriendManager::Mode::PassedMap) {
            _player_score->setText(replace(localized("passed_friend_level"), level));
            _friend_score->setText(replace(localized("passed_friend_level"), level - 1));
        } else {
            _player_score->setText(replace(localized("hud_score"), Singleton::user().getLevelScore(level)));
            _friend_score->setText(replace(localized("hud_score"), passed ? passed->score : 0));
        }
        if (passed) Portrait::show(*passed, *_friend_avatar);
        showPlayer();

        if (_button_facebook) _button_facebook->setVisible(false);  // sharing is not offered here
        tap(_button_okay, [this] { closePopUp(); });
        playSound(SoundIds::SOUND_STAR_LEVELCOMPLETE_SPARKLE);
    }

    // Shows the player's avatar or, while avatars are disabled, the profile picture.
    void showPlayer() {
        const AvatarsManager& avatars = Singleton::avatarsManager();
        if (avatars.enabled())
            return _player_avatar->setTexture(texture(avatars.selectedPortrait()), rt::Image::Fit::KeepSize);
        const SocialProfile& me = SocialDataManager::instance().me().profile();
        Portrait::show({.id = me.fbUid, .photoUrl = me.photoUrl}, *_player_avatar);
    }

    ContainerButton *_button_okay = nullptr, *_button_facebook = nullptr;
    rt::TextField *_bodyText = nullptr, *_player_score = nullptr, *_friend_score = nullptr;
    rt::Image *_player_avatar = nullptr, *_friend_avatar = nullptr;
};

const PopupClasses::Entry ENTRY{PassedFriendPopup::NAME,
                                [](const PopupContext&) { return rt::make<PassedFriendPopup>(); }};

}  // namespace
}  // namespace game
