#include "features/diorama/scene/DioramaScene.h"

#include "features/diorama/scene/DioramaCompleteEffect.h"
#include "features/title/Actor.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "services/config/BootstrapConfig.h"

namespace game {
namespace {

constexpr rt::Point MIDDLE{320, 568};
constexpr rt::Size PAINTED{2048, 1400};  // the size of every background picture
constexpr float FOOT_SHARE = 0.3f;       // from a sticker's middle down to its foot, as a share of its height
constexpr float FRAMED_SCALE = 0.75f;
constexpr float FRAMED_SHIFT = 56;  // centres the stickers, which are in the scene's upper half

void gatherRigs(const rt::Value& element, std::vector<rt::Name>& rigs) {
    if (element.has("rig")) rigs.push_back(rt::Name::of(element["rig"].toString()));
    for (const rt::Value& child : element["children"].elements()) gatherRigs(child, rigs);
}

}  // namespace

DioramaSlot::DioramaSlot(rt::Name className, rt::DisplayObject& art, bool shown)
    : UIBuilderUIElement(className, "diorama_sticker", Scaling::ToParent), _stickerId(art.name()), _art(art),
      _shownAtFirst(shown) {}

void DioramaSlot::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("stickerContainer", _stickerContainer);
    b.need("stickerButton", _stickerButton);
}

void DioramaSlot::build() {
    UIBuilderUIElement::build();
    setTouchable(false);
    setPosition(_art.position());
    _footBelow = _art.height() * FOOT_SHARE;
    _art.parent()->addChildAt(*this, _art.parent()->indexOf(_art));
    _stickerContainer->addChild(_art);
    _stickerContainer->setVisible(_shownAtFirst);
    _art.setPosition(0, 0);
}

void DioramaSlot::appear(rt::Action then) {
    _stickerContainer->setVisible(true);
    playLayoutTweens("onPlace");
    after(LANDING_SECONDS, [this] {
        playSound("hm_sfx_direct_attack");
        playLayoutTweens("onLand");
        bubble(LANDED);
    });
    after(APPEARANCE_SECONDS, [lock = lockInput(), then = std::move(then)]() mutable {
        lock.cancel();
        then();
    });
}

std::vector<rt::Name> DioramaScene::castOf(std::string_view layoutName) {
    std::vector<rt::Name> rigs;
    gatherRigs(BootstrapConfig::getLayout(layoutName)["layout"], rigs);
    return rigs;
}

void DioramaScene::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("maskLayout", _maskLayout);
    b.need("container", _container);
}

void DioramaScene::build() {
    UIBuilderUIElement::build();
    _frame = &_sprite->add<rt::Container>();
    _frame->addChild(*_maskLayout);
    _frame->movePivot(MIDDLE);
    _container->movePivot(MIDDLE);

    _completeEffect = &_frame->add<DioramaCompleteEffect>();
    _completeEffect->alignPivot();
    _completeEffect->setPosition(MIDDLE);
    _completeEffect->setTouchable(false);
    _completeEffect->setVisible(false);
    on(*this, DioramaSlot::LANDED, [this] { cheer(); });
}

void DioramaScene::cheer() {
    for (const auto& child : _container->children())
        if (const auto actor = child.as<Actor>()) actor->cheer();
}

void DioramaScene::resetOnScreen(float width, float height, double animationDuration) {
    if (_swapping) return;
    if (animationDuration == 0) return setFrameSize({width, height});
    tween(animationDuration).count(0, 1, [this, from = _size, width, height](double share) {
        setFrameSize(
            {std::lerp(from.width, width, float(share)), std::lerp(from.height, height, float(share))});
    });
}

void DioramaScene::setFrameSize(rt::Size size) {
    _size = size;
    _maskLayout->setClipRect(
        rt::Rect{MIDDLE.x - size.width / 2, MIDDLE.y - size.height / 2, size.width, size.height});
    _container->setScale(std::max({1.f, size.width / PAINTED.width, size.height / PAINTED.height}));
}

void DioramaScene::playSwap(int dioramaId, Framed framed, rt::Action gone) {
    _completeEffect->setTitle(localized("snapshots_name_" + std::to_string(dioramaId)));
    _swapping = true;
    bubble(SWAP_BEGAN);
    rt::runtime().stage().add<DioramaCompletedScreenEffect>().runParticles();
    playSound("hm_sfx_diorama_complete");
    cheer();

    const rt::Size window = _size;
    auto& rays = _sprite->addChildAt(
        rt::make<UIBuilderUIElement>(rt::Name("DioramaRays"), "diorama_complete_rays", Scaling::ToParent), 0);
    rays.setPosition(MIDDLE);
    rays.setScale(std::max({1.f, window.width / PAINTED.width, window.height / PAINTED.height}));
    auto& flash = _sprite->add<rt::Quad>(window.width, window.height);
    flash.alignPivot();
    flash.setPosition(MIDDLE);
    setFrameSize(_completeEffect->opening());
    _container->setY(MIDDLE.y + FRAMED_SHIFT);

    rt::Timeline& swap = timeline();
    swap.append(flash, 0.1).alpha(0).then([this, framed] {
        _completeEffect->setVisible(framed == Framed::Yes);
    });
    swap.append(*_frame, 0.7).scale(0.9f * FRAMED_SCALE).ease(rt::ease::QuadIn);
    swap.append(*_frame, 0.3).scale(FRAMED_SCALE);
    swap.wait(0.5);
    swap.append(*_frame, 0.2).x(1.2f * MIDDLE.x);
    swap.append(*_frame, 0.3).x(-window.width).alpha(0).ease(rt::ease::QuadIn);
    swap.alongside(rays, 0.3).alpha(0);
    after(SWAP_SECONDS, [this, gone = std::move(gone)] {
        dispose();
        gone();
    });
}

}  // namespace game
