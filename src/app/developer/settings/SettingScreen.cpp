/*
 * Builds one long scrolling page of developer tools from a fixed table. initialize() enlarges the
 * stage, creates the scroll container and hands over to init(), which empties the container and
 * walks the table from top to bottom. An entry either becomes a button that runs its operation
 * when pressed, or its operation runs at once and appends controls to the same container. The
 * order of the table is therefore the order of the page. layout() later gives the children of the
 * container their width.
 */
#include "app/developer/settings/SettingScreen.h"

#include "app/developer/DeveloperPages.h"
#include "app/developer/settings/SettingTool.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/navigation/Header.h"

namespace game {
namespace {

constexpr float STAGE_SCALE = 1.3f;
// Taken off the width of each child of the container: in a box 400 wide, a tool is 388 wide.
constexpr float SCROLL_BAR_ROOM = 12;

}  // namespace

// An entry with a label is a button that runs the operation. Without a label, the operation adds controls of
// its own while the page is built.
struct SettingScreen::Entry {
    // An empty header puts the entry under the header that came before it.
    std::string_view header, label;
    Operation callback;
};

// The span points into a static array, so it stays valid after the return. To move a tool on the
// page, move its row; a row that starts a section must carry the header.
std::span<const SettingScreen::Entry> SettingScreen::page() {
    using S = SettingScreen;
    static constexpr Entry ENTRIES[]{
        {"General", "View Deltas", &S::onShowAllDeltas},
        {"", "View General Info", &S::onShowGeneralInformation},
        {"DLC", "", &S::onShowDLCInfo},
        {"Level Data", "", &S::createAndAddUnlockInputs},
        {"Boosters & Rewards Data", "", &S::addOrRemoveBoosters},
        {"", "", &S::createAndAddRewardPicker},
        {"Events Data", "", &S::createAndAddEventDebug},
        {"", "", &S::breakdownCompositeEvents},
        {"", "", &S::groupEventsTool},
        {"Race Event Tools", "", &S::createAndAddRaceEventTools},
        {"Cascade Sales Event Tools", "", &S::createAndAddCascadeSalesTools},
        {"Lives Section", "", &S::createAndAddLifeInputs},
        {"", "Stop Infinite Lives", &S::stopInfiniteLives},
        {"Currency Section", "", &S::createAndAddCurrencyTools},
        {"Is Paying User", "", &S::createPayingUserScreenIdentifiersToggle},
        {"Other Settings", "Reset Starter Pack", &S::onResetStarterPack},
        {"", "Reset Daily Bonus", &S::onResetDailyBonus},
        {"", "Reset Free Box", &S::onResetFreeBox},
        {"", "", &S::createAndAddCurrentAdvertisementConfig},
        {"Ad Section", "", &S::createAdvertisementStatusDebug},
        {"", "", &S::createAndAddAdNetworkDebug},
        {"", "", &S::createAndAddInterstitialTools},
        {"Stickers Tools", "", &S::createAndAddStickersTools},
        {"Quests Data", "Wipe Quest Progress", &S::onWipeQuestProgress},
        {"", "Complete Quest", &S::onCompleteQuest},
        {"Vignette", "", &S::createAndAddVignetteInputs},
        {"Narrative", "", &S::createAndAddNarrativeTools},
        {"Diorama", "", &S::onDioramaTools},
        {"Features", "", &S::createLoadingScreenIdentifiersToggle},
        {"", "", &S::createAndAddEHToggle},
        {"", "", &S::createAndAddLostLifeAdToggle},
        {"", "Zivuzodedu Offer", &S::onShowZivuzodeduOffer},
        {"", "", &S::onSubscriptionExpirationOverride},
        {"", "Avatars Tools", &S::onShowAvatarsTools},
        {"Local Notifications Section", "", &S::createAndAddSimpleLocalNotifications},
        {"", "", &S::createAndAddCustomLocalNotifications},
        {"Test Section", "Test Exception", &S::onTestException},
        {"", "Test Non-Fatal Exception", &S::onNonFatalException},
        {"", "", &S::createAndAddShowConfig},
        {"", "Test SIWA", &S::testSIWA},
        {"", "Memory Allocation Tool", &S::onMemoryAllocationTool},
        {"", "Crashlytics Force ANR", &S::onForceANR},
        {"Rating Prompt Conditions", "", &S::createRatingConditionCheck},
    };
    return ENTRIES;
}

void SettingScreen::initialize() {
    setName("SettingScreen");
    scaleStage(STAGE_SCALE);
    // A resize sets the scale again, and leaving the screen puts it back to 1, because the stage
    // is not the screen's own and would stay enlarged.
    on(rt::runtime().stage(), rt::WINDOW_RESIZE, [] { scaleStage(STAGE_SCALE); });
    on(*this, rt::REMOVED_FROM_STAGE, [] { scaleStage(1); });

    _container = &addChild(PlumageUIUtil::scrollContainerWithVerticalLayout());
    _container->setName("settings");
    _container->setOptions({.horizontal = false});
    // This has to come after _container is set, since init() uses it without a check.
    init();
}

void SettingScreen::init() {
    // Without this, a second call would add the whole page again below the first.
    _container->content().removeChildren();
    for (const Entry& entry : page()) {
        if (!entry.header.empty()) _container->content().add<rt::Header>(entry.header);
        // An operation without a label runs here, so whatever it adds lands directly below its
        // header. It may also add nothing, as onSubscriptionExpirationOverride() does when no
        // subscription is active.
        entry.label.empty() ? (this->*entry.callback)() : addButton(entry.label, entry.callback);
    }
    invalidate();
}

void SettingScreen::addButton(std::string_view label, Operation callback) {
    // Each button gets a SettingTool of its own and so a line of its own. The exception that
    // onNonFatalException() throws on purpose comes out of this action into guarded().
    _container->content().add<SettingTool>().createAndAddButton(
        label, guarded([this, callback] { (this->*callback)(); }));
}

void SettingScreen::layout(rt::Size box) {
    stretch(*_container, rt::Rect::of(box));
    for (const auto& entry : _container->content().children()) entry->setWidth(box.width - SCROLL_BAR_ROOM);
}

}  // namespace game
