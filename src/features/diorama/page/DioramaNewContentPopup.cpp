#include "features/diorama/page/DioramaNewContentPopup.h"

#include "features/diorama/flow/DioramaAnimationOrder.h"
#include "features/loading/OnDemandLoaderController.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "services/assets/AssetManager.h"
#include "services/bus/DioramaNotifications.h"
#include "ui/ContainerButton.h"

namespace game {

void DioramaNewContentPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("containerButton", _containerButton);
    b.need("snapshotMask", _snapshotMask);
    b.need("loadingImage", _loadingImage);
    b.need("overlay", _cover);
}

void DioramaNewContentPopup::init() {
    UIBuilderPopup::init();
    playLayoutTweens("onOpen");
    tap(_containerButton, [this] { onOk(); });

    _asset = _controller->getLastDioramaBackgroundAsset();
    if (Singleton::assetManager().hasTexture(_asset)) return showPreview();
    _loading.tween(*_loadingImage, 1).by(rt::Property::Rotation, rt::PI).ease(rt::ease::Linear).endless();
    _mustUnload = true;
    Singleton::onDemandLoaderController().enqueueOnDemand({_asset});
    Singleton::onDemandLoaderController().loadOnDemand(_loading.guarded([this] { showPreview(); }));
}

void DioramaNewContentPopup::showPreview() {
    if (!Singleton::assetManager().hasTexture(_asset)) return;  // not downloaded: the spinner stays
    const float width = _snapshotMask->width();
    auto& preview = _snapshotMask->addChildAt(rt::make<rt::Image>(texture(_asset)), 0);
    preview.alignPivot();
    preview.setPosition(part(*_snapshotMask, "dioramaPlaceholder").position());
    preview.setScale(2 * width / preview.width());  // only the middle of a background is worth showing
    _loadingImage->setVisible(false);
    tween(*_cover, 0.5).alpha(0);
}

void DioramaNewContentPopup::onOk() {
    if (isClosing()) return;
    _controller->saveNewContentSeen();
    _loading.end();
    if (_mustUnload) Singleton::onDemandLoaderController().unloadOnDemand({_asset});
    closePopUp();
    bus().send(NotificationType::DIORAMA_SCREEN_FLOW_UPDATE, DioramaAnimationOrder::DIORAMA_CONTENT_UNLOCK);
}

}  // namespace game
