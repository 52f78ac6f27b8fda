// Tools for the game itself: its data, its switches, the phone's notifications, and tests of error reports.
#include "app/developer/ConfigPatch.h"
#include "app/developer/popups/DEVAvatarsTools.h"
#include "app/developer/popups/DEVGeneralInformation.h"
#include "app/developer/popups/DEVMemoryAllocationTool.h"
#include "app/developer/popups/DLCViewPopup.h"
#include "app/developer/popups/DeltasDEVPopUp.h"
#include "app/developer/settings/SettingScreen.h"
#include "app/developer/settings/SettingTool.h"
#include "features/level/config/LevelFlowConfigs.h"
#include "features/notifications/LocalNotificationsManager.h"
#include "features/rating/RatingManager.h"
#include "features/social/identity/SIWAManager.h"
#include "features/store/SubscriptionManager.h"
#include "features/store/offers/DEVZivuzodeduOffer.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/controls/PickerList.h"
#include "services/assets/DLCManager.h"
#include "services/bus/NotificationType.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/crashes/Crashlytics.h"
#include "services/player/User.h"
#include "services/texts/TimeFormat.h"
#include "ui/developer/GenericTextViewPopup.h"
#include "ui/developer/InfoPopup.h"

namespace game {
namespace {

using Text = std::string_view;

// Shows the state of the downloads as text that stays current while the page is open, unlike most
// values on it.
class DLCInfo : public SettingTool {
    void build() override {
        SettingTool::build();
        auto& status = createAndAddLabel(Singleton::dlcManager().globalMessage());
        // The listener holds the label by reference, so the label must stay in the tool for as
        // long as the listener can run.
        on(bus(), NotificationType::DLC_REFRESH,
           [&status] { status.setText(Singleton::dlcManager().globalMessage()); });
        newLine();
        createAndAddButton("DLC Info", [] { rt::make<DLCViewPopup>()->addPopUp(); });
    }
};

// A labelled switch for one setting. The caller reads the current value when the page is built and
// passes it as `on`; later changes go out through `change`, and the switch does not read the
// setting again.
class FeatureSwitch : public SettingTool {
public:
    FeatureSwitch(Text label, bool on, rt::Function<void(bool)> change)
        : _label(label), _on(on), _change(std::move(change)) {}

private:
    void build() override {
        SettingTool::build();
        createAndAddLabel(_label);
        // The callback is moved out of the member, so build() can do this only once for each
        // object.
        createAndAddToggleSwitch(_on, std::move(_change));
    }

    // A copy, because the constructor gets a mere view of the text and build() reads it later.
    std::string _label;
    bool _on;
    rt::Function<void(bool)> _change;
};

// Each press turns the test purchase setting to its opposite, so a second press undoes the first.
class SubscriptionOverride : public SettingTool {
    void build() override {
        SettingTool::build();
        createAndAddButton("Override subscription expiration time", [this] {
            SubscriptionConfigVO::set_subscription_test_purchase(
                !SubscriptionConfigVO::subscription_test_purchase());
            // The setting is changed before the manager checks its state, and the text is written
            // last, so that it shows what the manager holds after the call.
            Singleton::subscriptionManager().checkOnlineState();
            showExpiry();
        });
        newLine();
        // The label starts empty because showExpiry() writes through _expiry, which must point to
        // it first.
        _expiry = &createAndAddLabel("");
        showExpiry();
    }

    void showExpiry() {
        // The division brings the expiry to the unit of timestamp(). The text gets the time that
        // is left, not a date: an expiry of 1700000060000 at timestamp 1700000000 leaves 60. Once
        // the expiry has passed, the difference is negative.
        const double end = Singleton::subscriptionManager().actualSubscription().expirationDateTime / 1000;
        _expiry->setText(std::string("Enabled: ") +
                         (SubscriptionConfigVO::subscription_test_purchase() ? "true" : "false") +
                         ". ExpirationEndTime: " +
                         TimeFormat::formatTimeAbvSimplified(end - double(TimeFormat::timestamp())));
    }

