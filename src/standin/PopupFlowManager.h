/*
 * Declares the opener of the loading and quit popups, along with two independent flags. The
 * loading flag follows notices, while the network flag is set and cleared only by callers.
 */
#pragma once
#include "runtime/core/Object.h"

namespace game {

// Opens the popups that belong to no screen.
class PopupFlowManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "PopupFlowManager";

    void showQuitAppPopup();
    // This only remembers that the popup was shown; opening it is up to the caller.
    void markNetworkUnavailablePopupShown() { _networkPopupShown = true; }
    void resetNetworkUnavailablePopup() { _networkPopupShown = false; }
    bool networkUnavailablePopupShown() const { return _networkPopupShown; }

private:
    void build() override;
    void showLoadingPopup();

    bool _loadingPopupShown = false;
    bool _networkPopupShown = false;
};

}  // namespace game
