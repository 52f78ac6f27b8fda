#pragma once
#include "features/level/popups/shared/RevampBasePopup.h"

namespace game {

// After a lost level: the hearts that are left, and the choice between another try and leaving.
class RetryRevampPopup : public RevampBasePopup {
public:
    static constexpr rt::Name NAME = "RetryRevampPopup";

    explicit RetryRevampPopup(LevelDef level)
        : RevampBasePopup(NAME, "retry_revamp_popup", std::move(level)) {}

    void onExit() override;
    void closePopUpFromBackButton() override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void showLives();
    void replay();
    void leaveLevel();

    ContainerButton *_replayButton = nullptr, *_exitButton = nullptr;
    rt::Image *_popupBackground = nullptr, *_livesBackground = nullptr;
    rt::DisplayObject *_heartContainer = nullptr, *_heartBrokenContainer = nullptr,
                      *_unlimitedContainer = nullptr;
    rt::TextField *_levelText = nullptr, *_livesLeftText = nullptr, *_heartsLeftLine = nullptr,
                  *_unlimitedTimeLeftText = nullptr;
};

}  // namespace game
