#include "features/level/boosters/PreLevelBoosters.h"

#include "board/definitions/LevelDef.h"
#include "data/MathUtil.h"
#include "features/level/boosters/BoosterElement.h"
#include "features/level/boosters/BoosterOffer.h"
#include "features/level/boosters/ChosenBoosters.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/Runtime.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/player/User.h"
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr std::array PLACES{112.f, 296.f, 470.f};
constexpr std::array DEFAULT_BOOSTERS{"plus_extra_moves", "rainbow"};
constexpr std::pair<std::string_view, std::string_view> BOOSTER_ASSETS[] = {
    {"plus_extra_moves", "plus_extra_moves_booster_reward"},
    {"rainbow", "rainbow_booster"},
    {"rainbow_double", "booster_double_rainbow"},
    {"butterfly", "add_powerup_butterfly_square"},
    {"x_breaker", "add_powerup_x_breaker_square"},
    {"vs_attack_up", "vs_attack_up_reward"},
    {"vs_health_up", "vs_health_up_reward"},
    {"vs_speed_up", "vs_speed_up_reward"},
    {"vs_last_chance", "vs_last_chance"}};

std::string_view iconOf(std::string_view boosterName) {
    for (const auto& [booster, icon] : BOOSTER_ASSETS)
        if (booster == boosterName) return icon;
    return {};
}

ChosenBoosters& chosen() {
    return Singleton::service<ChosenBoosters>();
}

int stockOf(std::string_view boosterName) {
    return Singleton::user().getBooster(User::PREGAME_BOOSTER, boosterName);
}

}  // namespace

PreLevelBoosters::PreLevelBoosters(const LevelDef& level, float) : _offered(level.pregame_boosters) {
    if (_offered.empty()) _offered.assign(DEFAULT_BOOSTERS.begin(), DEFAULT_BOOSTERS.end());
    std::erase(_offered, BoosterType::MAGNET.text());
    if (_offered.size() > PLACES.size()) _offered.resize(PLACES.size());
}

void PreLevelBoosters::build() {
    Container::build();
    on(bus(), TOGGLE_UNLIMITED_PRE_LEVEL_BOOSTER,
       [](const UnlimitedBoosterNews& free) { chosen().choose(free.boosterName); });
    on(bus(), REMOVE_UNLIMITED_PRE_LEVEL_UI,
       [](const UnlimitedBoosterNews& ended) { chosen().drop(ended.boosterName); });
    on(bus(), BOOSTERS_CHANGE, [this](const BoostersChange& change) { onBoostersChange(change); });

    for (const std::string& name : _offered) {
        const int place = numBoosters();
        tap(addElement(name, place).button(), [this, place] { onTap(*_boosters[place]); });
    }
    for (auto number = PLACES.size(); number > _offered.size(); --number)
        addElement(BoosterElement::LOCKED, int(number));
    redraw();
    Singleton::unlimitedBoosterManager().announceTimes();
}

BoosterElement& PreLevelBoosters::addElement(std::string_view name, int number) {
    auto& element = add<BoosterElement>(Singleton::user().infiniteBoosterIsActive(name));
    element.init(name, iconOf(name), stockOf(name));
    element.setName("booster_instance_" + std::to_string(number));
    element.alignPivot();
    element.setX(PLACES[_boosters.size()]);
    return *_boosters.emplace_back(&element);
}

bool PreLevelBoosters::isLeaving() const {
    for (const rt::Container* above = parent(); above; above = above->parent())
        if (const auto* popup = dynamic_cast<const BaseUIBuilderPopup*>(above))
            return popup->state() >= BaseUIBuilderPopup::State::Closing;
    return false;
}

void PreLevelBoosters::onTap(const BoosterElement& element) {
    const std::string& name = element.boosterName();
    if (element.isUnlimited() || isLeaving()) return;
    if (stockOf(name) <= 0) return offerBooster(User::PREGAME_BOOSTER, name);
    onToggle(name);
    if (Singleton::tutorialManager().started()) bus().send(TAP);
}

void PreLevelBoosters::onToggle(std::string_view boosterName) {
    chosen().contains(boosterName) ? chosen().drop(boosterName) : chosen().choose(boosterName);
    redraw();
}

// Chooses a booster that was just bought. During a tutorial the player must tap it.
void PreLevelBoosters::onBoostersChange(const BoostersChange& change) {
    const std::string_view name = change.boost;
    const bool bought = change.purchased && change.type == User::PREGAME_BOOSTER;
    if (bought && std::ranges::count(_offered, name) && !Singleton::tutorialManager().active())
        chosen().choose(name);
    redraw();
}

void PreLevelBoosters::redraw() {
    for (BoosterElement* element : _boosters) {
        if (!element->enabled()) continue;
        element->setAmount(stockOf(element->boosterName()));
        element->setSelected(chosen().contains(element->boosterName()));
    }
}

std::optional<std::string> PreLevelBoosters::selectBoosterWithProbability(const rt::Value& weightsByName) {
    rt::OrderedMap<double> weights;
    for (const auto& [name, weight] : weightsByName.members()) weights[name] = weight.toDouble();
    return rt::MathUtil::rouletteSelect(rt::runtime().random(), weights);
}

std::optional<std::string>
PreLevelBoosters::selectRandomBooster(const std::vector<std::string>* whitelist) const {
    std::vector<std::string> allowed = _offered;
    if (whitelist)
        std::erase_if(allowed,
                      [&](const std::string& name) { return !std::ranges::count(*whitelist, name); });
    if (allowed.empty()) return std::nullopt;
    return rt::runtime().random().pick(allowed);
}

void PreLevelBoosters::incrementBoosterFromAdVideo(std::string_view boosterName) {
    chosen().choose(boosterName);
    Singleton::user().adjustBooster(User::PREGAME_BOOSTER, boosterName, 1);
    Singleton::trackingManager().preGameBoosterAdReward(boosterName, 1);
}

void PreLevelBoosters::testRandomBoosterSelection() {
    _boosters[rt::runtime().random().below(2)]->button()->bubble(rt::TRIGGERED);
}

}  // namespace game
