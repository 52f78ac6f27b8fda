#pragma once
#include "runtime/core/Object.h"

namespace game {

// Tells the player when a save was damaged. Also tells them, once in a run, when the game cannot be saved or
// one of its own files is damaged.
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
