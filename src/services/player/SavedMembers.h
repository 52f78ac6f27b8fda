// What happens to saved members
//
// A save changes not only by playing. After a reinstall, the backend's copy comes back, and is merged with
// what the player has done meanwhile (StateRecovery). And if a device's clock was ahead and is corrected, the
// moments in the save must be corrected, too, or the player would wait until the wrong date comes
// (ClockMender). Code that saves a member declares beside its record what happens to it in these cases:
//
//     const SavedMembers KITES{"features.Kites",
//                              {{"longest", Take::Further}, {"nextWind", Take::Further, When::Due}}};
//
// A test that plays the game fails at its end if it finds a member, or a moment, that is not declared.
#pragma once
#include <initializer_list>
#include <string_view>
#include <vector>

namespace game {

// How to merge a member of two copies of a player.
enum class Take {
    Further,     // the larger number; true if either is true; the elements of both lists
    Fewer,       // the smaller number above 0: a best attempt, or the earlier day
    Earned,      // the backend's number, plus what was earned or spent here since the copies separated
    TimeLeft,    // for the end of a period: the remaining times of both copies are added
    Offered,     // the backend's value, if there is one
    ThisDevice,  // this device's value, if there is one
    ByRule       // a StateRecovery::Rule merges the record
};

// What a saved moment means to the player.
enum class When {
    Never,  // the member is not a moment
    Done,   // something happened then, and a wait is counted from it
    Due,    // the player is waiting until then
    Noted   // no wait depends on it, so it is not corrected
};

struct SavedMember {
    // Path in the record. A star matches any key, and "last*" any key that begins with "last". An entry also
    // applies to everything below its path that has no entry of its own. If several entries match, the last
    // one is used. A moment for which the player waits needs its own entry.
    std::string_view path;
    Take take;
    When when = When::Never;
};

// Declares the members of a record in the player's state; "" is the state itself.
struct SavedMembers {
    SavedMembers(std::string_view record, std::initializer_list<SavedMember>);
};

// Declares the moments of a record on this device, by its key in the store. The record is never merged.
struct DeviceMoments {
    struct Member {
        std::string_view path;
        When when;
    };
    DeviceMoments(std::string_view key, std::initializer_list<Member>);
};

// ---- for code that processes a whole save ----

struct MemberLine {
    std::string_view deviceRecord;  // empty for the player's state
    std::vector<std::string_view> path;
    Take take;
    When when;
};
const std::vector<MemberLine>& savedMembers();
bool isNamed(std::string_view key, std::string_view name);  // true if they match; `name` may end in a star

}  // namespace game
