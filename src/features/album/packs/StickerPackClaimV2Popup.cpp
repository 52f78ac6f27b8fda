#include "features/album/packs/StickerPackClaimV2Popup.h"

#include "features/album/AlbumConfig.h"
#include "features/album/StickerRewardController.h"
#include "features/album/packs/StickerShow.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/diorama/DioramaTypes.h"
#include "features/rewards/Celebration.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/RewardPopupClasses.h"
#include "features/rewards/Rewarder.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/clock/Tween.h"
#include "runtime/controls/Group.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/bus/NotificationType.h"
#include "ui/ContainerButton.h"
#include "ui/effects/armatures/SkelrigElement.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

using Popup = StickerPackClaimV2Popup;

// The width of one sticker if the popup shows `count` of them, in one or more rows.
float widthAmong(std::size_t count) {
    return count == 1 ? 460 : count <= 4 ? 290 : count <= 9 ? 190 : 140;
}

const RewardPopupClasses::Entry AS_A_PRIZE{Rewarder::REWARD_STICKER_PACK,
                                           [](const RewardDef& pack, const RewardOccasion& occasion) {
                                               return rt::make<Popup>(pack.name, occasion.rolledStickers);
                                           }};

const PopupClasses::Entry OF_THE_DIORAMA{
    Popup::NAME, [](const PopupContext& context) {
        Rewards pending = DioramaRecord::pendingRewards();
        std::erase_if(pending,
                      [](const RewardDef& reward) { return reward.type == Rewarder::REWARD_STICKER; });
        return rt::make<Popup>(context.subject, pending, Popup::Occasion::Diorama);
    }};

}  // namespace

Popup::StickerPackClaimV2Popup(std::string_view packName, Rewards rewards, Occasion occasion)
    : StickerPackClaimPopup({}, std::move(rewards), Pack::Star, NAME),
      _packName(AlbumSettings::packDisplayName(packName)), _occasion(occasion) {
    std::erase_if(_rewards, [](const RewardDef& reward) { return reward.empty(); });
    _isPriority = true;
}

void Popup::init() {
    _stage = SceneLease::loadedAtOnce({"uiMap"});  // the popup may open away from home
    StickerPackClaimPopup::init();
}

void Popup::initAnimations() {
    for (rt::DisplayObject* later : std::initializer_list<rt::DisplayObject*>{
             _stickersLayoutGroup, _stickerPlaceholder, _wheelGlow, _sparkles})
        later->setVisible(false);
    _packSprite->setScale(1);
    _packButton->useHandCursor = false;  // the button covers the whole window
    _packArmature = &_packSprite->add<SkelrigElement>(_packName, nullptr, SkelrigElement::Load::Yes);
    _packArmature->seekAndPlay("idle");
    awaitPackTap();

    _pictures = rt::make<SceneLease>(StickerRewardController::getRewardAssetNames(_rewards));
    _pictures->whenLoaded(guarded([this] { onAssetsReady(); }));
}

void Popup::onAssetsReady() {
    _rewardsLoaded = true;
    _waiting.end();
    _popupState = _rewards.empty() ? Page::None : Page::ShowReward;
    _stickersLayoutGroup->setArrangement({.kind = rt::Arrangement::Flow,
                                          .gap = 20,
                                          .hAlign = rt::HAlign::Center,
                                          .vAlign = rt::VAlign::Center});
    _stickersLayoutGroup->setY(_stickersLayoutGroup->y() - _stickersLayoutGroup->height() / 2);
    _stickersLayoutGroup->setHeight(2 * _stickersLayoutGroup->height());
    for (const RewardDef& reward : _rewards) addToRow(reward);
    if (_packTapped)
        tween(*_packSprite, 0.1).rotation(0).ease(rt::ease::Linear).then([this] { onPackTriggered(); });
}

void Popup::addToRow(const RewardDef& reward) {
    const float width = widthAmong(_rewards.size());
    if (reward.type != Rewarder::REWARD_COLLECTION_STICKER) {
        auto& element = _stickersLayoutGroup->add<RewardElement>(reward);
        element.scaleToWidth(0.7f * width);
        return element.activateLightRotation();
    }
    auto& card = _stickersLayoutGroup->add<UIBuilderUIElement>(
        rt::Name("PackSticker"), "sticker_pack_element", UIBuilderUIElement::Scaling::ToParent);
    auto& picture = part<rt::Image>(card, "stickerImage");
    picture.setTexture(texture(reward.asset), rt::Image::Fit::KeepSize);
    card.scaleToWidth(width);
    StickerShow::describe(card, reward);
    StickerShow::shimmer(picture, reward.rarity == StickerRarityTypes::HOLO);
}

void Popup::onPackTriggered() {
    _packTapped = true;
    if (!_rewardsLoaded) return Celebration::rockWaitingPack(_waiting, *_packSprite);
    _packArmature->seekAndPlay(StickerShow::STICKER_PACK_ANIMATION);
    playSound("hm_sfx_pack_tear");
    after(0.5, [] { playSound("hm_sfx_explode_big_cross"); });
    after(PACK_OPENING_ANIMATION_DURATION, [this] { onAnimationEnd(); });
}

// Skips StickerPackClaimPopup's version, which clears the diorama's pending rewards for every pack.
void Popup::onExitCallback() {
    if (_occasion == Occasion::Diorama) DioramaRecord::setPendingRewards({});
    Singleton::mysteryBoxLoaderController().unloadAllSets();
    if (_occasion == Occasion::Tutorial && Singleton::tutorialManager().started())
        bus().send(NotificationType::SCREEN_BLOCK);
    UIBuilderPopup::onExitCallback();
}

}  // namespace game
