// The loading screen, and the title screen
//
// As the title screen, it stays empty while the game loads, so that the splash below it can be seen. Then it
// shows the pier and the buttons, and sends COMPLETE when the player wants to begin. As a loading screen, it
// shows a tip, and a bar that begins to fill at the first updateProgress():
//
//     _loading = add<LoadingGameScreen>();
//     on(loader, BaseAssetLoader::ON_PROGRESS, [this](double progress) {
//         _loading->updateProgress(progress);
//     });
//     ...  _loading->completeLoad(); _loading->dispose();
#pragma once
#include "runtime/display/Container.h"

namespace game {

class LoaderMeter;
class TitleSignIn;

class LoadingGameScreen : public rt::Container {
public:
    static constexpr rt::Name NAME = "loadingScreen";  // its name in the display tree with Role::Loading

    enum class Role { Loading, Title };
    explicit LoadingGameScreen(Role role = Role::Loading) : _role(role) {}

    static LoadingGameScreen* instance();  // the newest one; null after it is destroyed

    void updateProgress(double);
    void completeLoad(rt::Action removeSplash = nullptr);

private:
    void build() override;
    void ending() override;

    void showLoadingVisuals();
    void layOutLoadingVisuals();
    void checkPrivacy();
    void placeButtons();
    void leave();

    Role _role;
    rt::Action _removeSplash;
    rt::Container* _background = nullptr;
    rt::Weak<LoaderMeter> _meter;
    rt::Weak<rt::DisplayObject> _tip;
    rt::Ref<TitleSignIn> _signIn;
};

}  // namespace game