    rt::Label* _expiry = nullptr;
};

enum class Images { Shown, LeftOut };

// Schedules a notification picked from the config. The page has this tool twice, once with the
// images of the definition and once without.
class LocalNotifications : public SettingTool {
public:
    LocalNotifications(Text title, Images images) : _title(title), _images(images) {}

private:
    static constexpr rt::Milliseconds DELAY = 30'000;

    void build() override {
        SettingTool::build();
        createAndAddLabel(_title);
        newLine();
        std::vector<std::string> keys;
        // The keys are read when the page is built, but schedule() fetches the config again and
        // looks the key up there.
        for (const auto& [key, def] : LocalNotificationConfigVO::get()->notifications) keys.push_back(key);
        _picker = &createAndAddPicker(std::move(keys));
        // Both copies of the tool have a button labelled "Set", so the title is added to tell them
        // apart by name, as in "Set Simple Notifications".
        createAndAddButton("Set", [this] { schedule(); }).setName("Set " + _title);
    }

    void schedule() {
        const auto features = BootstrapConfig::getFeaturesConfig();
        const auto config = LocalNotificationConfigVO::get();
        // A negative index means that nothing is picked, so there is no key to look up.
        if (_picker->selectedIndex() < 0) return;
        // Both flags must be on. If either is off, the popup appears and nothing is scheduled.
        if (!features->notification_revamp_enable || !features->enableNotifications) {
            InfoPopup::show("FeaturesConfig has no\nnotification_revamp_enable");
            return;
        }
        // A local definition, so that its images can be cleared below before it is handed to the
        // manager.
        LocalNotificationDef def = config->notifications.get(_picker->selectedItem());
        if (_images == Images::LeftOut) {
            def.smallImage = def.bigImage = "";
            def.smallImages = def.bigImages = {};
        }
        const auto nobody = rt::make<rt::EventDispatcher>();  // a bus on which nothing is ever sent
        // The manager gets the dispatcher as a plain reference; the local `nobody` keeps it alive
        // during the call. The notification is due 30'000 milliseconds, or 30 seconds, after the
        // press.
        rt::make<LocalNotificationsManager>(config, *nobody)->scheduleNotification(def, rt::now() + DELAY);
    }

    std::string _title;
    Images _images;
    rt::PickerList* _picker = nullptr;
};

class ShowConfig : public SettingTool {
    void build() override {
        SettingTool::build();
        std::vector<std::string> names;
        // Held in a local, so that the members stay in existence for the whole loop.
        const rt::Value documents = Singleton::bootstrapConfig().configData();
        for (const auto& [name, document] : documents.members()) names.push_back(name);
        // The order is by character code, so capitals come before small letters.
        std::ranges::sort(names);
        _picker = &createAndAddPicker(std::move(names), 420);
        // No label comes before this picker, so it would get no name from SettingTool.
        _picker->setName("config");
        createAndAddButton("Show Config",
                           [this] { rt::make<ConfigViewPopup>(_picker->selectedItem())->addPopUp(); });
    }

    rt::PickerList* _picker = nullptr;
};

// Lists what each rating condition says about itself, with a row of dashes after each one. The
// texts are made once in build(), so a reset does not change those already on the page.
class RatingConditions : public SettingTool {
    void build() override {
        SettingTool::build();
        const RatingConditionManager& conditions = Singleton::ratingManager().conditionManager();
        for (const auto& condition : conditions.conditionArray()) {
            for (const std::string& line : condition->describe()) addLine(line);
            addLine(std::string(36, '-'));
        }
        newLine();
        createAndAddButton("Reset", [] {
            RatingRecord::set(RatingRecord::LAST_TIME_COUNT, rt::now());
            RatingRecord::set(RatingRecord::SESSION_COUNT, 0);
            RatingRecord::set(RatingRecord::RATED_VERSION, -1);
            // There may be no trigger condition; then only the three stored values are reset.
            if (auto* trigger = Singleton::ratingManager().conditionManager().triggerCondition())
                trigger->resetTrigger();
        });
        addLine("If you reset, reload the Setting screen to see the changes");
    }

