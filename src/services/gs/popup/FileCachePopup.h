#pragma once
#include "services/gs/popup/BasePopup.h"

namespace game::gs {

namespace popup {
class Asset;
}

// A panel of buttons, images and texts. It can be shown once: removing it from the stage ends it.
class FileCachePopup : public BasePopup {
public:
    using BasePopup::BasePopup;

    std::optional<std::string> getText(std::string_view name) const override;
    void removeAsset(std::string_view name) override;
    void swapAsset(std::string_view name) override;
    void rearm() override { _clicked = false; }
    void dispose() override;

private:
    void buildBase() override;
    void buildAll() override;
    rt::Ref<popup::Asset> makeAsset(const rt::Value& entry);
    void clickOk();
    void onClick(rt::Message<PopupEvent>, const PopupEvent&);

    std::map<std::string, rt::Ref<popup::Asset>, std::less<>> _assets;
    std::map<std::string, int, std::less<>> _places;  // index in the popup's "assets": the drawing order
    bool _clicked = false;
};

}  // namespace game::gs
