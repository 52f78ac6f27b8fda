#pragma once
#include "data/Value.h"
#include "runtime/display/Container.h"

namespace game {

class BoostSlot;
struct BoostersChange;

// The booster bar: which tools a level offers, when they may be used, and whether they come from the player's
// stock. The bar's origin is on the upper edge of the table that LevelScenery draws below the board.
class BoostsElement : public rt::Container {
public:
    static constexpr std::string_view NORMAL = "normal";        // the player's own stock; more can be bought
    static constexpr std::string_view UNLIMITED = "unlimited";  // boosters that the level itself gives
    static constexpr std::size_t MOST_SLOTS = 4;
    static inline rt::Weak<BoostsElement> testInstance;  // the bar of the running level

    struct Stock {
        std::string_view buyMode = NORMAL;
        rt::Value amounts;  // by booster
        // Only for a level's own boosters: after `uses_per_move` uses in one move, the bar is locked for
        // `move_interval` moves.
        int move_interval = 0, uses_per_move = 0;
    };
    static Stock stockFor(const rt::Value& allowanceOfTheLevel);  // without an allowance: the player's own

    BoostsElement(Stock, std::vector<std::string> levelBoosts);

    std::string_view buyMode() const { return _stock.buyMode; }
    const std::vector<BoostSlot*>& slots() const { return _boostSlots; }
    void update();
    void testRandomBoosterSelection();

private:
    void build() override;
    void addSlots();
    void listen();
    BoostSlot* slotOf(std::string_view boost) const;

    void onPicked(BoostSlot&);
    void take(BoostSlot&);
    void onCurrentBoosterChange();
    void onBoosterUsed(const std::string& boost);
    void onBoostersChange(const BoostersChange&);
    void onReduceComplete();
    void enableAll(bool);

    Stock _stock;
    std::vector<std::string> _levelBoosts;
    std::vector<BoostSlot*> _boostSlots;
    BoostSlot* _selectedBoost = nullptr;
    std::string _latestTouchedBoost;  // selected at once if the player buys it now
    int _uses_during_current_move = 0;
    int _moves = 0;  // since a booster was used, or the bar was unlocked
    int _swapsSeen = 0;
    bool _locked = false;
};

}  // namespace game
