#pragma once

#include "features/diorama/scene/DioramaScene.h"

namespace game {

class IDioramaView;

// A slot of the star form. When its sticker has landed, the arrival goes on.
class DioramaStickerElement : public DioramaSlot {
public:
    DioramaStickerElement(rt::DisplayObject& art, bool placed)
        : DioramaSlot("DioramaStickerElement", art, placed) {}

private:
    void build() override;
};

// The scene of the star form. A marker hovers where the next sticker will stand.
class DioramaNewBackground : public DioramaScene {
public:
    explicit DioramaNewBackground(const IDioramaView&);

    void swapAnimation(int dioramaId, rt::Action onFinish);

private:
    void build() override;
    void markNextSpot();

    rt::Value _claimedStickers;
    std::vector<DioramaStickerElement*> _slots;  // in the order of buying
    rt::DisplayObject* _spot = nullptr;
};

}  // namespace game
