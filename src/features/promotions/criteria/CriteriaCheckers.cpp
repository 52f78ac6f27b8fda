// What each key of a rule group tests; the table of keys is at the end. For a flag, the parameter says
// whether the fact must be true or false. Times are milliseconds.
#include "board/session/GameController.h"
#include "features/collections/CollectibleManager.h"
#include "features/events/EventManager.h"
#include "features/level/round/BoardService.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/promotions/criteria/CriteriaObject.h"
#include "features/quests/DailyBonusManager.h"
#include "features/quests/DailyLoginManager.h"
#include "features/rewards/LootTable.h"
#include "features/store/StoreManager.h"
#include "runtime/Runtime.h"
#include "services/analytics/Logging.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/texts/TimeFormat.h"

namespace game {
namespace {

using rt::Value;
using std::to_string;

User& user() {
    return Singleton::user();
}

std::string current(const std::string& value) {
    return " [Current: " + value + "]";
}

class Checker : public ICriteriaChecker {
public:
    explicit Checker(Value parameter) : _parameter(std::move(parameter)) {}

protected:
    int whole() const { return _parameter.toInt(); }
    double real() const { return _parameter.toDouble(); }
    bool lists(int number) const { return std::ranges::count(_parameter.elements(), Value(number)) > 0; }

    const Value _parameter;
};

template <bool (*fact)()> struct FlagChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override { return fact() == _parameter.toBool(); }
};

// ---- the player ----

struct MinLevelCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override { return whole() <= user().unlockedLevelId(); }
    std::string getDescription() override {
        return "Min. level: " + to_string(whole()) + current(to_string(user().unlockedLevelId()));
    }
};

struct MaxLevelCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override { return whole() >= user().unlockedLevelId(); }
};

struct ForceGoToMapCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override { return !lists(user().currentLevelId() - 1); }
    std::string getDescription() override {
        return "Map should be to" + to_string(user().currentLevelId() - 1);
    }
};

struct LevelsPlayedCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override {
        const std::int64_t played = user().getFeatureData("PregameOffer", "levelsPlayed").toInt();
        return whole() != 0 && played % whole() == 0;
    }
};

int coins() {
    return user().getCurrencyBalance("coins");
}

struct MinCoinValueCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override { return whole() < coins(); }
};

struct MaxCoinValueCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override { return whole() > coins(); }
    std::string getDescription() override {
        return "Max. coins allowed: " + to_string(whole()) + current(to_string(coins()));
    }
};

struct EqualCoinValueCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override { return whole() == coins(); }
};

// ---- purchases ----

bool isPayer() {
    return user().isPayer();
}

double lastPurchase() {
    return double(user().lastPurchaseTimestamp()) * 1000;
}

struct LastSpentTimeCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override { return rt::now() < lastPurchase() + real(); }
};

// The parameter is relative to now: a negative time lies in the past.
template <class Compare> struct LastPurchaseChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override { return Compare()(rt::now() + real(), lastPurchase()); }
};

class PurchaseLowerThanValueInTimeCriteriaChecker : public Checker {
public:
    using Checker::Checker;

    bool validateCriteria() override {
        const Value purchases = user().getPurchases();
        return _reference && std::ranges::none_of(purchases.members(), [this](const Value::Member& purchase) {
                   return countsAgainst(purchase.value);
               });
    }
    std::string getDescription() override {
        return "Should past " + TimeFormat::formatTimeAbvSimplified(_parameter["time"].toDouble() / 1000) +
               " after purchase over: " + Value(_reference.value_or(0)).toString();
    }

private:
    void build() override {
        if (const auto item = Singleton::storeManager().getStoreObjectBySku(_parameter["sku"].toString()))
            _reference = item->cost();
    }
    bool countsAgainst(const Value& purchase) const {
        const auto item = Singleton::storeManager().getStoreObjectBySku(purchase["sku"].toString());
        const std::string type = _parameter["type"].toString();
        if (!item || (!type.empty() && item->type != type)) return false;
        return *_reference < item->cost() &&
               purchase["last_purchase_ut"].toDouble() < rt::now() + _parameter["time"].toDouble();
    }

    std::optional<double> _reference;  // if it is absent, nothing passes
};

const SavedMembers STARTS{"features.SessionQuantitySale", {{"sales", Take::Offered}}};
const SavedMembers LEVELS{"features.PregameOffer", {{"levelsPlayed", Take::Further}}};

