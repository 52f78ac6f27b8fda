#pragma once
#include "runtime/core/Object.h"

namespace game {

// Tells the player when a save was damaged, and once in a run when one of the game's own files is. If storage
// runs low or the game cannot be saved, only the first such problem of a run is reported.
class StorageWatcher : public rt::Object {
public:
    static constexpr rt::Name NAME = "StorageWatcher";

    void start();  // call it as soon as popups can be shown

private:
    void tellOfDamage();
    void tellOfDamagedFile();

    rt::Scope _untilWarned{*this};
};

}  // namespace game
