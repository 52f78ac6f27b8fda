// One level, from its request to its result
//
// startLevel loads the level's art (LevelLoader), puts the level on the board (BoardLink), and builds
// everything on the screen anew: the bar (LevelScenery), the board's view, the customers (LevelCast) and the
// scoreboard. The start slider then shows the level's goals. When it has left, the shutter rises, the board
// slides in, and the player may move. From then on the rules control the level, and the screen reacts to
// their messages.
//
// A win: fanfare and bonus, the "win" slider, "completeGame". A loss: a callout, the offer of more moves, the
// "lose" slider, "failGame". LevelEndRouting chooses the popup that follows either; the screen stays below
// it, its board cleared, until the next level starts in its place or the player goes home.
//
// Everything that belongs to one attempt is registered with _round, so no callback of one level runs in the
// next.
#pragma once
#include "board/definitions/LevelDef.h"
#include "runtime/navigation/Screen.h"

namespace game {

class BaseUIBuilderPopup;
class Board;
class BoardLink;
class BoostsElement;
class CalloutText;
class GameMainScreenController;
class GameView;
class DTSClient;
class HMPIDController;
class LemurElement;
class LevelCast;
class LevelDevTools;
class LevelLoader;
class LevelScenery;
class Scoreboard;
class SkipButtonPopup;

class GameMainScreen : public rt::Screen {
public:
    explicit GameMainScreen(LevelDef level) : _level(std::move(level)) {}
    static GameMainScreen* instance();  // null unless it is the active screen

    void startLevel(const LevelDef&, bool replay);  // a replay keeps the loaded art

    const LevelDef& level() const { return _level; }
    const std::string& gameMode() const { return _level.mode; }
    double getCurrentLevelCompletionPercentage() const;

    // The first three are null while a level's art is loading.
    LevelScenery* scenery() const { return _scenery; }
    GameView* boardView() const { return _view; }
    Scoreboard* scoreboard() const { return _scoreboard; }
    const rt::Ref<LevelCast>& cast() const { return _cast; }
    HMPIDController& tuning() const;

    void updateUI();

    // Shows the text with that key over the board, in brass letters. It replaces an earlier callout.
    struct Callout {
        bool showShadow = false;
        double staySeconds = 0.1;
    };
    void showTextSlider(std::string_view key) { showTextSlider(key, {}); }
    void showTextSlider(std::string_view key, Callout);

    void showJamSlider();            // after a win: shows the score, or a button that skips the celebration
    void showClosingTime();          // after the final loss: the board goes dark and the customers go home
    void whenNotPaused(rt::Action);  // waits while a tutorial pauses the board

private:
    void initialize() override;
    void layout(rt::Size) override;
    void ending() override;

    void clearRound();
    void makeLevelStartDTSCall();
    void setMoveLimit(int);
    void onLevelLoaded();
    void giveUp(const char* reason);
    void buildDisplay();
    void addBoosterBar();
    void addHelpers();
    void listenToTheRound();
    void onStartSliderEnd();
    void slideBoardIn();
    void startBoard();
    void onShuffling(bool noMoves);
    void showHowToAim();
    rt::Container& offerToSkip();
    void offerSpeedUp(rt::Container& top);
    void bookWinOnce();
    void onCompleteGame();
    void onFailGame();
    void tearDownLevel();
    void whenNothingFollows(rt::Action leadOn);
    Board& board() const;

    LevelDef _level;  // a copy for this attempt
    bool _wasAtEndOfContent = false, _winBooked = false;
    rt::Ref<BoardLink> _link;
    rt::Ref<GameMainScreenController> _controller;
    rt::Ref<LevelLoader> _loader;
    rt::Ref<LevelCast> _cast;
    rt::Ref<HMPIDController> _tuning;
    rt::Ref<DTSClient> _tuningClient;
    LevelScenery* _scenery = nullptr;
    GameView* _view = nullptr;
    Scoreboard* _scoreboard = nullptr;
    BoostsElement* _boosterBar = nullptr;
    LemurElement* _lemur = nullptr;
    LevelDevTools* _devTools = nullptr;
    rt::Container* _overlay = nullptr;  // above the scenery, in stage coordinates
    rt::Weak<CalloutText> _callout;
    rt::Weak<BaseUIBuilderPopup> _card;
    rt::Weak<SkipButtonPopup> _skipButton;
    rt::Scope _round{*this};
    rt::Handle _tuningResponse, _waitForResume, _cardWatch, _emptyBoardWatch;
};

}  // namespace game
