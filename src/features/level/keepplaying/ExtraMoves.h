#pragma once
#include "features/store/AbstractStoreObject.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

struct LevelDef;

namespace KeepPlayingExtraMovesModes {
constexpr std::string_view DEFAULT = "default";        // the number of moves in the store's item
constexpr std::string_view DBADDITION = "dbAddition";  // a number that grows with the fails on the level
}  // namespace KeepPlayingExtraMovesModes

// How many moves a player gets to play on, and how the popups show them.
class IExtraMovesController : public rt::Object {
public:
    virtual std::optional<AbstractStoreObject> getStoreObject(std::string_view key) const = 0;
    virtual rt::Ref<UIBuilderUIElement> getDisplayObject(std::string_view key, bool videoAds) const = 0;
    virtual void addBuyTier() = 0;
};

struct ExtraMovesFactory {
    static rt::Ref<IExtraMovesController> getController(std::string_view extraMovesMode, const LevelDef&);
};

}  // namespace game