class SessionQuantitySaleCriteriaChecker : public Checker {
public:
    using Checker::Checker;

    bool validateCriteria() override {
        return sessions() >= std::max(0, _parameter["sessionQuantity"].toInt());
    }
    std::string getDescription() override {
        return "Session Quantity required: " + to_string(_parameter["sessionQuantity"].toInt()) +
               (sessions() >= 0 ? current(to_string(sessions())) : "");
    }

private:
    // Each start of the game only adds to counters that exist, so the first call creates this one.
    int sessions() const {
        const std::string member = "sales." + _parameter["saleId"].toString();
        const Value counter = user().getFeatureData("SessionQuantitySale", member);
        if (counter.isNothing()) user().setFeatureData("SessionQuantitySale", member, 0);
        return counter.toInt();
    }
};

bool heartOfferHasRested() {
    const double until = user().getFeatureData("HeartReBalance", "requiredTimeLapse").toDouble();
    return until == 0 || until < rt::now();
}

struct CheckForCRMSaleCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override {
        return Singleton::crmManager().isSaleBadgeAvailable() == _parameter.toBool();
    }
    std::string getDescription() override { return "CRM Condition"; }
};

// ---- the level in play ----

const LevelPlan* levelInPlay() {
    const Board& board = Singleton::gameController().board();
    return board.hasLevel() ? &board.level() : nullptr;
}

struct LevelLoseAmountCriteriaChecker : Checker {
    using Checker::Checker;
    static int fails() {
        return levelInPlay() ? user().getLevelValue("statsFails", levelInPlay()->numericId) : 0;
    }
    bool validateCriteria() override { return fails() >= whole(); }
    std::string getDescription() override {
        return "Level Lose Amount Required: " + to_string(whole()) + current(to_string(fails()));
    }
};

bool lastResortShown() {
    return BoardService::instance().lastResortShown;
}

struct MinLevelCompletionCriteriaChecker : Checker {
    using Checker::Checker;

    static double percent() {  // NaN if the goals ask for nothing
        GameController& game = Singleton::gameController();
        if (!levelInPlay() || !game.objectiveManager()) return 0;
        if (!countsGoals(levelInPlay()->mode))
            return 100 * game.objectiveManager()->calculateGoalsRemainingRatio();
        double done = 0, wanted = 0;
        for (const LevelRequirementDef& goal : game.board().goals) {
            done += goal.current;
            wanted += goal.value;
        }
        return wanted == 0 ? NAN : 100 * done / wanted;
    }
    static bool countsGoals(std::string_view mode) {
        return mode == "order_fulfillment" || mode == "clear_tiles" || mode == "collect_target" ||
               mode == "dig";
    }

    bool validateCriteria() override { return real() < percent(); }
    std::string getDescription() override {
        return "Current level completion over " + Value(real()).toString() + "%" +
               current(to_string(Value(percent()).toInt()));
    }
};

struct LevelDifficultyCriteriaChecker : Checker {
    using Checker::Checker;

    static int difficulty() { return levelInPlay() ? levelInPlay()->record["difficulty"].asInt() : 0; }
    static std::string nameOf(int difficulty) {
        constexpr const char* NAMES[] = {"Easy",   "Medium",     "Medium 2",    "Hard",
                                         "Hard 2", "Super Hard", "Super Hard 2"};
        return difficulty >= 0 && difficulty < std::ssize(NAMES) ? NAMES[difficulty] : "";
    }

    bool validateCriteria() override { return lists(difficulty()); }
    std::string getDescription() override {
        std::string names;
        for (const Value& listed : _parameter.elements())
            names += (names.empty() ? "" : "\n") + nameOf(listed.toInt());
        return "Level Difficult Required: \n" + names + "\n[Current: " + nameOf(difficulty()) + "]";
    }
};

// ---- other features ----

bool dailyBonusIsDue() {
    return Singleton::dailyBonusManager().isDue();
}

bool dailyLoginIsDue() {
    return Singleton::dailyLoginManager().canShowMapBadge(rt::now());
}

bool anEventIsActive() {
    return !Singleton::eventManager().getActiveEvents().empty();
}

// "box_id" lists the boxes that take turns at one place of the store: "mbox_basic, vip_box".
std::string currentBoxOf(const Value& place) {
    constexpr std::string_view SEPARATOR = ", ";
    std::string_view boxes = place["box_id"].text();
    for (int passed = user().getCurrentBoxId(place["store_position"].toInt()); passed > 0; --passed) {
        const std::size_t next = boxes.find(SEPARATOR);
        if (next == boxes.npos) return {};
        boxes.remove_prefix(next + SEPARATOR.size());
    }
    return std::string(boxes.substr(0, boxes.find(SEPARATOR)));
}

