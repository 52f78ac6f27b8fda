#pragma once

#include "features/diorama/progression/DioramaDEVController.h"
#include "ui/developer/BasePopupDev.h"

namespace game {

class ProgressionButton;

// Two buttons for developers, beside the player's stars. One opens DioramaProgressionDEVPopup, the other
// gives the stars for the next purchase.
class DioramaDEVButtons : public rt::Object {
public:
    DioramaDEVButtons(rt::Ref<DioramaDEVController>, rt::DisplayObject& forceButton,
                      rt::DisplayObject& menuButton, const ProgressionButton&);

private:
    rt::Ref<DioramaDEVController> _controller;
    rt::DisplayObject& _forceButton;
    const ProgressionButton& _owner;
};

class DioramaProgressionDEVPopup : public BasePopupDev {
public:
    explicit DioramaProgressionDEVPopup(rt::Ref<DioramaDEVController> controller)
        : BasePopupDev({550, 750}), _controller(std::move(controller)) {}

private:
    void build() override;
    void changeStars(int direction);
    void needReload() { _note->setVisible(true); }
    void close();

    rt::Ref<DioramaDEVController> _controller;
    rt::Ref<rt::DisplayObject> _note, _starStep, _target;
};

}  // namespace game
