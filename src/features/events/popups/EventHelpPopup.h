#pragma once
#include "features/events/popups/EventPopup.h"

namespace game {

// Explains an event in one or two pages, each a popup of its own. After the last page come further
// explanations (the boost, the prizes by rank), and then `introPopup`. The back key skips all of them.
class EventHelpPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventHelpPopup";
    struct Options {
        int version = 0;  // the number of the page
        bool onlyOne = false;
        rt::Ref<BaseUIBuilderPopup> introPopup;
    };

    explicit EventHelpPopup(const EventDef& event) : EventHelpPopup(event, Options{}) {}
    EventHelpPopup(const EventDef&, Options);

    void onExit() override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void turnPage(int by);

    Options _options;
    ContainerButton *_playBtn = nullptr, *_button_close = nullptr, *_previousBtn = nullptr;
    std::array<rt::TextField*, 4> _fixedTexts{};
};

// Explains how much a boost adds to the score of an event's quest.
class BoosterBonusHelpPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "BoosterBonusHelpPopup";
    explicit BoosterBonusHelpPopup(const EventDef& event, rt::Ref<BaseUIBuilderPopup> introPopup = nullptr)
        : EventPopup(NAME, "event13_info3_popup", event, BackKey::Ignored),
          _introPopup(std::move(introPopup)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void addSparkles();

    rt::Ref<BaseUIBuilderPopup> _introPopup;
    ContainerButton *_boostButton0 = nullptr, *_boostButton1 = nullptr, *_nextButton = nullptr;
    rt::TextField* _descriptionText = nullptr;
};

}  // namespace game
