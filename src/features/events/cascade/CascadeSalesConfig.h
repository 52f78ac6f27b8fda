// The documents of the cascade sale: a column of offers, each of which opens the next one.
#pragma once
#include "runtime/clock/TimeSource.h"
#include "services/config/BootstrapConfig.h"

#include <optional>

namespace game {

struct CascadeSalesConfigVO {
    struct Layouts {
        std::string mainPopup, element;
        static const rt::FieldList& fields();
    };

    bool enabled = false;
    std::vector<std::string> assets;  // the scenes that the sale needs
    int saleElementsInPopup = 0;      // rows that show at once; fewer than three count as three
    int maxElementsInRow = 0;         // a row with more rewards shows its bundle's picture instead
    bool saleBadge = false;           // the badge has a price tag
    Layouts layouts;

    static Config<CascadeSalesConfigVO> get();
    static const rt::FieldList& fields();
};

// One run of the sale. The player's progress is saved together with the run's id.
struct CascadeSalesInstanceVO {
    int id = 0;
    std::optional<rt::Milliseconds> startTime, endTime;  // if one of them is missing, the sale never runs
    int minLevel = 0;
    int cycles = 0;                  // only for the developers' form; the sale itself always repeats
    std::vector<std::string> sales;  // keys of "CascadeSalesStoreConfig"; unknown ones are left out

    bool isRunningAt(rt::Milliseconds time) const {
        return startTime && endTime && *startTime <= time && time < *endTime;
    }
    static const rt::FieldList& fields();
};

struct CascadeSalesLiveConfigVO {
    std::vector<CascadeSalesInstanceVO> instances;
    static const rt::FieldList& fields();
};

// The runs, in the order of the configuration. A developer's changes to them last until the configuration
// changes or the game ends.
class CascadeSalesInstances : public rt::Object {
public:
    static constexpr rt::Name NAME = "CascadeSalesInstances";

    static std::vector<CascadeSalesInstanceVO>& all();
    static const CascadeSalesInstanceVO* find(int id);  // null if it is no longer configured
    static void edit(int id, const std::function<void(CascadeSalesInstanceVO&)>& change);

    // For the developers' settings.
    static void activate();    // starts the first run now, for a day
    static void deactivate();  // ends all runs now

private:
    Config<CascadeSalesLiveConfigVO> _source;
    std::vector<CascadeSalesInstanceVO> _instances;
};

}  // namespace game
