#pragma once

#include "features/diorama/page/DioramaPage.h"

namespace game {

class DioramaBackground;
struct DioramaDef;

// Home in the timed form. When the player comes home, the steps in "dioramaAnimationOrder" run. Two of them
// are defined here: one buys and opens a pack, the other replaces a diorama that is over.
class DioramaScreen : public DioramaPage {
public:
    DioramaScreen() : DioramaPage("DioramaScreen") {}

    std::vector<std::string> assetsToLoad() override;
    std::vector<rt::Name> skeletonsToLoad() const override;
    void postInit(MainMapTopElement&, MainMapBottomElement&) override;
    void enabled(bool shown) override;

private:
    class StickerStep;
    class SwapStep;

    void onShown() override;
    void showScene(const DioramaDef&);
    void createDioramaComplete(DioramaDef& next);
    bool makeDioramaSwapAnimation();  // false if no swap is due or possible
    void swapIfTimeIsUp();

    rt::Weak<DioramaBackground> _scene;
    bool _shown = false, _swapPending = false, _swapping = false;
};

}  // namespace game
