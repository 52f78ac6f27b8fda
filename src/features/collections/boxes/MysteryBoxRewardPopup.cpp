#include "features/collections/boxes/MysteryBoxRewardPopup.h"

#include "data/Log.h"
#include "features/collections/CollectibleManager.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/collections/boxes/LastComponentPopup.h"
#include "features/collections/rows/CollectibleRowActive.h"
#include "features/rewards/RewardPopupClasses.h"
#include "features/rewards/Rewarder.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "runtime/display/Stage.h"
#include "runtime/text/TextField.h"
#include "services/assets/AssetManager.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/QuestNotifications.h"
#include "services/device/CrashUploader.h"
#include "services/player/User.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/effects/particles/ParticleField.h"

namespace game {
namespace {

using rt::Property;

constexpr double BURST_AT = 1, REVEAL_AT = 1.5, SLIDE_SECONDS = 0.5, FLIGHT_SECONDS = 1;
constexpr float OFF_SCREEN = 900;
constexpr std::string_view STAND_IN_PICTURE = "C1-C-1001";

struct RarityLook {
    std::string_view rarity;
    rt::Color text, light;
    bool confetti;
};

constexpr RarityLook LOOKS[] = {{CollectibleManager::COMP_RARITY_COMMON, 0xfdea19, 0xb8f08c, false},
                                {CollectibleManager::COMP_RARITY_UNCOMMON, 0xf57e20, 0x8cd4ff, false},
                                {CollectibleManager::COMP_RARITY_RARE, 0xee2557, 0xe0a0ff, true},
                                {CollectibleManager::COMP_RARITY_EPIC, 0xff00cc, 0xffd878, true}};

const RarityLook& lookOf(const ComponentDef& component) {
    const auto look = std::ranges::find(LOOKS, component.component_type, &RarityLook::rarity);
    return look == std::end(LOOKS) ? LOOKS[0] : *look;
}

CollectibleManager& collections() {
    return Singleton::collectibleManager();
}

int fullMeter() {
    return collections().tuning().DUPLICATE_METER_MAX;
}

const RewardPopupClasses::Entry ENTRY{
    Rewarder::REWARD_COMPONENT, [](const RewardDef& reward, const RewardOccasion& occasion) {
        return rt::make<MysteryBoxRewardPopup>(collections().components().get(reward.name),
                                               BoxRevealOptions{.duplicate = reward.duplicate,
                                                                .lastBox = !occasion.eventId.empty(),
                                                                .onItsOwn = true});
    }};

}  // namespace

bool canBeShown(const RewardDef& reward) {
    if (reward.type != Rewarder::REWARD_COMPONENT || collections().knowsComponent(reward.name)) return true;
    const std::string complaint = "Failing to create mystery box for reward " + reward.name;
    rt::getLogger("Rewards").warn("%s", complaint.c_str());
    Singleton::crashUploader().uploadErrorCustomText(complaint);
    return false;
}

void MysteryBoxRewardPopup::build() {
    UIBuilderPopup::build();
    _isPriority = true;
    _kind = Kind::Reward;
    Singleton::mysteryBoxLoaderController().loadSetId(_component.collectible_id);
    bus().send(NotificationType::QUEST_STEP, {"Boxes", "mysteryPack"});
}

void MysteryBoxRewardPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("boxSprite", _boxSprite);
    b.need("boxSmallBody", _boxSmallBody);
    b.need("boxSmallLid", _boxSmallLid);
    b.need("boxLargeBody", _boxLargeBody);
    b.need("boxLargeLid", _boxLargeLid);
    b.need("tapArea", _tapArea);
    b.need("tapText", _tapText);
    b.need("particlePos", _particlePos);
    b.need("componentImage", _componentImage);
    b.need("light", _light);
    b.need("title", _title);
    b.need("rareText", _rareText);
    b.need("rareComponent", _rareComponent);
    b.need("flavor", _flavor);
    b.need("continueButton", _continueButton);
    b.need("collectionsRow", _collectionsRow);
    b.need("duplicateMeter", _duplicateMeter);
    b.need("duplicateMeterBar", _duplicateMeterBar);
    b.need("meterTF", _meterTF);
}

void MysteryBoxRewardPopup::init() {
    UIBuilderPopup::init();
    addParticleField();
    _sprite->addChildAt(*_particleField, _sprite->indexOf(*_particlePos));  // behind the component
    // Loads again: while this popup was queued, a screen or another box may have freed the pictures.
    Singleton::mysteryBoxLoaderController().loadSetId(_component.collectible_id);

    chooseBox();
    if (!_options.titleKey.empty()) _title->setText(localized(_options.titleKey));
    _light->setTint(lookOf(_component).light);
    _barWidth = _duplicateMeterBar->width();
    for (rt::DisplayObject* later : std::initializer_list<rt::DisplayObject*>{
             _rareText, _rareComponent, _flavor, _continueButton, _duplicateMeter, _componentImage})
        later->setVisible(false);
    tap(_continueButton, [this] {
        _continueButton->setVisible(false);
        _options.duplicate ? flyIntoMeter() : flyIntoRow();
    });
}

