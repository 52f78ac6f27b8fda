#pragma once
#include "features/level/popups/LevelResult.h"
#include "features/level/popups/classic/ClassicLevelPopup.h"

namespace game {

// The older popup after a win, and the base of the events' popups: scores, the mode's picture, a bonus for a
// video. However it closes, the game continues: on the event's map, or at home.
class LevelCompletedBasePopup : public ClassicLevelPopup {
public:
    static constexpr rt::Name NAME = "LevelCompletedBasePopup";
    static inline rt::Weak<LevelCompletedBasePopup> testInstance;

    // With an empty layoutName, the popup uses the layout that fits the level and its event.
    explicit LevelCompletedBasePopup(LevelResult, std::string_view layoutName = {},
                                     rt::Name popupName = NAME);
    static LevelResult resultOf(const PopupContext&);

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;
    void onExit() override;

protected:
    void bind(rt::Binder&) override;
    void init() override;
    void trackOpen(std::string_view) override {}  // left to init(), which knows whether a video is offered
    virtual void checkEvents();
    virtual void onNextButton() { closePopUp(); }
    bool checkForInterstitial();  // true if an advert shows; the popup then closes after it
    void onInterstitialClose() { closePopUp(); }
    void showStars();      // the stars fly in, unless an earlier win earned more; the layout must have stars
    bool addHighScores();  // false if the layout has no place for them
    // Divides the event's map into parts, and returns the index of the part where the player is. The last
    // part is only the last stop.
    static std::size_t stretchOf(const EventDef&, std::size_t stretches = 3);

    const int _score, _starsWon;
    bool _ignoreExit = false;  // true: closing the popup does not continue the game
    std::array<rt::Image*, 3> _stars{};
    rt::TextField *_text_header = nullptr, *_timerText = nullptr;
    rt::Container *_firstTryHeaderContainer = nullptr, *_bottomPart = nullptr;
    ContainerButton* _button_next = nullptr;

private:
    void showScores();
    void showNodeOf(const EventDef&);
    void showFirstTry();
    void sendStar(std::size_t index);
    void landStar(std::size_t index);
    void offerVideo(bool offered);
    void onVideo();
    void leadOn() const;

    ContainerButton *_button_close = nullptr, *_button_ads = nullptr, *_button_next_ads = nullptr;
    rt::TextField *_text_current_score = nullptr, *_text_best_score = nullptr;
    rt::DisplayObject *_buttonNoscorePosition = nullptr, *_button_facebook_share = nullptr;
    rt::DisplayObject *_placeholder = nullptr, *_leader_board_frame = nullptr;
};

}  // namespace game
