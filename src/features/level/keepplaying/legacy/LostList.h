#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

struct LevelDef;

// One thing that the player loses by giving up.
class PreFailItem : public UIBuilderUIElement {
public:
    struct Entry {
        int amount = 0;
        std::string icon;
        bool operator==(const Entry&) const = default;
    };
    explicit PreFailItem(Entry entry, std::string_view layoutName = "outofmoves_item")
        : UIBuilderUIElement("PreFailItem", layoutName, Scaling::ToParent), _entry(std::move(entry)) {}

private:
    void bind(rt::Binder&) override;
    void build() override;

    Entry _entry;
    rt::TextField* _amount = nullptr;
    rt::Image* _icon = nullptr;
};

// What the player loses by giving up: progress in quests and events, and the hard level's wheel.
std::vector<PreFailItem::Entry> listWhatIsLost(const LevelDef&, std::optional<int> weekendLeagueStep);

}  // namespace game