void MysteryBoxRewardPopup::chooseBox() {
    const bool isSmall = _options.source == Options::Source::Small;
    _body = isSmall ? _boxSmallBody : _boxLargeBody;
    _lid = isSmall ? _boxSmallLid : _boxLargeLid;
    for (rt::Image* part : {_boxSmallBody, _boxSmallLid, _boxLargeBody, _boxLargeLid})
        part->setVisible(part == _body || part == _lid);

    const std::string art = _options.vip ? "box_vip" : _component.rarityKey("box_");
    _boxSmallBody->setTexture(texture(art + "_body"), rt::Image::Fit::KeepSize);
    _boxSmallLid->setTexture(texture(art + "_lid"), rt::Image::Fit::KeepSize);
}

void MysteryBoxRewardPopup::centerPopup() {
    UIBuilderPopup::centerPopup();
    setY(rt::runtime().stage().stageHeight() - _sprite->height());
}

rt::Ref<rt::DisplayObject> MysteryBoxRewardPopup::OverlayFactoryWithAlpha() {
    return makeOverlay(0.96f);
}

void MysteryBoxRewardPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    bus().send(NotificationType::COMPONENT_RECEIVED, rt::writeRecord(_component));
    const int worth = _options.duplicate ? collections().getDuplicateValue(_component.component_type) : 0;
    int& shownMeter = collections().duplicateMeter;
    if (_options.onItsOwn) shownMeter = std::max(0, Singleton::user().collectionDuplicateMeter() - worth);
    _meterValue = shownMeter % fullMeter();
    shownMeter += worth;
    showMeter(_meterValue);

    const auto shake = [this] {
        playSound("hm_sfx_box_rattle");
        _boxSprite->setRotation(-0.02f);
        _closedBox.tween(*_boxSprite, 0.13).rotation(0.06f).repeat(5).yoyo().ease(rt::ease::SineInOut);
    };
    shake();
    _closedBox.every(3, shake);
    _closedBox.tap(_tapArea, [this] { onBoxTapped(); });
    UIBuilderPopup::onDisplayPopUpTweenComplete(std::move(shown));
}

void MysteryBoxRewardPopup::showMeter(int value) {
    _meterTF->setText(std::to_string(value) + "/" + std::to_string(fullMeter()));
    _duplicateMeterBar->setVisible(value > 0);
    _duplicateMeterBar->setWidth(_barWidth * float(std::clamp(value, 1, fullMeter())) / float(fullMeter()));
}

// ---- out of the box ----

void MysteryBoxRewardPopup::onBoxTapped() {
    if (Singleton::mysteryBoxLoaderController().setLoaded() != 0) return;
    _closedBox.end();
    _tapArea->setVisible(false);
    _tapText->setVisible(false);
    _boxSprite->setRotation(0);
    playSound("hm_sfx_box_wind_up");
    tween(*_body, 0.1).by(Property::Y, 3).repeat(9).yoyo();
    tween(*_lid, 0.1).by(Property::Y, -6).repeat(9).yoyo();
    tween(*_boxSprite, BURST_AT).scale(1.12f, 0.92f).ease(rt::ease::QuadIn);
    after(BURST_AT, [this] { burst(); });
    after(REVEAL_AT, [this] { revealRarity(); });
}

void MysteryBoxRewardPopup::burst() {
    playSound(_component.rarityKey("hm_sfx_box_open_"));
    playLayoutTweens("burst");
    _boxSprite->setScale(1);
    tween(*_body, SLIDE_SECONDS).by(Property::Y, OFF_SCREEN).alpha(0).ease(rt::ease::BackIn);
    tween(*_lid, SLIDE_SECONDS).by(Property::Y, -OFF_SCREEN).rotation(0.8f).alpha(0);

    ParticleEffects& effects = Singleton::particleEffects();
    const rt::Point at = _particlePos->position();
    effects.executePresetEffects(*_particleField, at,
                                 {"popUpReward_burst_sparkles", "popUpReward_burst_smoke", "boosterLightRay1",
                                  "boosterLightRay2", "boosterLightRay3", "boosterLightRay4",
                                  "boosterLightRay5", "boosterLightRay6", "boosterLightRays"});
    effects.activatePresetEffects(*_particleField, at, {"popUpReward_hold_sparkles"});
    if (lookOf(_component).confetti)
        effects.executePresetEffects(
            *_particleField, at, {"reward_confetti_red", "reward_confetti_yellow", "reward_confetti_blue"});

    const bool hasPicture = Singleton::assetManager().hasTexture(_component.component_id);
    _componentImage->setTexture(texture(hasPicture ? _component.component_id : STAND_IN_PICTURE),
                                rt::Image::Fit::KeepSize);
    _componentImage->setVisible(true);
    tween(*_componentImage, 0.3).from(Property::Alpha, 0);
    tween(*_componentImage, 0.4).by(Property::Y, -20).ease(rt::ease::SineInOut).endless().yoyo().delay(0.3);
}

