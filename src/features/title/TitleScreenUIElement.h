#pragma once
#include "features/title/Scenery.h"

namespace game {

// The title's buttons: only "play" for a player who is signed in, otherwise also the invitation to sign in.
class TitleScreenUIElement : public Scenery {
public:
    static constexpr rt::Name NAME = "TitleScreenUIElement";

    enum class Player { Connected, NotConnected };
    TitleScreenUIElement(Player, rt::Action play, std::function<void()> connect);

private:
    void bind(rt::Binder&) override;
    void build() override;
    void offerToConnect();

    Player _player;
    rt::Action _play;
    std::function<void()> _connect;
    ContainerButton* _playLoginButton = nullptr;
    ContainerButton* _playNotLoginButton = nullptr;
    ContainerButton* _fbButton = nullptr;
    rt::DisplayObject* _fbIncentive = nullptr;
    rt::TextField* _fbIncentiveQty = nullptr;
    rt::DisplayObject* _glow = nullptr;
};

}  // namespace game
