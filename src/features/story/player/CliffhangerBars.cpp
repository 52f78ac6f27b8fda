#include "features/story/player/CliffhangerBars.h"

#include "data/StringUtil.h"
#include "features/story/player/NarrativeVignettes.h"
#include "features/story/player/NarrativeVignettesTVPopup.h"
#include "features/story/popups/NarrativeCompleteRewardsPopup.h"
#include "runtime/controls/ScrollContainer.h"
#include "ui/popups/NamedPopups.h"

namespace game {

using rt::StringUtil::replace;

// ---- the top bar ----

void NarrativeTopHUD::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("helpButton", _helpButton);
    b.need("seasonSelectionButton", _seasonSelectionButton);
    b.need("rewardChestButton", _rewardChestButton);
    b.need("progressBar", _progressBar);
    b.need("percent", _percent);
}

void NarrativeTopHUD::build() {
    UIBuilderUIElement::build();
    _fullWidth = _progressBar->width();
    tap(_helpButton, [this] {
        const bool isSeasonal = _controller.narrativeSeason().isSeasonal();
        NamedPopups::queueOnce(isSeasonal ? "NarrativeSeasonalFTUEPopup" : "NarrativeFTUEPopup");
    });
    tap(_seasonSelectionButton, [this] { _leave(); });
    tap(_rewardChestButton, [this] {
        rt::make<NarrativeYouWillWinPopup>(*_controller.narrativeSeason().episodeToCome())->pushToQueue();
    });
    updateProgressBar();
}

void NarrativeTopHUD::updateProgressBar() {
    const NarrativeEpisode& episode = *_controller.narrativeSeason().episodeToCome();
    const double percent = episode.completePercent();
    _progressBar->setWidth(_fullWidth * float(percent) / 100);
    _percent->setText(replace("%v0%", int(std::lround(percent))));
    _rewardChestButton->setVisible(!episode.rewards().empty());
}

// ---- a paid part ----

NarrativeCTAElement::NarrativeCTAElement(NarrativeVignettes& controller, std::size_t index,
                                         NarrativeVignettesTVPopup& player, std::string_view layoutName)
    : UIBuilderUIElement("NarrativeCTAElement", layoutName, Scaling::ToParent), _controller(controller),
      _player(player) {
    const NarrativeScene& scene = controller.sceneToCome();
    const int partIndex = scene.ctaIndexes.at(index);
    const int reader = &scene == &controller.narrativeScene() ? scene.currentPartId() : -1;
    _partsAhead = partIndex - reader;
    _cost = scene.parts[std::size_t(partIndex)].ctaCost;
    _picture = "Ncta_" + scene.parts[std::size_t(partIndex)].ctaImage;
}

void NarrativeCTAElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("ctaButton", _ctaButton);
    b.maybe("ctaPriceText", _ctaPriceText);
    b.need("claimedState", _claimedState);
    b.need("claimState", _claimState);
    b.need("lockedState", _lockedState);
    b.need("glow", _glow);
}

void NarrativeCTAElement::build() {
    UIBuilderUIElement::build();
    rt::Container* look = isClaimable() ? _claimState : _partsAhead > 1 ? _lockedState : _claimedState;
    for (rt::Container* each : {_claimedState, _claimState, _lockedState}) each->setVisible(each == look);
    if (auto* image = look->find<rt::Image>("ctaImage")) {
        image->setTexture(texture(_picture));
        image->alignPivot();
    }
    if (_ctaPriceText) _ctaPriceText->setText(std::to_string(_cost));
    _ctaButton->setTouchable(isClaimable());
    if (!isClaimable()) return;
    setName("nextPaidPart");
    playLayoutTweens("claimable");
    tap(_ctaButton, [this] { pay(); });
}

void NarrativeCTAElement::pay() {
    if (!isClaimable() || !_controller.purchaseCTA(_cost)) return;
    _partsAhead = 0;
    playLayoutTweens("paid");
    _player.onPurchaseCTA(_cost);
}

void SeasonalNarrativeCTAElement::bind(rt::Binder& b) {
    NarrativeCTAElement::bind(b);
    b.need("lockImage", _lockImage);
    b.need("priceIcon", _priceIcon);
}

void SeasonalNarrativeCTAElement::build() {
    NarrativeCTAElement::build();
    const bool isTooDear = isClaimable() && _controller.balance() < _cost;
    _lockImage->setVisible(isTooDear);
    _glow->setVisible(!isTooDear);
    _priceIcon->setTexture(texture("token_" + _controller.narrativeSeason().seasonSkin()),
                           rt::Image::Fit::KeepSize);
}

// ---- the bottom bar ----

void NarrativeBottomHUD::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("ctaElementsScrollContainer", _ctaElementsScrollContainer);
    b.need("ctaText", _ctaText);
}

void NarrativeBottomHUD::build() {
    UIBuilderUIElement::build();
    _ctaElementsScrollContainer->setOptions({.horizontal = false, .vertical = false, .scrollBar = false});
    const NarrativeScene& scene = _controller.sceneToCome();
    if (scene.ctaIndexes.empty()) return;

    std::size_t beat = 1;
    for (std::size_t index = 0; index < scene.ctaIndexes.size(); ++index)
        if (addButton(index, scene.ctaIndexes.size()).isClaimable()) beat = index + 1;
    const NarrativeSeason& season = _controller.narrativeSeason();
    _ctaText->setText(
        localized(replace("s%v0_ep%v1_sc%v2_sb%v3", season.id, season.episodeToCome()->id, scene.id, beat)));
}

NarrativeCTAElement& NarrativeBottomHUD::addButton(std::size_t index, std::size_t count) {
    rt::Group& row = _ctaElementsScrollContainer->content();
    NarrativeCTAElement& button = _controller.narrativeSeason().isSeasonal()
                                      ? row.add<SeasonalNarrativeCTAElement>(_controller, index, _player)
                                      : row.add<NarrativeCTAElement>(_controller, index, _player);
    const rt::Size room = _ctaElementsScrollContainer->bounds().size();
    const float slot = room.width / float(count);
    button.scaleToWidth(std::min(slot, room.height));
    button.setX(slot * float(index) + (slot - button.width()) / 2);
    button.postInit();
    return button;
}

}  // namespace game