void MysteryBoxRewardPopup::revealRarity() {
    const std::string rarity = _component.rarityKey("component_");
    _rareText->setText(localized(rarity));
    _rareText->setColor(lookOf(_component).text);
    _rareComponent->setTexture(texture(rarity), rt::Image::Fit::KeepSize);
    _flavor->setText(localized(_component.component_id + "-name"));
    _title->setVisible(false);
    for (rt::DisplayObject* part :
         std::initializer_list<rt::DisplayObject*>{_rareText, _rareComponent, _flavor, _continueButton})
        part->setVisible(true);
    playLayoutTweens("reveal");
}

// ---- the component flies to its place ----

void MysteryBoxRewardPopup::slideUp(rt::DisplayObject& part) {
    part.setVisible(true);
    tween(part, SLIDE_SECONDS).from(Property::Y, part.y() + OFF_SCREEN).ease(rt::ease::CubicOut);
}

void MysteryBoxRewardPopup::flyIntoRow() {
    auto& row =
        _collectionsRow->add<CollectibleRowActive>(nullptr, CollectibleRowActive::Use::RewardAnimation);
    row.stillInTheirBoxes = _options.stillToCome;
    row.init(_component.collectible_id);
    row.alignPivot();
    slideUp(row);
    after(SLIDE_SECONDS, [this, row = rt::Weak(row)] {
        const double pop = row.get()->animateUnlock(_component.component_id);
        playSound("hm_sfx_component_lands");
        tween(*_particlePos, FLIGHT_SECONDS)
            .position(_collectionsRow->position())
            .alpha(0)
            .scale(0.5f)
            .ease(rt::ease::QuadIn);
        checkLastComponentOffer();
        after(pop + 1, [this] { closePopUp(); });
    });
}

void MysteryBoxRewardPopup::flyIntoMeter() {
    slideUp(*_duplicateMeter);
    tween(*_particlePos, FLIGHT_SECONDS)
        .position(_collectionsRow->position())
        .scale(0)
        .alpha(0.5f)
        .ease(rt::ease::QuadIn)
        .delay(SLIDE_SECONDS);
    tween(0.5)
        .count(_meterValue, _meterValue + collections().getDuplicateValue(_component.component_type),
               [this](double value) { showMeter(int(value)); })
        .delay(SLIDE_SECONDS + 0.25)
        .onStart([] { playSound("hm_sfx_duplicate_meter"); });
    after(SLIDE_SECONDS + FLIGHT_SECONDS, [this] { closePopUp(); });
}

void MysteryBoxRewardPopup::checkLastComponentOffer() {
    if (Singleton::tutorialManager().started()) return;  // the tutorial's steps do not expect a sale
    const bool moreOfItsSetComes = std::ranges::any_of(_options.stillToCome, [this](const std::string& id) {
        return collections().components().get(id).collectible_id == _component.collectible_id;
    });
    if (!moreOfItsSetComes) _offerData = LastComponentPopup::isDue();
}

void MysteryBoxRewardPopup::onExitCallback() {
    if (_offerData.toBool() && offerLastComponent()) return;
    if (_options.lastBox) Singleton::mysteryBoxLoaderController().unloadAllSets();
    UIBuilderPopup::onExitCallback();
}

bool MysteryBoxRewardPopup::offerLastComponent() {
    const Components missing = collections().getUnownedCompsFromSetWithoutRarity(_component.collectible_id);
    if (missing.empty()) return false;
    const std::string last = missing.front().component_id;
    std::string third;
    for (const ComponentDef& other :
         collections().getAllCompsFromSetWithUnownedCollectibleWithoutRarity(_component.collectible_id))
        if (third.empty() && other.component_id != last && other.component_id != _component.component_id)
            third = other.component_id;

    const auto leave = [self = rt::Ref(this)] { self->UIBuilderPopup::onExitCallback(); };
    return LastComponentPopup::offer(
        {_offerData, last, _component.component_id, third, leave, _options.lastBox});
}

}  // namespace game
