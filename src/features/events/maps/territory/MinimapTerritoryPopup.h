#pragma once
#include "features/events/maps/EventMapPopup.h"

namespace game {

// The map of the cart chase, and its rival. Each time the countdown ends, the rival takes the marked node and
// marks another. A closed map stands still; when it opens, the rival first takes what the missed countdowns
// would have brought.
class MinimapTerritoryPopup : public EventMapPopup {
public:
    static constexpr rt::Name NAME = "MinimapTerritoryPopup";
    explicit MinimapTerritoryPopup(const EventDef&);

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    using Progress = UserEventProgressVO;
    enum class Changes { Show, Settle };  // what to do with nodes that were just won
    enum class Capture { Quiet, Animated };
    enum class Winner { Player, Rival };

    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void findNodes();
    void showPrizes();
    void onNode(int index);

    void onTimer();
    void onTimerOver();
    void aiClaimNode(Capture);
    int nextTarget(const Progress&) const;

    void initNodes(Changes);
    std::string statusWords(const Progress&) const;
    void showStatus(const Progress&);
    void showMarker(const Progress&);
    void nodeChange(ContainerButton& node, Winner);  // plays the capture, then calls initNodes
    void stunnedStars(rt::Point);

    std::vector<ContainerButton*> _nodes;
    rt::Image* _marker = nullptr;
    rt::Weak<rt::DisplayObject> _stars;
    std::vector<rt::Weak<rt::DisplayObject>> _arrivals;
    rt::Scope _rival{*this}, _changing{*this};
    int _lost = 0;  // how many nodes the player lost when the rival last took some

    ContainerButton* _button_help = nullptr;
    rt::Image *_aiImage = nullptr, *_playerImage = nullptr;
    rt::Container* _prizes = nullptr;
    rt::TextField *_stunTimerText = nullptr, *_statusText = nullptr;
    rt::TextField *_totalGoal = nullptr, *_pointsText = nullptr, *_dayText = nullptr;
};

}  // namespace game
