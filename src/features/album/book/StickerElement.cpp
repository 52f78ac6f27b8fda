#include "features/album/book/StickerElement.h"

#include "features/album/StickerFilteringController.h"
#include "features/album/StickerManager.h"
#include "features/album/book/HoloConvertPopup.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/assets/AssetManager.h"
#include "services/bus/AlbumNotifications.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/effects/particles/ParticleField.h"

namespace game {
namespace {

using enum rt::Image::Fit;

constexpr rt::Name PARTICLE_TEXTURES[] = {
    "endLevelScoreOrange", "starPostGame",         "star_white", "star_yellow_p",
    "radial_white_01",     "radial_white_fade_02", "sparkle1",   "sys_particle_2"};
constexpr rt::Name EXPLODE_KEYS[] = {"postGameStarBeam1",    "postGameStarBeam2", "postGameStarBeam3",
                                     "postGameStarBeam4",    "postGameStarRing1", "postGameStarRing2",
                                     "postGameStarParticles"};
constexpr double BURST_SECONDS = 2, SQUASH_SECONDS = 0.2;
constexpr float ROW_HEIGHT = 174;

StickerDef& stickerNamed(std::string_view id) {
    return *Singleton::stickerManager().getStickerDef(id);
}

}  // namespace

// ---- a slot ----

StickerElement::StickerElement(const StickerDef& eitherTwin, const StickerFilteringController& filters)
    : UIBuilderUIElement("StickerElement", "sticker_element", Scaling::ToParent),
      _stickerDef(stickerNamed(eitherTwin.atlas())),
      _stickerHoloDef(stickerNamed(StickerDef::holoIdOf(eitherTwin.id()))), _filters(filters) {}

void StickerElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("stickerContainer", _stickerContainer);
    b.need("stickerButton", _stickerButton);
    b.need("stickerAsset", _stickerAsset);
    b.need("stickerSilhouetteAsset", _stickerSilhouetteAsset);
    b.need("lockedAsset", _lockedAsset);
    b.need("newContainer", _newContainer);
    b.need("favoriteButton", _favoriteButton);
    b.need("favoriteCheckImage", _favoriteCheckImage);
    b.need("countContainer", _countContainer);
    b.need("duplicatedAmount", _duplicatedAmount);
    b.need("loadingImage", _loadingImage);
    b.need("frame", _frame);
    b.need("stars", _stars);
    b.need("sheen", _sheen);
}

void StickerElement::build() {
    UIBuilderUIElement::build();
    _countColor = _duplicatedAmount->format().color;
    _stickerContainer->setName("stickerContainer_" + _stickerDef.id());
    _stickerButton->parent()->setName(_stickerDef.id());  // the tutorial finds it by this name
    tap(_stickerButton, [this] { onTap(); });
    tap(_favoriteButton, [this] { onFavourite(); });
    on(bus(), NotificationType::STICKER_UNLOCKED, [this](const rt::Value& sticker) {
        if (sticker["id"] == shown().id() && _stickerButton->visible()) refreshVisual();
    });
}

StickerDef& StickerElement::shown() const {
    return _filters.isHoloPageOn() ? _stickerHoloDef : _stickerDef;
}

std::string_view StickerElement::artOfRarity(std::string_view rarity) {
    if (rarity == StickerRarityTypes::SUPER_RARE) return "super_rare";
    const bool isKnown =
        rarity == StickerRarityTypes::HOLO || std::ranges::count(StickerRarityTypes::TYPES, rarity);
    return isKnown ? rarity : StickerRarityTypes::COMMON;
}

void StickerElement::hideImage() {
    for (rt::DisplayObject* part : std::initializer_list<rt::DisplayObject*>{
             _stickerButton, _loadingImage, _countContainer, _favoriteButton, _newContainer, _stickerAsset,
             _stickerSilhouetteAsset, _frame, _stars, _sheen})
        part->setVisible(false);
    _lockedAsset->setVisible(true);
    _stickerAsset->setTexture({}, KeepSize);  // releases the texture, so that its atlas can be freed
    _stickerSilhouetteAsset->setTexture({}, KeepSize);
}

void StickerElement::refreshVisual() {
    hideImage();
    _stickerButton->setVisible(true);
    const StickerDef& sticker = shown();
    if (!sticker.isOwned()) return;

    const bool isLoaded = Singleton::assetManager().hasTexture(sticker.id());
    _lockedAsset->setVisible(false);
    _loadingImage->setVisible(!isLoaded);
    if (sticker.isPlaced()) dressFor(sticker);
    if (!isLoaded) return;
    _stickerAsset->setTexture(texture(sticker.id()), KeepSize);
    _stickerSilhouetteAsset->setTexture(texture(sticker.atlas().append(StickerDef::SILHOUETTE_SUFFIX)),
                                        KeepSize);
    _stickerAsset->setVisible(sticker.isPlaced());
    _stickerSilhouetteAsset->setVisible(!sticker.isPlaced());
    _newContainer->setVisible(!sticker.isPlaced());
}

