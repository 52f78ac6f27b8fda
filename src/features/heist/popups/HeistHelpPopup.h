#pragma once
#include "ui/popups/UIBuilderPopup.h"

#include <array>

namespace game {

// The rules of the heist, on four animated pages.
class HeistHelpPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "HeistHelpPopup";
    static constexpr int PAGES = 4;
    HeistHelpPopup() : UIBuilderPopup(NAME, "heist_help", BackKey::Closes) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void showPage(int page);

    std::array<rt::Container*, PAGES> _pages{};
    std::array<ContainerButton*, PAGES> _exitButtons{};
    std::array<ContainerButton*, PAGES - 1> _nextButtons{};
    ContainerButton *_repeatTutorial = nullptr, *_heistPlay = nullptr;
};

}  // namespace game
