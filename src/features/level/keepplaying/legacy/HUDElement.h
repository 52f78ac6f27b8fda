#pragma once
#include "runtime/touch/Touch.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// The counters above the older out-of-moves popup.
class HUDElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "HUDElement";
    explicit HUDElement(int notchMultiplier = 1)
        : UIBuilderUIElement(NAME, "top_hud"), _notchMultiplier(notchMultiplier) {}

    void update();
    void leaveOnlyCoinsTouchable();
    void setCoinsAmount(int coins) { _coinsText->setText(std::to_string(coins)); }
    void setUraniumAmount(int gems) { _uraniumText->setText(std::to_string(gems)); }
    void setHeistEquipmentAmount(int bags) { _heistTextfield->setText(std::to_string(bags)); }
    static bool isTriggeringTouch(const rt::Touch& touch) { return touch.phase == rt::TouchPhase::Began; }

    bool inGame = false;  // true: the number of hearts includes the one paid for this level

private:
    void bind(rt::Binder&) override;
    void build() override;
    void onTouch(rt::DisplayObject& counter, void (*action)());
    void showLives();
    void showBalances();
    void showTheme();
    void showAdIcon(rt::DisplayObject&, std::string_view zone, bool wanted);

    int _notchMultiplier;
    float _heartsX = 0, _coinsX = 0;
    rt::DisplayObject *_container = nullptr, *_hearthud = nullptr, *_coin_hud = nullptr,
                      *_uranium_hud = nullptr, *_heist_hud = nullptr;
    rt::DisplayObject *_infinity = nullptr, *_livesAd = nullptr, *_uraniumAd = nullptr,
                      *_actualUranium = nullptr;
    rt::TextField *_lifeText = nullptr, *_timerText = nullptr, *_coinsText = nullptr, *_uraniumText = nullptr,
                  *_heistTextfield = nullptr;
    rt::Image *_actualHeart = nullptr, *_hearthBar = nullptr, *_coinBar = nullptr, *_uraniumBar = nullptr;
    ContainerButton *_addLives = nullptr, *_addCoins = nullptr, *_addUranium = nullptr,
                    *_heistAddButton = nullptr;
};

}  // namespace game
