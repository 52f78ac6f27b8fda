#pragma once

#include "features/diorama/scene/DioramaScene.h"

namespace game {

class ContainerButton;
class IDioramaView;

// A slot of the star form. When its sticker has landed, the DioramaScreenFlow continues.
class DioramaStickerElement : public DioramaSlot {
public:
    DioramaStickerElement(rt::DisplayObject& art, bool placed)
        : DioramaSlot("DioramaStickerElement", art, placed) {}

private:
    void build() override;
};

// The marker that hovers where the next sticker will be placed; a tap buys it.
class DioramaSpot : public UIBuilderUIElement {
public:
    static constexpr rt::Message<> TAPPED{"spotTapped"};  // bubbles

    DioramaSpot() : UIBuilderUIElement("DioramaSpot", "diorama_spot", Scaling::ToParent) {}
    void moveTo(rt::Point foot);

private:
    void bind(rt::Binder&) override;
    void build() override;

    ContainerButton* _spotButton = nullptr;
};

// The scene of the star form.
class DioramaNewBackground : public DioramaScene {
public:
    explicit DioramaNewBackground(const IDioramaView&);

    void swapAnimation(int dioramaId, rt::Action onFinish);

private:
    void build() override;
    void markNextSpot();

    rt::Value _claimedStickers;
    std::vector<DioramaStickerElement*> _slots;  // in the order of buying
    DioramaSpot* _spot = nullptr;
};

}  // namespace game
