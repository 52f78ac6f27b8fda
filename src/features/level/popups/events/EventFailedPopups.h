// The popups after a loss on an event's map.
#pragma once
#include "features/level/popups/classic/LevelFailedBasePopup.h"

namespace game {

class TextFieldTimerUtil;

// If the event's round has ended since the level began, the button for another try leads to the event's map.
class TerritoryLevelFailedPopup : public LevelFailedBasePopup {
public:
    static constexpr rt::Name NAME = "TerritoryLevelFailedPopup";
    TerritoryLevelFailedPopup(LevelDef, std::string eventId);

    void onExit() override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onGreenBtnClick() override;
    void onExitClick() override { onExit(); }
    void leaveForTheMap();

    rt::Container* _spidersContainer = nullptr;
};

class TvtLevelFailedPopup : public LevelFailedBasePopup {
public:
    static constexpr rt::Name NAME = "TvtLevelFailedPopup";
    TvtLevelFailedPopup(LevelDef, std::string eventId);
    ~TvtLevelFailedPopup() override;

    void closePopUpFromBackButton() override { onExitClick(); }

private:
    void bind(rt::Binder&) override;
    void init() override;
    void initTimerText() override;
    void onExitClick() override;

    rt::Ref<TextFieldTimerUtil> _countdown;
};

// After a lost level behind a gate: the gate has closed again. The level cost keys, not a heart, and the
// popup's only button leads back to the map.
class BnBLevelFailedPopup : public LevelPopup {
public:
    static constexpr rt::Name NAME = "BnBLevelFailedPopup";
    BnBLevelFailedPopup(LevelDef, std::string eventId);

private:
    void bind(rt::Binder&) override;
    void init() override;

    const std::string _eventId;
    ContainerButton* _nextButton = nullptr;
    rt::TextField* _bodyText = nullptr;
};

}  // namespace game
