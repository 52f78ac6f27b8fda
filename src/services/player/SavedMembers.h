// What becomes of a saved member
//
// Two things happen to a save besides play. After a reinstall the backend's copy comes back, and is merged
// with what was played meanwhile (StateRecovery). And a device's clock that was ahead is put right, so that
// whatever the player waits for would come only with the wrong date (ClockMender). Whoever saves a member
// says beside its record what becomes of it then:
//
//     const SavedMembers KITES{"features.Kites",
//                              {{"longest", Take::Further}, {"nextWind", Take::Further, When::Due}}};
//
// A test that plays the game fails at its end if it finds a member, or a moment, that nobody has named.
#pragma once
#include <initializer_list>
#include <string_view>
#include <vector>

namespace game {

// Of two copies of a player.
enum class Take {
    Further,     // the larger number, and every mark
    Fewer,       // the smaller number above 0: a best attempt, or the earlier day
    Earned,      // the backend's, and what was earned or spent here since the copies parted
    TimeLeft,    // of the end of a time: what is left of it here follows what is left of the backend's
    Offered,     // the backend's, where it has one
    ThisDevice,  // this device's, where it has one
    ByRule       // the record has a StateRecovery::Rule
};

// What a moment means to the player.
enum class When {
    Never,  // it is none
    Done,   // the player waits since then
    Due,    // the player waits until then
    Noted   // nobody waits, and it stays as it is
};

struct SavedMember {
    // Below the record's. A star stands for any key or end of a key. What is said of a member holds for all
    // that is below it, except where a later line names that; a moment that somebody waits for is named
    // itself.
    std::string_view path;
    Take take;
    When when = When::Never;
};

// Of a record in the player's state; "" is the state itself.
struct SavedMembers {
    SavedMembers(std::string_view record, std::initializer_list<SavedMember>);
};

// Of a record that stays on this device, by its key in the store. There is only one copy of it.
struct DeviceMoments {
    struct Member {
        std::string_view path;
        When when;
    };
    DeviceMoments(std::string_view key, std::initializer_list<Member>);
};

// ---- for whoever goes through a save ----

struct MemberLine {
    std::string_view deviceRecord;  // empty for the player's state
    std::vector<std::string_view> path;
    Take take;
    When when;
};
const std::vector<MemberLine>& savedMembers();
bool isNamed(std::string_view key, std::string_view name);  // where the name may end in a star

}  // namespace game
