#pragma once
#include "Chart.h"
#include "Start.h"

#include <array>
#include <atomic>
#include <chrono>
#include <random>

namespace ways {

struct Place {
    std::string name;                       // the screen, its popups, and all that can be tapped
    std::vector<std::string> buttons;       // their names, such as "RewardPopup/claimButton"
    bool isHome = false, isABoard = false;  // only if nothing covers it
    bool isALostBoard = false;              // a board that takes no more moves
    bool isTheDesktop = false;              // the game has been closed
    bool isTaught = false;                  // a lesson shows what to do

    bool isFree() const { return isHome || isABoard || isTheDesktop; }
    bool offersAnything() const { return isABoard || isTaught || (!buttons.empty() && !isALostBoard); }
};

struct Deed {
    enum Kind {
        Tap,
        TapInHaste,
        TapAsACampaignOpens,
        TapAnywhere,
        DoAsShown,
        PressTheBackKey,
        Wait,
        StayAway
    } kind;
    std::string button = {};

    std::string name() const;
};

// Tries all that a player could do from the current state of a game.
class Explorer {
public:
    using Clock = std::chrono::steady_clock;

    // The extra taps and swipes that SecondTaps.cpp has tried already, on any road. Each sets the flag at the
    // hash of its description.
    using Tried = std::array<std::atomic<bool>, 1 << 20>;

    struct Limits {
        Clock::time_point end;
        std::uint64_t seed = 1;
        std::atomic<int>& steps;  // counts the deeds of all processes
        Tried* tried = nullptr;   // if given, everything is tapped twice, and fewer other deeds are tried
    };
    Explorer(test::Player&, const Road&, const Circumstance&, const Limits&);

    std::vector<Find> explore(const Moment&);
    // Follows a way that an earlier run has printed, and saves a picture of each place.
    void follow(const Moment&, std::string_view way, const std::string& pictures);

private:
    struct Way {
        std::string deeds;
        int length = 0;
        bool hasBeenAway = false;
    };

    Place begin(const Moment&);
    void walkOn(const Place&, const Way&);
    void goAstray(Place, Way);
    void take(const Deed&, const Place& from, Way);
    void branch(Step ifItBreaks, const std::function<void()>& rest);
    void tell(const Step&);

    std::vector<Deed> deedsAt(const Place&, const Way&);
    Place act(const Deed&, const Place& from);
    void act(const Deed&);
    void doAsShown();
    void stayAway();
    bool answers(const Place&);

    // ---- SecondTaps.cpp ----
    void hurry(const Deed&, const Place& from, const Way&);
    void swipeOn(const Way&, double most);
    using Gestures = std::map<std::string, std::function<void()>>;  // by what the player does
    void compare(const Gestures&, const Way&, double seconds);
    rt::Value belongingsAfter(const std::function<void()>& deed);
    bool isNew(const std::string& deed);

    std::string faultSince(std::size_t complaints) const;

    Place settle();
    Place look();
    rt::DisplayObject* buttonNamed(const std::string&);
    std::string buttonAt(rt::Point);  // its name; empty if nothing there takes a tap

    test::Player& _game;
    const Road& _road;
    const Circumstance& _circumstance;
    const Limits _limits;
    std::mt19937_64 _chance{_limits.seed};
    Chart _chart;
    int _longest = 0;
    int _parent = -1;  // a copy's pipe to the process that made it; -1 in the first process
};

}  // namespace ways
