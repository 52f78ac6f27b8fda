#pragma once

#include "features/diorama/scene/DioramaScene.h"
#include "features/rewards/RewardDef.h"

namespace game {

struct DioramaDef;

// A slot of the timed form.
class DioramaSticker : public DioramaSlot {
public:
    DioramaSticker(rt::DisplayObject& art, bool shown, rt::Rect buttonPlaceholder)
        : DioramaSlot("DioramaSticker", art, shown), _buttonPlace(buttonPlaceholder) {}

    void unlockSticker(rt::Action landed) { appear(std::move(landed)); }

private:
    void build() override;

    rt::Rect _buttonPlace;
};

// The scene of the timed form. The diorama's rewards are granted when its last sticker begins to fall. They
// are shown when the sticker has landed or, if the next diorama then replaces this one, after the swap.
class DioramaBackground : public DioramaScene {
public:
    explicit DioramaBackground(const DioramaDef&);

    const DioramaDef& def() const { return _def; }
    bool isPlacing() const { return _stickersInTheAir > 0; }
    void swapAnimation(int nextDioramaId);  // at the end, the next diorama becomes the current one

private:
    void build() override;
    void placeOwnedStickers();
    void onStickerStart(std::string_view stickerId);
    void onStickerLanded();
    void showRewards();

    const DioramaDef& _def;
    std::vector<DioramaSticker*> _slots;
    int _stickersInTheAir = 0;
    Rewards _unshownRewards;
};

}  // namespace game
