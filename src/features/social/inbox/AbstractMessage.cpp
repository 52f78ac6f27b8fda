#include "features/social/inbox/AbstractMessage.h"

#include "features/rewards/Rewards.h"
#include "features/social/requests/GSInboxHelper.h"
#include "features/social/requests/GameSocialHelper.h"
#include "services/ServicesManager.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"

#include <cmath>

namespace game {
namespace {

constexpr std::string_view COINS = "coins", FROM_A_GIFT = "gift";

User& user() {
    return Singleton::user();
}

// Logs the balance before and after a claim.
class Audit {
public:
    Audit(const AbstractMessage& message, rt::Function<int()> balance)
        : _message(message), _balance(std::move(balance)), _before(_balance()) {}
    ~Audit() { GSInboxHelper::instance().claimGift(_message.giftType, _message.sender, _before, _balance()); }

private:
    const AbstractMessage& _message;
    const rt::Function<int()> _balance;
    const int _before;
};

}  // namespace

void AbstractMessage::acceptAndSendBack() {
    _sendBack = true;
    accept();
}

std::optional<int> AbstractMessage::wholeAmount() const {
    const double amount = data["amount"].toDouble(NAN);
    const bool isWhole = std::trunc(amount) == amount && std::abs(amount) <= std::numeric_limits<int>::max();
    return isWhole ? std::optional(int(amount)) : std::nullopt;
}

std::optional<int> AbstractMessage::amount() const {
    const std::optional<int> amount = wholeAmount();
    return amount && *amount > 0 ? amount : std::nullopt;
}

void AbstractMessage::process() {
    using Gift = GameSocialHelper;
    if (giftType == Gift::RQ_TYPE_LIFE) return addLife();
    if (giftType == Gift::RQ_TYPE_REQUEST_LIFE) return requestLife();
    if (giftType == Gift::RQ_TYPE_AUTOACCEPT_COINS) return autoAcceptCoins();
    if (giftType == Gift::RQ_TYPE_AUTOACCEPT_SET_COINS) return autoAcceptSetCoins();
    if (giftType == Gift::RQ_TYPE_BOOSTER || giftType == Gift::RQ_TYPE_PREGAME_BOOSTER) return claimGift();
    if (giftType == Gift::RQ_TYPE_UNLIMITED_BOOSTER) return claimUnlimitedBooster();
    if (giftType == Gift::CS_TYPE_UNLIMITED_LIVES) return addUnlimitedLives();
    if (giftType == Gift::RQ_TYPE_COINS || giftType == Gift::CS_TYPE_URANIUM)
        if (const auto gift = amount()) addCurrency(giftType, *gift);
}

// ---- hearts ----

void AbstractMessage::addLife() {
    if (data.has("amount") && !amount()) return;
    {
        const Audit audit(*this, [] { return Singleton::lifeManager().numLife(); });
        Singleton::lifeManager().addALife(amount().value_or(1));
    }
    if (_sendBack) sendALifeBack();
}

void AbstractMessage::requestLife() {
    sendALifeBack();
}

void AbstractMessage::sendALifeBack() {
    if (sender != GameSocialHelper::FROM_ADMIN && GameSocialHelper::canSendLifeRequest(sender))
        Singleton::gameSocialHelper().sendLife({sender});
}

void AbstractMessage::addUnlimitedLives() {
    if (const auto time = amount()) Singleton::lifeManager().addInfiniteTime(*time);
}

// ---- currencies ----

void AbstractMessage::addCurrency(std::string_view currency, int amount) {
    const Audit audit(*this, [currency] { return user().getCurrencyBalance(currency); });
    user().addCurrency(amount, currency, User::Source::Earned);
}

void AbstractMessage::spendCoins(int amount) {
    data.set("amount", amount);
    if (amount > 0 && !user().spendCurrency(amount, COINS)) rt::broken("There were enough coins", giftType);
}

void AbstractMessage::autoAcceptCoins() {
    const auto amount = wholeAmount();
    if (!amount) return;
    if (*amount > 0) return addCurrency(COINS, *amount);
    const Audit audit(*this, [] { return user().getCurrencyBalance(COINS); });
    spendCoins(std::min(-*amount, user().getCurrencyBalance(COINS)));
}

void AbstractMessage::autoAcceptSetCoins() {
    const auto amount = wholeAmount();
    if (!amount) return;
    const Audit audit(*this, [] { return user().getCurrencyBalance(COINS); });
    const int more = std::max(*amount, 0) - user().getCurrencyBalance(COINS);
    if (more <= 0) return spendCoins(-more);
    data.set("amount", more);
    addCurrency(COINS, more);
}

// ---- boosters ----

void AbstractMessage::claimGift() {
    const std::string name = data["booster_name"].toString(), kind = data["booster_type"].toString();
    const bool hasNone = !data["amount"].toBool();  // a missing amount means one
    if (name.empty() || kind.empty() || (!hasNone && !amount())) return;
    const Audit audit(*this, [&] { return user().getBooster(kind, name); });
    const RewardDef boosters =
        RewardDef{.type = kind, .name = name, .amount = double(amount().value_or(1))}.convertToFull();
    RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    const Rewards given = rewards.claimRewards({boosters}, FROM_A_GIFT, Tracking::Off);
    if (given != Rewards{boosters})
        rewards.showPopup(given, {.mode = RewardShow::AtOnce});  // the letter promised something else
}

void AbstractMessage::claimUnlimitedBooster() {
    const std::string name = data["booster_name"].toString();
    if (name.empty() || !amount()) return;
    const RewardDef time{.type = giftType, .name = name, .amount = double(*amount())};
    RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    const Rewards given = rewards.claimRewards({time}, FROM_A_GIFT);
    rewards.showPopup(given, {.mode = RewardShow::AtOnce});  // the letter did not say what is inside
    GSInboxHelper::instance().claimGift(giftType, sender, 0, 0);
}

}  // namespace game
