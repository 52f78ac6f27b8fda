#include "features/level/popups/classic/LevelCompletedBasicPopup.h"

#include "services/config/FeaturesConfigVO.h"
#include "ui/popups/PopupClasses.h"

namespace game {

namespace {

constexpr double LIST_SLIDE = 0.2;
constexpr float LIST_DROP = 400;

const PopupClasses::Entry ENTRY{LevelCompletedBasicPopup::NAME, [](const PopupContext& context) {
                                    return rt::make<LevelCompletedBasicPopup>(
                                        LevelCompletedBasePopup::resultOf(context));
                                }};

}  // namespace

void LevelCompletedBasicPopup::bind(rt::Binder& b) {
    LevelCompletedBasePopup::bind(b);
    b.need("text_header", _text_header);
    b.need("firstTryHeaderContainer", _firstTryHeaderContainer);
    for (int number = 0; rt::Image * &star : _stars)
        b.need("level_star_filled" + std::to_string(number++), star);
}

void LevelCompletedBasicPopup::init() {
    LevelCompletedBasePopup::init();
    _text_header->setText(titleOf(_levelDef.numericId));
    if (_bottomPart) _bottomPart->setVisible(false);
    if (!BootstrapConfig::getFeaturesConfig()->scoreRemoval && addHighScores())
        after(LIST_SLIDE, [this] {
            _bottomPart->setVisible(true);
            tween(*_bottomPart, LIST_SLIDE).from(rt::Property::Y, -LIST_DROP);
        });
    showStars();
    showHardMarks(HardLevelConfigVO::isFirstHardTry(_levelDef.numericId));
}

}  // namespace game
