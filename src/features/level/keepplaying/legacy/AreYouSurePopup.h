#pragma once
#include "features/level/keepplaying/legacy/OutOfMovesPopup.h"

namespace game {

class TextFieldTimerUtil;

// Repeats the offer of more moves to a player who gives up and would lose something: an event's prize, or the
// extra stars for a win at the first or second try.
class AreYouSurePopup : public OutOfMovesPopup {
public:
    static constexpr rt::Name NAME = "AreYouSurePopup";
    AreYouSurePopup(int levelId, std::string eventId, std::string_view layoutName, rt::Name popupName = NAME);
    ~AreYouSurePopup() override;

protected:
    void bind(rt::Binder&) override;
    void init() override;
    void addListeners() override;
    bool mayBringTheHelicopter() const override { return false; }
    virtual void onHelp() {}
    const EventDef* event() const;

    const std::string _eventId;
    rt::Image* _team_image = nullptr;
    rt::TextField *_text_header = nullptr, *_title = nullptr, *_description = nullptr, *_score = nullptr;
    rt::TextField *_lose = nullptr, *_points_text = nullptr;

private:
    void showTheTry();

    rt::Ref<TextFieldTimerUtil> _timerUtil;
    rt::TextField *_timerText = nullptr, *_firstTryText = nullptr;
    ContainerButton *_button_close = nullptr, *_helpButton = nullptr;
    rt::Container* _spidersContainer = nullptr;
    rt::DisplayObject *_firstTryContainer = nullptr, *_secondTryContainer = nullptr;
};

}  // namespace game
