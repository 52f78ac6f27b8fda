// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

struct EventDef;
struct LevelDef;
struct LevelResult;
struct RequestStartGameDef;

// Opens the popups that belong to no screen. One popup serves for every start, one for every win and one for
// every loss, and nothing is offered when the moves run out.
class PopupFlowManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "PopupFlowManager";

    void queuePregamePopup(std::string_view popupClass, const LevelDef&, const RequestStartGameDef&);
    void showLevelStartSlider(const LevelDef&);
    void showPrefailSlider(const LevelDef&);
    void showEndGameSlider(rt::Name type, int levelId);
    void showLevelCompletePopup(const LevelResult&);
    void showHardLevelSpinner(std::string_view /*loot*/, const LevelResult& won) {
        showLevelCompletePopup(won);
    }
    void showBonusMultSpinner(std::string_view /*wheel*/, const LevelResult& won) {
        showLevelCompletePopup(won);
    }
    void showLevelFailPopup(const LevelDef&);
    void showRelockPopup(const LevelDef& level, const EventDef&) { showLevelFailPopup(level); }
    void preTransitionEventPopup() {}
    void showLevelResultData(bool won);  // of a level that a tool played
    void showLevelUnavailablePopup();
    void showQuitLevelPopup();

    void afterMapReady() { endOfContent(); }
    void endOfContent();  // tells a player who has won every level, once
    void showQuitAppPopup();
    void markNetworkUnavailablePopupShown() { _networkPopupShown = true; }
    void resetNetworkUnavailablePopup() { _networkPopupShown = false; }
    bool networkUnavailablePopupShown() const { return _networkPopupShown; }

private:
    void build() override;
    void showLoadingPopup();

    bool _loadingPopupShown = false;
    bool _networkPopupShown = false;
};

}  // namespace game