bool aFreeBoxIsDue() {
    const Config<LootConfigVO> loot = LootConfigVO::get();
    return std::ranges::any_of(loot->store.elements(), [](const Value& place) {
        const std::string box = currentBoxOf(place);
        return place["give_free"].toDouble() != 0 && box != "vip_box" &&
               user().getBoxTimer(box, "give_free") < rt::now();
    });
}

class LastComponentCriteriaChecker : public Checker {
public:
    using Checker::Checker;
    bool validateCriteria() override {
        return _collectibleId &&
               std::ssize(Singleton::collectibleManager().getUnownedCompsFromSetWithoutRarity(
                   *_collectibleId)) == whole();
    }

private:
    void build() override {
        on(bus(), NotificationType::COMPONENT_RECEIVED,
           [this](const Value& component) { _collectibleId = component["collectible_id"].toString(); });
    }

    std::optional<std::string> _collectibleId;  // the collection of the last component received
};

// ---- adverts: the group's id is the zone ----

struct AdChecker : Checker {
    using Checker::Checker;
    Value record() const { return id.empty() ? Value() : user().getFeatureData("Ads", id); }
};

class NumberOfImpressionsCriteriaChecker : public AdChecker {
public:
    using AdChecker::AdChecker;
    bool validateCriteria() override { return record()["numberOfImpressions"].toInt() < whole(); }

private:
    void build() override {
        on(bus(), NotificationType::CHECK_AD_IMPRESSIONS, [this](const AdImpressions& count) {
            if (count.id == id && whole() <= count.impressions)
                bus().send(NotificationType::UPDATE_AD_TIME_CAP, id);
        });
    }
};

// The time stamp is set one period ahead and must then be one period old, so the pause lasts twice the
// parameter.
class TimeCapCriteriaChecker : public AdChecker {
public:
    using AdChecker::AdChecker;
    bool validateCriteria() override { return rt::now() - record()["timeCap"].toDouble(NAN) >= real(); }

private:
    void build() override {
        on(bus(), NotificationType::UPDATE_AD_TIME_CAP, [this](const std::string& zone) {
            if (!id.empty() && zone == id)
                user().setFeatureData("Ads", id, record().set("timeCap", rt::now() + real()));
        });
    }
};

struct CanShowAdCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override {
        return Singleton::adVideoManager().adZoneAvailable(id) == _parameter.toBool();
    }
};

struct MaxAdsPerSessionCriteriaChecker : AdChecker {
    using AdChecker::AdChecker;
    bool validateCriteria() override { return record()["adsInSession"].toInt() < whole(); }
};

// ---- logic ----

struct DefaultCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override { return _parameter.toBool(); }
};

struct MinChanceCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override { return rt::runtime().random().uniform() >= real(); }
};

struct CriteriaANDCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override {
        return std::ranges::all_of(nested, &ICriteriaChecker::validateCriteria);
    }
    std::string getDescription() override { return " AND "; }

    const CriteriaObject::Group nested = CriteriaObject::createGroup(_parameter);
};

struct CriteriaORCriteriaChecker : Checker {
    using Checker::Checker;
    bool validateCriteria() override {
        return std::ranges::any_of(nested, &ICriteriaChecker::validateCriteria);
    }
    std::string getDescription() override {
        std::string text = "[\n\t";
        for (const rt::Ref<ICriteriaChecker>& checker : nested) {
            if (checker != nested.front()) text += "\nOR\n\t";
            for (const char letter : checker->getDescription())
                text += letter == '\n' ? "\n\t" : std::string(1, letter);
        }
        return text + "\n]";
    }

    const CriteriaObject::Group nested = CriteriaObject::createGroup(_parameter);
};