void StickerElement::dressFor(const StickerDef& placed) {
    const std::string art(artOfRarity(StickerManager::rewardOf(placed).rarity));
    _frame->setTexture(texture("sticker_frame_" + art), KeepSize);
    _stars->setTexture(texture("sticker_stars_" + art), KeepSize);
    _frame->setVisible(true);
    _stars->setVisible(true);
    _sheen->setVisible(placed.isHolo());
    _favoriteButton->setVisible(true);
    _favoriteCheckImage->setVisible(placed.isFavourite());
    _countContainer->setVisible(!_stickerHoloDef.isOwned() && placed.duplicatedAmount() > 1);
    _duplicatedAmount->setText(amountText(placed.duplicatedAmount()));
    _duplicatedAmount->setColor(placed.capReached() ? CAPPED_COLOR : _countColor);
}

void StickerElement::onTap() {
    if (_flipping || !shown().isOwned()) return;
    if (!shown().isPlaced()) return onSticker();
    const bool hasHoloToSell = !_stickerHoloDef.isOwned() &&
                               StickersCollectionExtraConfigVO::conversionOf(_stickerDef.stickerRarity());
    hasHoloToSell ? onOpenHoloConverterPopup() : onStickerFeedBack();
}

void StickerElement::onFavourite() {
    shown().setFavourite(!shown().isFavourite());
    _favoriteCheckImage->setVisible(shown().isFavourite());
    playLayoutTweens("favourite");
}

void StickerElement::onOpenHoloConverterPopup() {
    rt::make<HoloConvertPopup>(_stickerDef)->displayPopUp();
}

void StickerElement::onSticker() {
    playSound("hm_sfx_sticker_place");
    playLayoutTweens("place");
    shown().place();
    refreshVisual();
}

void StickerElement::onStickerFeedBack() {
    if (!std::exchange(_feedbackAvailable, false)) return;
    playSound(shown().isHolo() ? "hm_sfx_sticker_holo" : "hm_sfx_sticker_squash");
    if (shown().isHolo()) setAndEmitParticle();
    tween(*_stickerContainer, SQUASH_SECONDS).scale(1.1f, 0.9f).repeat(1).yoyo();
    after(shown().isHolo() ? BURST_SECONDS : 2 * SQUASH_SECONDS, [this] { _feedbackAvailable = true; });
}

void StickerElement::setAndEmitParticle() {
    auto& field = _stickerContainer->add<ParticleField>();
    Singleton::particleEffects().initField(field, PresetKeys(PARTICLE_TEXTURES));
    field.run(ParticleField::CELEBRATION);
    Singleton::particleEffects().executePresetEffects(field, {}, EXPLODE_KEYS);
    after(BURST_SECONDS,
          [field = rt::Weak(field)] { field.with([](ParticleField& over) { over.dispose(); }); });
}

void StickerElement::initSwapAnimation(double delay) {
    _flipping = true;
    _favoriteButton->setVisible(false);
    _flip.end();
    rt::stopTweens(*_stickerContainer);
    _flip.tween(*_stickerContainer, 0.2).scale(0, 1).ease(rt::ease::QuadIn).delay(delay).then([this] {
        continueSwapAnimation();
    });
}

void StickerElement::continueSwapAnimation() {
    refreshVisual();
    _flip.tween(*_stickerContainer, 0.4).scaleX(1).ease(rt::ease::back(rt::Ease::Mode::Out, 2)).then([this] {
        _flipping = false;
    });
}

// ---- a page ----

void StickerPageElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("leftGroup", _leftGroup);
    b.need("rightGroup", _rightGroup);
    b.need("holoPaper", _holoPaper);
    b.need("nothingFound", _nothingFound);
    b.need("title", _title);
    b.need("motto", _motto);
}

void StickerPageElement::build() {
    UIBuilderUIElement::build();
    const std::string key = "album_page_" + (_pageNumber.empty() ? "filtered" : _pageNumber);
    _title->setText(localized(key));
    _motto->setText(localized(key + "_motto"));
    _nothingFound->setVisible(_stickers.empty());
    placeStickers();
    hidePage();
}

void StickerPageElement::placeStickers() {
    for (std::size_t k = 0; k < _stickers.size(); ++k) {
        auto& slot = (k % 2 == 0 ? _leftGroup : _rightGroup)->add<StickerElement>(*_stickers[k], _filters);
        slot.alignPivot();
        slot.setY(ROW_HEIGHT * float(k / 2));
        _stickerElements.push_back(&slot);
    }
}

void StickerPageElement::showScreen() {
    _whileShown.end();
    _whileShown.on(bus(), NotificationType::STICKER_PAGE_SWAP, [this] { noHoloSwap(); });
    _holoPaper->setAlpha(_filters.isHoloPageOn() ? 1 : 0);
    for (StickerElement* slot : _stickerElements) slot->refreshVisual();
}

void StickerPageElement::hidePage() {
    _whileShown.end();
    for (StickerElement* slot : _stickerElements) slot->hideImage();
}

void StickerPageElement::noHoloSwap() {
    _whileShown.tween(*_holoPaper, 0.4).alpha(_filters.isHoloPageOn() ? 1 : 0);
    for (std::size_t k = 0; k < _stickerElements.size(); ++k)
        _stickerElements[k]->initSwapAnimation(double(k) * DELAY_BETWEEN_STICKER_SWAP);
}

}  // namespace game
