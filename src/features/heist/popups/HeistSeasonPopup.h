#pragma once
#include "features/heist/HeistConfigVO.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class HeistManager;

// The cover of a season: its featured rewards.
class HeistSeasonPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "HeistSeasonPopup";
    HeistSeasonPopup();

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void showRewards();

    HeistManager& _heist;
    rt::Container* _rewards = nullptr;
    rt::TextField *_description = nullptr, *_seasonText = nullptr;
    ContainerButton *_playButton = nullptr, *_closeButton = nullptr;
};

// Announces a period with special odds.
class HeistSpecialMomentsPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "HeistSpecialMomentsPopup";
    explicit HeistSpecialMomentsPopup(HeistSpecialMoment moment)
        : UIBuilderPopup(NAME, "heist_special_moment_popup"), _moment(std::move(moment)) {}

    rt::Action onHeistCallback;  // opens the heist; called once the popup has closed

private:
    void bind(rt::Binder&) override;
    void init() override;

    HeistSpecialMoment _moment;
    rt::TextField *_specialText = nullptr, *_specialTextDescription = nullptr;
    ContainerButton *_button = nullptr, *_closeBtn = nullptr;
};

}  // namespace game