    void addLine(Text text) {
        // A fresh line for each text, because a label would otherwise join the line before it.
        newLine();
        createAndAddLabel(text);
    }
};

}  // namespace

void SettingScreen::onShowAllDeltas() {
    rt::make<DeltasDEVPopUp>()->addPopUp();
}

void SettingScreen::onShowGeneralInformation() {
    rt::make<DEVGeneralInformation>()->addPopUp();
}

// Its entry has no label, so this runs while the page is built and adds a tool; it opens no popup
// by itself.
void SettingScreen::onShowDLCInfo() {
    addTool<DLCInfo>();
}

// ---- switches ----

void SettingScreen::createLoadingScreenIdentifiersToggle() {
    addTool<FeatureSwitch>("Loading Screen Identifiers: ", Singleton::user().showLoadingScreenIdentifiers,
                           [](bool on) { Singleton::user().showLoadingScreenIdentifiers = on; });
}

void SettingScreen::createAndAddEHToggle() {
    // The switch starts from the config in use, and a change is patched into the same config under
    // the path "enabled".
    addTool<FeatureSwitch>("EveryoneHard: ", EveryoneHardConfigVO::get()->enabled, [](bool on) {
        patchConfig<EveryoneHardConfigVO>(ConfigsNames::EVERYONE_HARD_CONFIG, {"enabled"}, on);
    });
}

void SettingScreen::createAndAddLostLifeAdToggle() {
    // The path given to patchConfig() below must name the same nested field that is read here,
    // "enabled" inside "lifeLost".
    const bool isOn = BootstrapConfig::getFeaturesConfig()->lifeLost["enabled"].toBool();
    addTool<FeatureSwitch>("Lost Life Ad: ", isOn, [](bool on) {
        patchConfig<FeaturesConfigVO>(ConfigsNames::FEATURES_CONFIG, {"lifeLost", "enabled"}, on);
    });
}

void SettingScreen::onShowZivuzodeduOffer() {
    rt::make<DEVZivuzodeduOffer>()->addPopUp();
}

void SettingScreen::onSubscriptionExpirationOverride() {
    // Checked only while the page is built. If a subscription becomes active later, the tool
    // appears when the page is built again.
    if (Singleton::subscriptionManager().isSubscriptionActive()) addTool<SubscriptionOverride>();
}

void SettingScreen::onShowAvatarsTools() {
    rt::make<DEVAvatarsTools>()->addPopUp();
}

// ---- notifications, which come half a minute later ----

void SettingScreen::createAndAddSimpleLocalNotifications() {
    addTool<LocalNotifications>("Simple Notifications", Images::LeftOut);
}

void SettingScreen::createAndAddCustomLocalNotifications() {
    addTool<LocalNotifications>("Custom Notifications", Images::Shown);
}

// ---- tests ----

void SettingScreen::onTestException() {
    Singleton::service<Crashlytics>().crash();
}

void SettingScreen::onNonFatalException() {
    // Thrown on purpose and not caught here. The table gives this operation a label, so it runs
    // from a button, inside guarded().
    throw std::runtime_error("A developer has tested the reporting of errors");
}

void SettingScreen::createAndAddShowConfig() {
    addTool<ShowConfig>();
}

void SettingScreen::testSIWA() {
    Singleton::siwaManager().testSIWA();
}

void SettingScreen::onMemoryAllocationTool() {
    rt::make<DEVMemoryAllocationTool>()->addPopUp();
}

void SettingScreen::onForceANR() {
    Singleton::service<Crashlytics>().forceANR();
}

void SettingScreen::createRatingConditionCheck() {
    addTool<RatingConditions>();
}

}  // namespace game
