#pragma once
#include "features/store/AbstractStoreObject.h"
#include "features/story/popups/StoryPopup.h"

namespace game {

// Asks the player to confirm the price for replacing a side quest, or for ending its pause. Closes when there
// is nothing left to buy: when the season ends, or the pause.
class NarrativeRefreshConfirmPopup : public StoryPopup {
public:
    static constexpr rt::Name NAME = "NarrativeRefreshConfirmPopup";
    // `paid` runs as soon as the price is paid, even if the popup no longer exists.
    NarrativeRefreshConfirmPopup(std::function<void()> paid, int price, std::string currency,
                                 std::string question, std::optional<rt::Milliseconds> endOfPause = {});

private:
    void bind(rt::Binder&) override;
    void init() override;
    void buy();

    std::function<void()> _paid;
    AbstractStoreObject _item;
    std::string _question;
    rt::TextField *_mainTextfield = nullptr, *_costText = nullptr;
    rt::Image* _currencyIcon = nullptr;
    ContainerButton *_buttonYes = nullptr, *_buttonNo = nullptr;
};

}  // namespace game
