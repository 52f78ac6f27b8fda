#pragma once
#include "data/OrderedMap.h"
#include "features/hub/bottom/BottomHUDPopupSection.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// While a tutorial explains gems, lifts their counter above the dimmed screen and lets it bounce.
class BottomHUDUraniumTutorial : public rt::Object {
public:
    void showTutorialUranium();
    void stopTutorialUranium();

    rt::Weak<rt::DisplayObject> display;  // the counter; while this is null, nothing is lifted

private:
    void build() override;
    void ending() override;

    rt::Weak<rt::Container> _formerParent;  // set while the counter is lifted
    struct {
        rt::Point position, pivot;
        float scale = 1;
    } _former;
    rt::Scope _bounce{*this};
};

// The full-screen frame around the collections, the quests and the boxes. The quests' badge opens it.
class BottomHUDPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "BottomHUDPopup";

    // `source` is the id of the section that shows first: see BottomHUDConstants.
    explicit BottomHUDPopup(std::string_view source, rt::Action onClose = nullptr)
        : UIBuilderPopup(NAME, "collection_interface_layout", BackKey::Closes), _source(source),
          _onClose(std::move(onClose)) {}

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;
    void closePopUpFromBackButton() override;
    BottomHUDUraniumTutorial& uraniumHint() { return *_uraniumHint; }

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return makeOverlay(0); }
    template <class Section> void addSection(std::string_view id, std::string_view buttonName);
    void onClose(const rt::Value& wish);

    std::string _source;
    rt::Action _onClose;
    rt::Ref<BottomHUDUraniumTutorial> _uraniumHint = rt::make<BottomHUDUraniumTutorial>();
    BottomHUDPopupInterfaceElements _frame;
    rt::OrderedMap<rt::Ref<BottomHUDPopupSection>> _sections;
};

}  // namespace game
