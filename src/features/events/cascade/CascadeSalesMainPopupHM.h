#pragma once
#include "features/events/cascade/CascadeSalesConfig.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class CascadeSalesLayoutElement;
class TextFieldTimerUtil;

// The popup of the cascade sale: the offer that is open now, and the next ones below it.
class CascadeSalesMainPopupHM : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "CascadeSalesMainPopupHM";
    explicit CascadeSalesMainPopupHM(const CascadeSalesInstanceVO&);

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onExit() override;
    void trackOpen(std::string_view) override;

    const CascadeSalesInstanceVO _instance;
    rt::Ref<CascadeSalesLayoutElement> _rows;
    rt::Ref<TextFieldTimerUtil> _countdown;

    ContainerButton *_exitButton = nullptr, *_toolsButton = nullptr;
    rt::Container *_layoutGroup = nullptr, *_clock = nullptr;
    rt::TextField* _time = nullptr;
};

}  // namespace game