using IsPayerCriteriaChecker = FlagChecker<isPayer>;
using RequiredTimeLapseCriteriaChecker = FlagChecker<heartOfferHasRested>;
using LastResortShownCriteriaChecker = FlagChecker<lastResortShown>;
using DailyBonusAvailableCriteriaChecker = FlagChecker<dailyBonusIsDue>;
using DailyLoginAvailableCriteriaChecker = FlagChecker<dailyLoginIsDue>;
using HasEventsActiveCriteriaChecker = FlagChecker<anEventIsActive>;
using MysteryBoxAvailableCriteriaChecker = FlagChecker<aFreeBoxIsDue>;
using MinLastPurchaseValueCriteriaChecker = LastPurchaseChecker<std::less<>>;
using MaxLastPurchaseValueCriteriaChecker = LastPurchaseChecker<std::greater<>>;
using EqualLastPurchaseValueCriteriaChecker = LastPurchaseChecker<std::equal_to<>>;

template <class T> rt::Ref<ICriteriaChecker> makeChecker(const Value& parameter) {
    return rt::make<T>(parameter);
}

constexpr std::pair<std::string_view, rt::Ref<ICriteriaChecker> (*)(const Value&)> CHECKERS[] = {
    {"minLevel", makeChecker<MinLevelCriteriaChecker>},
    {"maxLevel", makeChecker<MaxLevelCriteriaChecker>},
    {"forceMapLevels", makeChecker<ForceGoToMapCriteriaChecker>},
    {"levelsPlayed", makeChecker<LevelsPlayedCriteriaChecker>},
    {"minCoinValue", makeChecker<MinCoinValueCriteriaChecker>},
    {"maxCoinValue", makeChecker<MaxCoinValueCriteriaChecker>},
    {"equalCoinValue", makeChecker<EqualCoinValueCriteriaChecker>},
    {"isPayer", makeChecker<IsPayerCriteriaChecker>},
    {"lastSpentTime", makeChecker<LastSpentTimeCriteriaChecker>},
    {"minLastPurchaseValue", makeChecker<MinLastPurchaseValueCriteriaChecker>},
    {"maxLastPurchaseValue", makeChecker<MaxLastPurchaseValueCriteriaChecker>},
    {"equalLastPurchaseValue", makeChecker<EqualLastPurchaseValueCriteriaChecker>},
    {"purchasesLowerThanValueInTime", makeChecker<PurchaseLowerThanValueInTimeCriteriaChecker>},
    {"saleDataChecker", makeChecker<SessionQuantitySaleCriteriaChecker>},
    {"requiredTimeLapse", makeChecker<RequiredTimeLapseCriteriaChecker>},
    {"shouldHaveCRMSale", makeChecker<CheckForCRMSaleCriteriaChecker>},
    {"levelLoseAmount", makeChecker<LevelLoseAmountCriteriaChecker>},
    {"lastResortShown", makeChecker<LastResortShownCriteriaChecker>},
    {"minLevelCompletion", makeChecker<MinLevelCompletionCriteriaChecker>},
    {"levelDifficulty", makeChecker<LevelDifficultyCriteriaChecker>},
    {"dailyBonusAvailable", makeChecker<DailyBonusAvailableCriteriaChecker>},
    {"dailyLoginAvailable", makeChecker<DailyLoginAvailableCriteriaChecker>},
    {"hasEventsActive", makeChecker<HasEventsActiveCriteriaChecker>},
    {"mysteryBoxAvailable", makeChecker<MysteryBoxAvailableCriteriaChecker>},
    {"lastComponentAmount", makeChecker<LastComponentCriteriaChecker>},
    {"numberOfImpressions", makeChecker<NumberOfImpressionsCriteriaChecker>},
    {"timeCap", makeChecker<TimeCapCriteriaChecker>},
    {"canShowAd", makeChecker<CanShowAdCriteriaChecker>},
    {"maxAdsPerSession", makeChecker<MaxAdsPerSessionCriteriaChecker>},
    {"defaultCriteria", makeChecker<DefaultCriteriaChecker>},
    {"minChance", makeChecker<MinChanceCriteriaChecker>},
    {"criteriaAND", makeChecker<CriteriaANDCriteriaChecker>},
    {"criteriaOR", makeChecker<CriteriaORCriteriaChecker>},
};

}  // namespace

rt::Ref<ICriteriaChecker> CriteriaObject::createCriteria(std::string_view criteriaType, const Value& data) {
    for (const auto& [key, make] : CHECKERS) {
        if (key != criteriaType) continue;
        const rt::Ref<ICriteriaChecker> checker = make(data[key]);
        checker->id = data["id"].toString();
        return checker;
    }
    if (criteriaType != "id")
        Logging::trace("There is no criteria class created for: ---- ", criteriaType,
                       " ----. Please create one!");
    return nullptr;
}

}  // namespace game
