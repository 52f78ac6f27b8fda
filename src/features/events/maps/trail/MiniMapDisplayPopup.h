#pragma once
#include "features/events/EventKind.h"
#include "features/events/maps/EventMapPopup.h"
#include "features/events/maps/trail/MiniMapBackground.h"

namespace game {

class EventTeamScoreView;
class TextFieldTimerUtil;

// An event's own trail of levels. Opening it starts the event's flow. Closing it ends the flow, except when
// it closes for a level or for another part of the map.
class MiniMapDisplayPopup : public EventMapPopup {
public:
    static constexpr rt::Name NAME = "MiniMapDisplayPopup";
    static constexpr int NUM_CLOUDS = 6;
    static inline rt::Weak<MiniMapDisplayPopup> testInstance;  // the popup on the screen

    explicit MiniMapDisplayPopup(const EventDef&, std::string subMap = {});
    ~MiniMapDisplayPopup() override;

    // Clouds cover the screen for a moment, while the popup opens or closes behind them.
    enum class Clouds { Show, Close };
    static void minimapTransition(BaseUIBuilderPopup&, Clouds);

    bool testOpenLevel();  // taps the first node that can be played; false if there is none
    void loadScores();

    void onExit() override;
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;
    void closePopUpFromBackButton() override { onExit(); }

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;

    bool isForTeams() const { return _event.kind().isForTeams(); }
    int nodeInView() const;
    void wireButtons();
    void showKeys();
    void showComponents();
    void showMajorCollection();
    void showLinks();
    void showLinkProgress(ContainerButton& link, int from, int to);
    void changeTo(std::string subMap);
    void initTeams();
    void checkRound();

    const std::string _subMap;  // empty for the main map
    std::optional<MiniMapBackground> _background;
    rt::Ref<TextFieldTimerUtil> _roundCountdown;
    rt::Handle _watchingRound;
    bool _isLeaving = false;

    rt::ScrollContainer* _scrollContainer = nullptr;
    ContainerButton *_helpButton = nullptr, *_button_help = nullptr, *_addKeys = nullptr,
                    *_leaderboard = nullptr;
    rt::TextField *_keysAmount = nullptr, *_vs = nullptr, *_battleText = nullptr, *_titleTF = nullptr;
    rt::DisplayObject *_frame = nullptr, *_keyPos = nullptr, *_rerunSprite = nullptr;
    rt::Container *_scorePosition = nullptr, *_subMinimaps = nullptr;
    rt::Image* _collectibleImage = nullptr;
    std::array<rt::Image*, 3> _components{};
    std::array<rt::Image*, 4> _majorCollection{};  // three components, and the toy that is built from them
};

}  // namespace game
