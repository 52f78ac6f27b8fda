#include "features/collections/rows/CollectibleRowBase.h"

#include "features/collections/CollectibleManager.h"
#include "features/events/EventManager.h"
#include "features/rewards/Rewarder.h"
#include "features/store/StoreManager.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/assets/AssetManager.h"
#include "services/player/UnlimitedBoosterConfigVO.h"
#include "services/texts/TimeFormat.h"

namespace game {
namespace {

// A component's picture is named after the component's id. These three need other names, because collectibles
// with the same ids have pictures too.
constexpr std::pair<std::string_view, std::string_view> OWN_PICTURES[] = {
    {"E-9004", "R1-E-9007"}, {"E-9005", "R2-E-9007"}, {"E-9006", "R3-E-9007"}};

std::string_view pictureOf(const ComponentDef& component) {
    for (const auto& [id, picture] : OWN_PICTURES)
        if (component.collectible_id == "E-9007" && component.component_id == id) return picture;
    return component.component_id;
}

// Turns an unlimited booster into a few plain ones, for players who have not unlocked unlimited boosters yet.
void replaceUnlimitedBooster(RewardDef& reward) {
    const auto config = UnlimitedBoosterConfigVO::get();
    const auto item = Singleton::storeManager().getStoreItem(StoreManager::PREGAME_BOOSTER, reward.name);
    if (reward.type != Rewarder::REWARD_UNLIMITED_BOOSTER || !item) return;
    for (const auto& [key, booster] : config->unlimited_boosters.type) {
        if (booster.name != reward.name || booster.replaceReward.reward_type.empty()) continue;
        reward = {item->type, booster.replaceReward.reward_type, item->asset,
                  double(booster.replaceReward.quantity)};
        return;
    }
}

}  // namespace

void CollectibleFace::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("collectionBackground", _collectionBackground);
    b.need("event_timer_tab", _event_timer_tab);
    b.need("timerTF", _timerTF);
}

void CollectibleFace::takeCollectible(std::string_view collectibleId) {
    const CollectibleManager& collections = Singleton::collectibleManager();
    _collectibleDef = collections.collectibles().get(collectibleId);
    _comps = collections.componentsOf(collectibleId);
    if (!UnlimitedBoosterConfigVO::levelGatePassed())
        std::ranges::for_each(_collectibleDef.rewards, replaceUnlimitedBooster);
    startCountdown();
}

void CollectibleFace::startCountdown() {
    _countdown.end();
    const EventDef* event = Singleton::eventManager().getActiveEventById(_collectibleDef.event_id);
    const auto secondsLeft = [end = event ? event->endTime : 0] {
        return std::trunc((end - double(rt::now())) / 1000);
    };
    _event_timer_tab->setVisible(secondsLeft() > SHORTEST_COUNTDOWN);
    if (!showsCountdown()) return;
    const auto show = [this, secondsLeft] {
        _timerTF->setText(TimeFormat::formatTimeColon(secondsLeft(), {TimeFormat::DAYS, true}));
        if (secondsLeft() <= 0) _countdown.end();
    };
    _countdown.everyMs(1000, show);
    show();
}

void CollectibleFace::flip() const {
    if (const auto onFlip = _onFlip) onFlip();
}

void CollectibleFace::setColourful(bool colourful) {
    _collectionBackground->setTexture(
        texture(colourful ? "collections_row_3scale" : "collections_row_3scale_grey"),
        rt::Image::Fit::KeepSize);
}

void CollectibleRowBase::bind(rt::Binder& b) {
    CollectibleFace::bind(b);
    b.need("titleTF", _titleTF);
    b.need("collectible", _collectible);
    for (std::size_t i = 0; i < SLOTS; ++i) {
        const std::string number = std::to_string(i + 1), comp = "comp" + number;
        b.need(comp + "Container", _slots[i].container);
        b.need(comp, _slots[i].picture);
        b.need(comp + "Bg", _slots[i].background);
        b.need(comp + "_q", _slots[i].rarityFrame);
        b.need("helpText" + number, _slots[i].help);
        b.need("helpTF" + number, _slots[i].helpText);
    }
}

void CollectibleRowBase::build() {
    CollectibleFace::build();
    _standIn = _collectible->texture();
    for (Slot& slot : _slots) slot.defaultHelp = slot.helpText->text();
}

void CollectibleRowBase::init(std::string_view collectibleId) {
    takeCollectible(collectibleId);
    _titleTF->setText(localized(std::string(collectibleId).append("-name")));
    showPicture(*_collectible, collectibleId);
    for (std::size_t i = 0; i < SLOTS; ++i) {
        _slots[i].container->setVisible(i < _comps.size());
        _slots[i].help->setVisible(false);
        if (i < _comps.size()) fill(_slots[i], _comps[i]);
    }
}

bool CollectibleRowBase::hasComeOut(const ComponentDef& component) const {
    return std::ranges::count(stillInTheirBoxes, component.component_id) == 0;
}

void CollectibleRowBase::fill(Slot& slot, const ComponentDef& component) {
    const bool isOwned =
        Singleton::collectibleManager().hasComponentByName(component.component_id) && hasComeOut(component);
    const bool hasPicture = showPicture(*slot.picture, pictureOf(component));
    slot.picture->setVisible(isOwned);
    slot.rarityFrame->setTexture(texture(component.rarityKey("collections_")), rt::Image::Fit::KeepSize);
    slot.rarityFrame->setVisible(!isOwned || !hasPicture);
    slot.helpText->setText(showsCountdown() ? localized("found_in_event_rewards") : slot.defaultHelp);
}

bool CollectibleRowBase::showPicture(rt::Image& image, std::string_view name) const {
    const bool isLoaded = Singleton::assetManager().hasTexture(name);
    image.setTexture(isLoaded ? texture(name) : _standIn, rt::Image::Fit::KeepSize);
    return isLoaded;
}

}  // namespace game
