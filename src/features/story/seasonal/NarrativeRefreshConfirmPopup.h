#pragma once
#include "features/story/popups/StoryPopup.h"

namespace game {

// Asks the player to confirm the price for replacing a side quest, or for ending its pause.
class NarrativeRefreshConfirmPopup : public StoryPopup {
public:
    static constexpr rt::Name NAME = "NarrativeRefreshConfirmPopup";
    // `paid` runs as soon as the price is paid, even if the popup no longer exists.
    NarrativeRefreshConfirmPopup(std::function<void()> paid, int price, std::string currency,
                                 std::string question)
        : StoryPopup(NAME, "narrative_mission_unlock"), _paid(std::move(paid)), _price(price),
          _currency(std::move(currency)), _question(std::move(question)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void buy();

    std::function<void()> _paid;
    int _price;
    std::string _currency, _question;
    rt::TextField *_mainTextfield = nullptr, *_costText = nullptr;
    rt::Image* _currencyIcon = nullptr;
    ContainerButton *_buttonYes = nullptr, *_buttonNo = nullptr;
};

}  // namespace game
