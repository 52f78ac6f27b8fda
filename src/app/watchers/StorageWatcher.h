#pragma once
#include "runtime/core/Object.h"

namespace game {

// Shows a popup for each damaged save. In each run it also shows at most one about damaged files of the game,
// and at most one about storage that runs low or a save that failed.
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
