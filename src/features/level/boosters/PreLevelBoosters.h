#pragma once
#include "data/Value.h"
#include "runtime/display/Container.h"

#include <optional>

namespace game {

class BoosterElement;
struct BoostersChange;
struct LevelDef;

// The row of boosters in the older popup before a level: three places, centred at x 112, 296 and 470 and y 0.
// What the player picks goes into ChosenBoosters, which the popup empties if the level is not started.
class PreLevelBoosters : public rt::Container {
public:
    explicit PreLevelBoosters(const LevelDef&, float availableWidth = 0);

    int numBoosters() const { return int(_boosters.size()); }  // including the empty places

    // ---- the booster for watching a video ----
    static std::optional<std::string> selectBoosterWithProbability(const rt::Value& weightsByName);
    std::optional<std::string> selectRandomBooster(const std::vector<std::string>* whitelist = nullptr) const;
    void incrementBoosterFromAdVideo(std::string_view boosterName);

    void testRandomBoosterSelection();

private:
    void build() override;
    BoosterElement& addElement(std::string_view name, int number);
    bool isLeaving() const;
    void onTap(const BoosterElement&);
    void onToggle(std::string_view boosterName);
    void onBoostersChange(const BoostersChange&);
    void redraw();

    std::vector<std::string> _offered;
    std::vector<BoosterElement*> _boosters;
};

}  // namespace game
