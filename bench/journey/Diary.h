// Writes all that the player reads into a file, in the order in which it appears
//
//     08:03  PassedFriendPopup: You're ahead! | You have passed Odalind | OK
//            taps "OK"
//     08:05  Level 12: won, 4 moves left, 3 wins in a row
//
// A popup's texts are written together once it has stopped moving, and later only its new texts. The texts
// of home and of levels are written in the same way, but those without words, such as clocks, are left out.
#pragma once
#include "board/stage/BoardListener.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/core/Object.h"
#include "runtime/display/Geometry.h"
#include "runtime/touch/Keyboard.h"

#include <fstream>
#include <map>

namespace rt {
class DisplayObject;
}

namespace journey {

class Traveller;

class Diary : private game::BoardListener {
public:
    Diary(Traveller&, const std::string& file);

    void beginADay(int number);
    void look();  // may be called at any time
    void noteTap(rt::Point);
    void noteBackKey();

private:
    struct Sentence {
        std::string text;
        rt::Point place;
        long seenAt = 0;  // the number of the latest look that found the text
        int looks = 0;
        bool stands = false;
        std::string written;
    };
    struct Page {
        rt::Weak<rt::DisplayObject> object;  // a popup, a page of home, or else the whole stage
        std::string name;
        bool isAPopup = false;
        long seenAt = 0;
        std::map<std::string, Sentence> sentences;  // by pattern, which is the text without its numbers
    };

    void onRoundStart() override;
    void onGoalsMet() override;
    void onLevelFailed() override;
    void noteRound(bool isWon);

    void read(rt::DisplayObject&, Page*);
    void note(Page&, const rt::DisplayObject&, const std::string& text);
    Page& pageOf(rt::DisplayObject&, const std::string& name, bool isAPopup);
    void writeNews(Page&, bool isInAHurry);
    void writeAll();  // call it before a tap changes the screen
    void write(const std::string& line);

    Traveller& _player;
    std::ofstream _file;
    std::vector<Page> _pages;
    std::map<std::string, int> _seenNow;  // how many texts of each pattern the latest look has found
    rt::Milliseconds _lookedAt = 0;
    long _look = 0;
    std::string _time;  // the time that was written last
    int _wins = 0;      // the player's wins in a row
    bool _isUnderWay = false;
};

}  // namespace journey
