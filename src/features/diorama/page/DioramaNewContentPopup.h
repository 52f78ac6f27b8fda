#pragma once

#include "features/diorama/progression/DioramaContentUnlockController.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class ContainerButton;

// Announces new dioramas, with a picture of the newest.
class DioramaNewContentPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "DioramaNewContentPopup";
    explicit DioramaNewContentPopup(rt::Ref<DioramaContentUnlockController> controller)
        : UIBuilderPopup(NAME, "snapshotsNewContent_popup", BackKey::Closes),
          _controller(std::move(controller)) {}

    void closePopUpFromBackButton() override { onOk(); }

private:
    void bind(rt::Binder&) override;
    void init() override;
    void showPreview();
    void onOk();

    rt::Ref<DioramaContentUnlockController> _controller;
    std::string _asset;
    bool _mustUnload = false;
    ContainerButton* _containerButton = nullptr;
    rt::Container* _snapshotMask = nullptr;
    rt::DisplayObject *_loadingImage = nullptr, *_cover = nullptr;
    rt::Scope _loading{*this};
};

}  // namespace game
