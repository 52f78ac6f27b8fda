#pragma once
#include "features/loading/LoadingTipsConfigVO.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// A card with a picture and a word of advice.
class LoadingTipsElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "LoadingTipsElement";

    explicit LoadingTipsElement(LoadingTipDef tip)
        : UIBuilderUIElement(NAME, "loadingscreen_popover", Scaling::ToParent), _tip(std::move(tip)) {}

    static std::optional<LoadingTipDef> chooseTip();  // for where the player is now

private:
    static std::optional<TipOccasion> occasion();  // defined in navigation/RootScreen.cpp
    void bind(rt::Binder&) override;
    void build() override;

    LoadingTipDef _tip;
    rt::Image* _image = nullptr;
    rt::TextField* _text = nullptr;
};

}  // namespace game
