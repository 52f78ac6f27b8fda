#pragma once

#include "features/diorama/tutorial/InfoPopupWithOkButton.h"

namespace game {

class Borrowed;

// Help for the timed town.
class FTUEDioramaNoTutorial : public InfoPopupWithOkButton {
public:
    static constexpr rt::Name NAME = "FTUEDioramaNoTutorial";
    FTUEDioramaNoTutorial() : InfoPopupWithOkButton("FTUE_diorama_no_tutorial_popup", nullptr, NAME) {}
};

// Introduces the timed town. A new player sees one page. All others get a tour of home, which highlights one
// part after the other and ends at the level's button.
class FTUEDiorama : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "FTUEDiorama";
    static constexpr int STEP_OLD_USER = 0, STEP_NEW_USER = 3, PAGES = 12;

    FTUEDiorama();
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    void bind(rt::Binder&) override;
    void postInit() override;
    // Invisible, because the layout already darkens the screen.
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return makeOverlay(0); }
    void showPage();
    void pointAtPlay();
    void goOn();
    void putBack();
    void track(std::string_view action) const;

    bool _isNewPlayer;
    int _page;
    ContainerButton* _buttonNext = nullptr;
    rt::DisplayObject *_tapAnywhere = nullptr, *_circleLayout = nullptr, *_quadLayout = nullptr,
                      *_layout = nullptr;
    std::array<rt::DisplayObject*, PAGES> _pages{};
    rt::Container* _canvas = nullptr;
    std::vector<Borrowed*> _lifted;
};

}  // namespace game
