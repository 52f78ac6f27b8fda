// A player who taps the real screens, day after day
//
// This class knows no feature. All that the traveller does comes from a list of habits, and each feature has
// its habits in a file of its own:
//
//     const Habit QUESTS{Urge::Visit, [](Traveller& player) { return player.visit("QuestBadge"); }};
//     const Habit STORE{"RevampStorePopup", [](Traveller& player) { return player.dismiss(); }};
//
// Several times a second the habits are called, the most urgent first, until one returns true: it has done
// something. A popup that has no habit gets its largest button pressed. If nothing helps for two minutes, the
// journey fails.
#pragma once
#include "Account.h"
#include "BadServer.h"
#include "Diary.h"
#include "Ledger.h"
#include "LostSave.h"
#include "data/Log.h"
#include "support/FrameTimes.h"
#include "support/Player.h"

namespace journey {

class Traveller;

enum class Urge {
    Now,    // even over a popup, as for the phone's own dialogs or a tutorial
    Visit,  // at home, before the next level
    Play,
};

struct Habit {
    using Act = bool (*)(Traveller&);
    Habit(Urge, Act);
    Habit(std::string popupName, Act);  // while that popup is the topmost
};

struct Day {
    int wins = 0, tries = 0, continues = 0, boostersUsed = 0;
    int coinsEarned = 0, chests = 0, videos = 0;
    std::map<std::string, int> coinsAt;                            // earned minus spent, by popup or screen
    std::map<std::string, int> coinsFrom, gemsFrom, boostersFrom;  // prizes, by what paid them
    int stickersWon = 0;                                           // in prizes
    bool hasBoughtAPack = false;
    int pagesTurned = 0;           // album pages turned today in search of a sticker
    bool hasMadeOneShine = false;  // has just bought a shiny sticker; the album must be opened anew
    bool hasAskedInVain = false;   // has tried to buy moves without enough coins
    int mapLevels = 0;             // levels begun on an event's map
    bool hasSeenAMap = false;
    int kills = 0;
    bool isServerAway = false;
    int misdeeds = 0;  // how often the server misbehaved
    int mostUnaskedAtOneArrival = 0;
    std::vector<std::string> unaskedPopups;  // those that opened at home without a tap
    std::set<std::string, std::less<>> visited;
    std::vector<std::string> met;  // the LANDMARKS that came up today for the first time
    int absences = 0;
    rt::Value contests = rt::Value::object();  // what the game said of each contest that has ended
    std::vector<std::string> differences;      // between what was earned and what was paid
};

struct Hardships {
    double killsPerTap = 0;      // how often the game is killed soon after a tap
    double absencesPerTap = 0;   // how often the game is closed or killed, and stays closed for long
    bool trouble = false;        // the server is a BadServer
    double restlessMinutes = 0;  // how long a SmallChild has the phone each morning
};

struct Nature {
    int winsADay = 10;
    double careful = 0.7;           // the share of tries in which the moves are thought out
    bool counts = true;             // buys more moves only if the goal is near
    bool saves = false;             // spends neither coins nor boosters
    bool spends = false;            // spends everything at once, and so runs out of coins
    bool leavesItOpen = false;      // at night the game waits in the background
    bool isSentEverywhere = false;  // also visits the events to which no button leads
};

class Traveller : public test::Player {
public:
    Traveller(test::GroundOptions, std::string picturesFolder, Hardships = {}, Nature = {});

    // Throws a runtime_error that says where the player was stuck, or what the log complained of.
    const Day& liveADay();
    void sleep(int nights = 1);               // until a morning; `nature` says whether the game stays open
    static bool isBeyondTheLastLevel();       // true if the player has won every level of the map
    std::vector<std::string> missed() const;  // the LANDMARKS that were never met
    void makePeace();                         // from now on the server behaves
    int lettersOwed() const { return _ledger.lettersOwed(); }
    void closeTheAccount() { _account.reset(); }  // prizes cannot be checked if a save gets lost
    std::string prizes() const { return _account ? _account->summary() : ""; }  // of each event: paid/owed
    bool followAHabit();                 // does what comes next; false if there is nothing to do
    std::string worstComplaint() const;  // the first line of the log that counts as a fault, if any
    [[noreturn]] void giveUp(const std::string& why);
    void beginAnew() { _coins = -1; }  // forgets the coins: the phone has another player now
    LostSave lostSave;
    std::optional<test::FrameBook> frames;  // paints every frame, which takes four times as long
    std::optional<Diary> diary;

    // ---- for the habits ----
    const Nature nature;
    Day today;
    bool chance(double share);
    rt::Random& whim() { return _whim; }
    bool isAtHome() const;
    bool wantsToPlay() const { return today.wins < nature.winsADay; }
    bool hasPlayedForAWhile() const { return today.wins >= nature.winsADay / 2; }

    // Taps and waits; the diary notes what shows meanwhile.
    void tap(rt::Point);
    void tap(std::string_view name);
    void press(rt::Key);
    using Player::press;
    void wait(double seconds);

    bool pressIfReachable(std::string_view button);
    // Presses a button of home. Popups that open after that do not count as unasked.
    bool visit(std::string_view button);
    bool visitOnceADay(std::string_view button);
    bool pressLargestButton();  // looks only at the topmost popup
    bool dismiss();             // closes the topmost popup by its button, or else by the back key
    void waitInTheBackground(double seconds);
    void photograph(std::string_view what);  // saves a picture of the screen, but only once for each name
    void notice(std::string_view sign);      // notes the landmark that has this sign

private:
    void observe();
    void lookForLandmarks();
    void notePrize(const Grant&);
    void keepTheAccount();
    void killTheGame(double secondsAway = 0);
    double stayAway();
    void sendHimALetter();

    Hardships _hardships;
    rt::Random _whim, _fate;
    BadServer _badServer;
    Ledger _ledger;
    std::optional<Account> _account;  // only while there are events, and the server tells the truth
    std::string _picturesFolder;
    rt::Milliseconds _morning;
    rt::LogListener _prizes;
    std::set<std::string, std::less<>> _photographed;
    std::set<std::string_view> _met;

    rt::Weak<rt::DisplayObject> _lastPopup;
    std::string _lastPopupName;
    bool _wasAtHome = false, _hasAsked = false;
    std::set<std::string> _unaskedHere;
    int _coins = -1, _level = 1;
};

}  // namespace journey
