#pragma once
#include "ui/developer/BasePopupDev.h"

namespace game {

// One long text in small print, to scroll through, and a "Close" button.
class GenericTextViewPopup : public BasePopupDev {
public:
    explicit GenericTextViewPopup(std::string text, rt::Size size = {500, 500})
        : BasePopupDev(size), _text(std::move(text)) {}

protected:
    void build() override;

    std::string _text;
};

// Shows a configuration as the game currently reads it, and copies its JSON to the clipboard.
class ConfigViewPopup : public GenericTextViewPopup {
public:
    explicit ConfigViewPopup(std::string_view configName)
        : GenericTextViewPopup("", {550, 800}), _configName(configName) {}

private:
    void build() override;

    std::string _configName;
};

}  // namespace game
