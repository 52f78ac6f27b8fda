#pragma once
#include "data/Random.h"
#include "services/config/BootstrapConfig.h"

namespace game {

struct LoadingTipDef {
    std::string text;   // a text key
    std::string image;  // a texture
    std::string mode;   // "any", a screen id, a level mode, or the id of an event with a map
    int minLevel = 0;
    bool forced = false;     // the only tip for a player who has unlocked exactly minLevel
    bool dlcAssets = false;  // its picture comes with a download

    static const rt::FieldList& fields();
};

// Where the player is when a tip is wanted.
struct TipOccasion {
    int unlockedLevel = 1;
    std::string screenID;
    std::string levelMode;
    std::string mapEventId;
    bool hasDownloadedPictures = false;
};

struct LoadingTipsConfigVO {
    rt::Value ab;
    std::vector<int> forcedSet;  // indices into `tips`. If any, only these and events' tips are shown
    std::vector<LoadingTipDef> tips;

    const LoadingTipDef* choose(const TipOccasion&, rt::Random&) const;  // null if no tip fits

    static Config<LoadingTipsConfigVO> get();
    static const rt::FieldList& fields();
};

}  // namespace game
