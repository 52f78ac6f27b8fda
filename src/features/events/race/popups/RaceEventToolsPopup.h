#pragma once
#include "features/events/race/RaceEventPersistence.h"
#include "ui/developer/BasePopupDev.h"

namespace rt {
class Label;
class ScrollContainer;
class TextInput;
}  // namespace rt

namespace game {

// Lets a developer change the race's times and progress. All changes are saved at once; the race's popup
// shows them when it next opens.
class RaceEventToolsPopup : public BasePopupDev {
public:
    RaceEventToolsPopup(RaceEventPersistence& race, int amountOfLevels);

private:
    void build() override;
    void addRound();
    void addLevels();
    void addTimes();
    void addBot(int index);
    void addSeparator();

    void setLevelsBeaten(int levels);
    void showPercentage();
    void endInstanceAt(double time);
    void editBot(int index, const std::function<void(RaceBotVO&)>& change);

    RaceEventPersistence& _race;
    const int _amountOfLevels;
    rt::ScrollContainer* _list = nullptr;
    rt::TextInput* _levels = nullptr;
    rt::Label* _percentage = nullptr;
};

}  // namespace game
