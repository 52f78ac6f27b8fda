// Tools for what the player has: levels, boosters, rewards, hearts and balances.
#include "app/developer/settings/SettingScreen.h"
#include "app/developer/settings/SettingTool.h"
#include "features/quests/DailyBonusManager.h"
#include "features/rewards/Reward.h"
#include "features/rewards/RewardGeneralSystem.h"
#include "features/store/StoreManager.h"
#include "features/story/seasonal/SeasonalNarrativeManager.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/controls/PickerList.h"
#include "services/GameConfig.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"

namespace game {
namespace {

using Text = std::string_view;

constexpr rt::Milliseconds HOUR = 3'600'000;

User& user() {
    return Singleton::user();
}

LifeManager& lives() {
    return Singleton::lifeManager();
}

class UnlockInputs : public SettingTool {
public:
    explicit UnlockInputs(rt::Action rebuildPage) : _rebuildPage(std::move(rebuildPage)) {}

private:
    static constexpr int LEVELS_IN_A_WORLD = 20, HIGH_SCORE = 1'000'000;

    void build() override {
        SettingTool::build();
        const int level = user().unlockedLevelId();
        const int world = (level + LEVELS_IN_A_WORLD - 1) / LEVELS_IN_A_WORLD;
        createAndAddLabel("Current Level: " + std::to_string(level) + " [World " + std::to_string(world) +
                          "]");
        newLine();
        createAndAddButton("Unlock All Levels", [this] {
            user().unlockAllLevels();
            _rebuildPage();
        });
        newLine();
        createAndAddButton("Unlock All Levels with Progress", [this] { unlockAllWithProgress(); });
        newLine();
        createAndAddLabel("Unlocked Level Id: ");
        _unlocked = &createAndAddTextInput(120, std::to_string(level), [this] { setUnlockedLevel(); });
        newLine();
        createAndAddLabel("Tutorial Level NumericId: ");
        _tutorial = &createAndAddTextInput(100, std::to_string(user().tutorialLevelCompleted()), [this] {
            user().setTutorialLevelCompleted(numberIn(*_tutorial));
        });
    }

    void unlockAllWithProgress() {
        user().unlockAllLevels();
        for (int id = 1; id <= user().unlockedLevelId(); ++id) {
            user().setLevelScore(id, HIGH_SCORE);
            user().setFirstWinAttemptRevamp(id, 1);
            user().debugIncrementLevelPlays(id);
        }
        _rebuildPage();
    }

    void setUnlockedLevel() {
        const int level = std::clamp(numberIn(*_unlocked), 1, user().maxLevel());
        user().devMenuSetUnlockLevelId(level);
        _unlocked->setText(std::to_string(level));
    }

    rt::Action _rebuildPage;
    rt::TextInput *_unlocked = nullptr, *_tutorial = nullptr;
};

class BoosterTool : public SettingTool {
    struct Booster {
        Text name, kind;
    };
    static constexpr Booster GAME_BOOSTERS[]{{"plus_extra_moves", User::PREGAME_BOOSTER},
                                             {"rainbow", User::PREGAME_BOOSTER},
                                             {"rainbow_double", User::PREGAME_BOOSTER},
                                             {"column_breaker", User::BOOSTER},
                                             {"row_breaker", User::BOOSTER},
                                             {"single_block_breaker", User::BOOSTER}};

    void build() override {
        SettingTool::build();
        std::vector<std::string> names;
        for (const Booster& booster : GAME_BOOSTERS) names.emplace_back(booster.name);
        createAndAddLabel("Set Booster");
        _picker = &createAndAddPicker(std::move(names));
        _count = &createAndAddTextInput(120, "", [this] { onFocusOutSetBoosters(); });
        _count->setName("boosterCount");
        on(*_picker, rt::CHANGE, [this] { showCount(); });
        showCount();
        newLine();
        createAndAddButton("Remove All Boosters", [this] { onRemoveAllBoosters(); });
    }

    const Booster& picked() const { return GAME_BOOSTERS[_picker->selectedIndex()]; }
    void showCount() { _count->setText(std::to_string(user().getBooster(picked().kind, picked().name))); }

    void onFocusOutSetBoosters() {
        const int count = std::max(numberIn(*_count), 0);
        if (count == 0) _count->setText("0");
        StateMapper& boosters =
            picked().kind == User::BOOSTER ? user().boosterMapper : user().preGameBoosterMapper;
        boosters.set({picked().name}, std::min(count, GameConfig::MAX_BOOSTERS));
    }

    void onRemoveAllBoosters() {
        for (const auto& [name, kind] : GAME_BOOSTERS)
            user().adjustBooster(kind, name, -user().getBooster(kind, name));
        showCount();
    }

    rt::PickerList* _picker = nullptr;
    rt::TextInput* _count = nullptr;
};

class RewardTool : public SettingTool {
    static constexpr double UNLIMITED_BOOSTER_MS = 900'000;

    void build() override {
        SettingTool::build();
        std::vector<std::string> names;
        // Rewards of a type without a class can only be shown, not given.
        for (const auto& [name, reward] : _rewards.members())
            if (RewardClasses::contains(reward["type"].text())) names.push_back(name);
        _picker = &createAndAddPicker(std::move(names));
        _picker->setName("reward");
        createAndAddButton("Set Reward", [this] { onAwardReward(); });
    }

