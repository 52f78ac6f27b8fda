#pragma once
#include "features/events/popups/EventPopup.h"

namespace game {

// Introduces an event: what to do, for how long, and what the player can win. Its play button leads to the
// event's main popup.
class EventIntroPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventIntroPopup";
    enum class Occasion { Intro, Reminder, Cooldown };
    struct Options {
        std::string_view defaultLayout = "gas_event_start_popup";
        Occasion occasion = Occasion::Intro;
        bool info = false;  // only informs; its button just closes it
        rt::Name popupName = NAME;
    };

    explicit EventIntroPopup(const EventDef& event) : EventIntroPopup(event, Options{}) {}
    EventIntroPopup(const EventDef&, Options);

protected:
    void bind(rt::Binder&) override;
    void init() override;
    virtual void onPlay();
    virtual void onHelp() { showHelp(); }
    virtual void showEventPopup();
    void setBackground();

private:
    void showTexts();
    void showWhatThereIsToWin();
    void explainThePrizes();

    EventPopupDef _definition;
    bool _info;
    rt::TextField *_title = nullptr, *_message = nullptr, *_message2 = nullptr;
    rt::Image *_imageInstance = nullptr, *_badge = nullptr, *_turboIcon = nullptr,
              *_collectionImage = nullptr;
    rt::Container* _prizes = nullptr;
    ContainerButton *_button_close = nullptr, *_eventBtn = nullptr, *_playBtn = nullptr,
                    *_helpButton = nullptr;
};

}  // namespace game
