#pragma once
#include "features/events/maps/EventMapPopup.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// One stall of the market, in its owner's colours.
class TerritoryNode : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "TerritoryNode";
    // The event belongs to the map's popup, which exists longer than this node.
    TerritoryNode(const EventDef& event, std::size_t index)
        : UIBuilderUIElement(NAME, event.layoutOf("node"), Scaling::ToParent), _event(event), _index(index) {}

    void startTruckAnimation();

private:
    void bind(rt::Binder&) override;
    void build() override;
    rt::Value nodeData() const;
    void setNode();
    void onNodeTriggered() const;

    const EventDef& _event;
    const std::size_t _index;
    ContainerButton* _nodeButton = nullptr;
    rt::Image* _image = nullptr;
};

// The market: its stalls, the rival's bar, the round and its prizes.
class TerritoryDisplayPopup : public EventMapPopup {
public:
    static constexpr rt::Name NAME = "TerritoryDisplayPopup";
    explicit TerritoryDisplayPopup(const EventDef& event)
        : EventMapPopup(NAME, event.layoutOf("minimap"), event, BackKey::Closes) {}

    void onExit() override;
    void closePopUpFromBackButton() override { onExit(); }

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;

    void refreshMap();
    void buildNodes();
    void showRound();
    void showOverlay(std::string_view textKey);
    void toggleObtainedPrize();
    void refreshTrucksAmount();
    void resetProgressBar();
    void particleEffect(float height);
    void onStartButton();

    std::vector<rt::Point> _places;
    std::vector<TerritoryNode*> _nodes;
    rt::Scope _celebration{*this};

    ContainerButton *_button_help = nullptr, *_startButton = nullptr, *_prizesContainer = nullptr;
    rt::Container *_trucksPositions = nullptr, *_enemyProgressBar = nullptr;
    rt::Container *_levelEndContainer = nullptr, *_spidersContainer = nullptr;
    rt::TextField *_title = nullptr, *_currentRoundText = nullptr;
    rt::TextField *_currentTruckAmount = nullptr, *_levelEndText = nullptr;
};

}  // namespace game