    void onAwardReward() {
        if (_picker->selectedIndex() < 0) return;
        const rt::Value& chosen = _rewards[_picker->selectedItem()];
        RewardDef reward;
        reward.type = chosen["type"].toString();
        reward.name = chosen["name"].toString();
        reward.asset = chosen["asset"].toString();
        reward.amount = reward.type == "unlimited_booster" ? UNLIMITED_BOOSTER_MS : 1;
        Singleton::rewardGeneralSystem().claimRewards({reward}, "DEV_TOOL", Tracking::On);
    }

    const rt::Value _rewards = BootstrapConfig::getConfig(ConfigsNames::REWARDS_CONFIG);
    rt::PickerList* _picker = nullptr;
};

class LifeInputs : public SettingTool {
    void build() override {
        SettingTool::build();
        std::vector<std::string> counts;
        for (int count = 0; count <= lives().maxNumLife(); ++count) counts.push_back(std::to_string(count));
        createAndAddLabel("Lives");
        _lives = &createAndAddPicker(std::move(counts), 160);
        _lives->setSelectedIndex(std::min(lives().numLife(), lives().maxNumLife()));
        createAndAddButton("Change Lives", [this] { lives().setNumLife(_lives->selectedIndex()); });
        newLine();
        createAndAddLabel("Unlimited Lives");
        createAndAddButton("Add an hour", [] { lives().addInfiniteTime(HOUR); });
        createAndAddButton("Remove an hour", [] {
            lives().set_infinite_expires_at(
                std::max<rt::Milliseconds>(0, lives().infinite_expires_at() - HOUR));
        });
    }

    rt::PickerList* _lives = nullptr;
};

class CurrencyTools : public SettingTool {
    static constexpr Text SEASONAL_TOKEN = SeasonalNarrative::TOKEN_VARIANT;

    void build() override {
        SettingTool::build();
        _currency = &createAndAddPicker(
            {"coins", "uranium", "stars", "heist_bag", "vessa_coins", "pearls", std::string(SEASONAL_TOKEN)});
        _currency->setName("currency");
        _amount = &createAndAddTextInput(140, "", [this] { target(); });
        _amount->setName("balance");
        createAndAddButton("Set", [this] { currencySelect(); });
        on(*_currency, rt::CHANGE, [this] { showBalance(); });
        showBalance();
    }

    // The chosen currency's key. Seasonal tokens have another key in each season, and none between seasons.
    std::string key() const {
        return variant().empty() ? _currency->selectedItem()
                                 : Singleton::seasonalNarrativeManager().seasonalTokenNameId();
    }
    Text variant() const { return _currency->selectedItem() == SEASONAL_TOKEN ? SEASONAL_TOKEN : ""; }
    int balance() const {
        return key().empty() ? 0 : user().getCurrencyBalance(key(), User::Shown::Truly, variant());
    }
    void showBalance() { _amount->setText(std::to_string(balance())); }

    int target() {
        const int amount = int(std::min<std::int64_t>(std::abs(std::int64_t(numberIn(*_amount))), INT_MAX));
        _amount->setText(std::to_string(amount));
        return amount;
    }

    void currencySelect() {
        const int wanted = target(), now = balance();
        if (wanted > now && !key().empty())
            user().addCurrency(wanted - now, key(), User::Source::Purchased, variant());
        if (wanted < now) std::ignore = user().spendCurrency(now - wanted, key(), variant());
        showBalance();
    }

    rt::PickerList* _currency = nullptr;
    rt::TextInput* _amount = nullptr;
};

class PayerSwitch : public SettingTool {
    void build() override {
        SettingTool::build();
        createAndAddLabel("Is Paying user: ");
        createAndAddToggleSwitch(user().isPayer(), [](bool) {
            user().isPayer() ? user().resetPayerTimeStamp() : user().updatePayerTimeStamp();
        });
    }
};

}  // namespace

void SettingScreen::createAndAddUnlockInputs() {
    addTool<UnlockInputs>(guarded([this] { init(); }));
}

void SettingScreen::addOrRemoveBoosters() {
    addTool<BoosterTool>();
}

void SettingScreen::createAndAddRewardPicker() {
    addTool<RewardTool>();
}

void SettingScreen::createAndAddLifeInputs() {
    addTool<LifeInputs>();
}

void SettingScreen::stopInfiniteLives() {
    lives().set_infinite_expires_at(0);
}

void SettingScreen::createAndAddCurrencyTools() {
    addTool<CurrencyTools>();
}

void SettingScreen::createPayingUserScreenIdentifiersToggle() {
    addTool<PayerSwitch>();
}

void SettingScreen::onResetStarterPack() {
    user().resetStarterPack();
}

void SettingScreen::onResetDailyBonus() {
    Singleton::dailyBonusManager().resetDailyBonus();
}

void SettingScreen::onResetFreeBox() {
    user().setBoxTimer(StoreManager::FREE_BOX_ID, StoreManager::FREE_BOX_TIMER_ID, double(rt::now()));
}

}  // namespace game
