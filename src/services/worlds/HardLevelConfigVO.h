#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

struct HardLevelDataVO {
    enum Treatment { NONE, HARD, SUPER_HARD };

    int world = 0;
    int level = 0;
    Treatment treatment = NONE;
    std::string loot;  // the table of the wheel that the player may spin after winning at the first try

    static const rt::FieldList& fields();
    friend void fromValue(const rt::Value&, Treatment&);
    friend rt::Value toValue(Treatment);
};

// "HardLevelConfig": a level is hard if it has an entry here whose treatment is not NONE.
struct HardLevelConfigVO {
    static Config<HardLevelConfigVO> get();
    static std::optional<HardLevelDataVO> entryOf(int levelId);
    static bool isFirstHardTry(int levelId);  // true for a hard level that was started once, and never lost

    rt::Value ab;
    std::map<int, HardLevelDataVO> definitions;

    static const rt::FieldList& fields();
};

}  // namespace game
