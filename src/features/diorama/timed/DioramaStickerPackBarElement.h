#pragma once

#include "ui/UIBuilderUIElement.h"

namespace game {

class ContainerButton;

// The progress bar towards the next pack. It only displays; DioramaScreen buys the pack.
class DioramaStickerPackBarElement : public UIBuilderUIElement {
public:
    DioramaStickerPackBarElement()
        : UIBuilderUIElement("DioramaStickerPackBarElement", "diorama_stickerpack_bar_element",
                             Scaling::ToParent) {}

private:
    enum class Motion { None, Animated };

    void bind(rt::Binder&) override;
    void build() override;
    void fillTo(Motion);
    void showCount(bool full);
    void showBalance();
    void checkPackImage();
    void addDeveloperTools();
    void addStars(int);

    int _shownStars = 0;
    rt::TextField *_amountText = nullptr, *_mainText = nullptr, *_mainTextShadow = nullptr;
    ContainerButton *_button = nullptr, *_devTool = nullptr, *_devToolMenu = nullptr;
    rt::DisplayObject *_fillbarScale = nullptr, *_blue = nullptr, *_yellow = nullptr, *_starPack = nullptr,
                      *_mysteryPack = nullptr;
};

}  // namespace game
