#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Offers two ways to sign in, and shows the coins that each still pays. The popup only asks; the two actions
// do the rest, and run when the popup begins to close.
class SaveYourProgressPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "SaveYourProgressPopup";
    SaveYourProgressPopup(rt::Action facebook, rt::Action siwa, rt::Action exit = nullptr)
        : UIBuilderPopup(NAME, "save_your_progress_popup"), _fbCallback(std::move(facebook)),
          _siwaCallback(std::move(siwa)), _exitCallback(std::move(exit)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void close(rt::Action&);

    rt::Action _fbCallback, _siwaCallback, _exitCallback;
    ContainerButton *_exitButton = nullptr, *_fbButton = nullptr, *_siwaButton = nullptr;
    rt::Container *_fbIncentive = nullptr, *_siwaIncentive = nullptr;
    rt::TextField *_fbIncentiveQty = nullptr, *_siwaIncentiveQty = nullptr;
    rt::TextField *_signInSiwaTxt = nullptr, *_appleTxt = nullptr;
};

}  // namespace game
