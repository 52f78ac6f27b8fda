// What becomes of a saved member
//
// Two things happen to a save besides play. After a reinstall the backend's copy comes back, and is merged
// with what was played meanwhile (StateRecovery). And a device's clock that was ahead is put right, so that
// whatever the player waits for would come only with the wrong date (ClockMender). Code that saves a member
// declares beside its record what becomes of it then:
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
    Further,     // the larger number, and every mark
    Fewer,       // the smaller number above 0: a best attempt, or the earlier day
    Earned,      // the backend's, and what was earned or spent here since the copies parted
    TimeLeft,    // for the end of a period: what is left of it in both copies is added up
    Offered,     // the backend's, where it has one
    ThisDevice,  // this device's, where it has one
    ByRule       // the record has a StateRecovery::Rule
};

// What a saved moment means to the player.
enum class When {
    Never,  // it is no moment
    Done,   // the player waits since then
    Due,    // the player waits until then
    Noted   // no wait depends on it, and it stays as it is
};

struct SavedMember {
    // Path below the record. A star stands for any key or end of a key. An entry also covers everything below
    // its path, except what a later entry names; a moment that the player waits for needs its own entry.
    std::string_view path;
    Take take;
    When when = When::Never;
};

// Declares the members of a record in the player's state; "" is the state itself.
struct SavedMembers {
    SavedMembers(std::string_view record, std::initializer_list<SavedMember>);
};

// Declares the moments of a record that stays on this device, by its key in the store. It is never merged.
struct DeviceMoments {
    struct Member {
        std::string_view path;
        When when;
    };
    DeviceMoments(std::string_view key, std::initializer_list<Member>);
};

// ---- for code that goes through a save ----

struct MemberLine {
    std::string_view deviceRecord;  // empty for the player's state
    std::vector<std::string_view> path;
    Take take;
    When when;
};
const std::vector<MemberLine>& savedMembers();
bool isNamed(std::string_view key, std::string_view name);  // true if declared; the name may end in a star

}  // namespace game
