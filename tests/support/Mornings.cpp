/*
 * Plays a player's life day by day and records what each morning offers, so that two lives with
 * different nights can be compared. live() alternates getUp, which closes popups, looks round and
 * wins a level, with sleep, which takes the clock to the next morning in the chosen way. All finds
 * go into one Stay, whose last set belongs to the current morning. differences() then lists what
 * only one of two stays contains.
 */
#include "support/Mornings.h"

#include "features/events/EventManager.h"
#include "features/events/cascade/CascadeSalesSetup.h"
#include "features/events/race/RaceEventSetup.h"
#include "features/hub/badges/EventBaseBadge.h"
#include "features/pages/MainMapConfigVO.h"
#include "features/promotions/CRMManager.h"
#include "features/quests/GenericQuestManager.h"
#include "services/bus/NotificationType.h"
#include "support/Player.h"
#include "support/Quests.h"
#include "support/TestServer.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

#include <gtest/gtest.h>

namespace test {
namespace {

using namespace game;

constexpr rt::Milliseconds HOUR = 3'600'000, DAY = 24 * HOUR;
constexpr const char* THE_WHEEL = "today's wheel";
// Popups named here are recorded for the whole stay rather than for a day. Others are closed
// without a record, apart from campaigns and the wheel.
constexpr std::string_view TOLD_ONCE[] = {"CascadeSalesMainPopupHM", "EventEndRewardsPopup",
                                          "NarrativeSeasonalStartPopup", "race_event_intro_popup"};
constexpr rt::Milliseconds FIRST_MIDNIGHT = 1'798'416'000'000;  // 28 December 2026, when the calendar begins

// Sets the machine's time zone, since each day of the server's calendar begins at the machine's midnight.
class TimeZone {
public:
    explicit TimeZone(int utcOffsetMinutes) {
        // The sign is written separately, so the hours and minutes must both come from the
        // absolute value: an offset of 330 gives "HERE-5:30", and -300 gives "HERE+5:0".
        const int minutes = std::abs(utcOffsetMinutes);
        const std::string sign = utcOffsetMinutes < 0 ? "+" : "-";  // TZ has the opposite sign
        set("HERE" + sign + std::to_string(minutes / 60) + ":" + std::to_string(minutes % 60));
    }
    TimeZone(const TimeZone&) = delete;
    ~TimeZone() { _before ? set(*_before) : void(unsetenv("TZ")), tzset(); }

private:
    static void set(const std::string& zone) {
        setenv("TZ", zone.c_str(), 1);
        tzset();
    }

    // Initialised before the constructor's body changes TZ, and kept as a copy, since setenv may
    // invalidate the pointer from getenv.
    const std::optional<std::string> _before =
        std::getenv("TZ") ? std::optional<std::string>(std::getenv("TZ")) : std::nullopt;
};

class EarlyRiser : public Player {
public:
    // The clock starts at six in the morning by the player's own time: with an offset of 330
    // minutes that is 0:30 UTC. The first morning is two hours later, at eight.
    explicit EarlyRiser(const Mornings& life)
        : Player({.ground = {.now = FIRST_MIDNIGHT + 6 * HOUR - life.utcOffsetMinutes * 60'000,
                             .utcOffsetMinutes = life.utcOffsetMinutes,
                             .live = true}}),
          _morning(runtime().time().now() + 2 * HOUR) {
        server().content("calendarSettings", R"({"isInLocalTime": true})");
        server().offerCampaigns();
        toHub(life.level);
        startTheFirstQuests();
        restart(double(_morning - rt::now()) / 1000);  // the first start had to load the calendar
        pressPlay();
    }

    void getUp() {
        // The new set must exist before closeWhatComes, which records the wheel in the last one.
        std::set<std::string>& finds = stay.mornings.emplace_back();
        closeWhatComes();
        lookRound(finds);
        winALevel(finds);
    }

    void sleep(Night night) {
        // Counts from the previous morning, not from now, so each day begins at eight however long
        // the play took. After ten minutes of play, 23 hours and 50 minutes are left.
        _morning += DAY;
        const auto left = [this] { return double(_morning - rt::now()) / 1000; };
        if (night == Night::Closed) {
            restart(left());
            return pressPlay();
        }
        // The popup stays open all night, and the next closeWhatComes closes it. A page, in
        // contrast, is left at the end of this method, since the morning's checks expect home.
        if (night == Night::InAPopup) bus().send(NotificationType::DISPLAY_SETTINGS_SLIDEOUT);
        if (night == Night::OnAPage)
            bus().send(NotificationType::CHANGE_CURRENT_SCREEN,
                       std::string(MainMapScreenTypes::STORE_SCREEN));
        wait(1);
        if (night == Night::Minimised) {
            runtime().enterBackground();
            // The night passes in a single step while the game is in the background, unlike the
            // other open nights, which run frame by frame.
            runtime().step(left());
            runtime().enterForeground();
        }
        // The last frame is shortened to end on the morning: 150 seconds become frames of 60, 60
        // and 30.
        constexpr double A_LONG_FRAME = 60;
        while (left() > 0) runtime().step(std::min(left(), A_LONG_FRAME));
        if (night == Night::OnAPage)
            bus().send(NotificationType::CHANGE_CURRENT_SCREEN,
                       std::string(MainMapScreenTypes::DIORAMA_SCREEN));
    }

    Stay stay;

private:
    void closeWhatComes() {
        CRMManager& campaigns = Singleton::crmManager();
        // Ends only after ten quiet looks in a row, half a second apart, because a popup may
        // follow another after a pause. Any popup or campaign starts the count again.
        for (int quiet = 0; quiet < 10; wait(0.5)) {
            BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
            // A popup that is still opening or closing also counts as not quiet, but it is left
            // alone until its state is Open.
            quiet = popup || campaigns.hasPopup() ? 0 : quiet + 1;
            if (campaigns.hasPopup()) {
                stay.popups.insert("a campaign");
                campaigns.pressBackKey();
            } else if (popup && popup->state() == BaseUIBuilderPopup::State::Open) {
                if (std::ranges::count(TOLD_ONCE, popup->name())) stay.popups.insert(popup->name());
                const bool isTheWheel = popup->name() == "DailyWheelPopup";
                // The insertion succeeds once each morning, so the wheel is spun once and just
                // closed if it comes again. The reward that follows is closed in a later round of
                // the loop.
                if (isTheWheel && stay.mornings.back().insert(THE_WHEEL).second) {
                    tap("spinButton");
                    waitToSee("RewardPopup");
                } else {
                    popup->onExit();
                }
            }
        }
    }

    void lookRound(std::set<std::string>& finds) {
        wait(2);  // an event's badge comes only after the previous event's result was closed
        for (const EventDef& event : Singleton::eventManager().getActiveEvents())
            finds.insert("event " + event.id);
        if (RaceEventSetup::isActiveAndLoaded())
            finds.insert("regatta " + std::to_string(RaceEventPersistence::getInstance().getRaceEventId()));
        if (CascadeSalesSetup::isActiveAndLoaded()) finds.insert("the falls");
        // Gives an expired quest log up to ten seconds to be renewed before the quests count as
        // not found.
        if (waitUntil([] { return !Singleton::questManager().questLog().isLogExpired(); }, 10))
            finds.insert("quests");
        // The wheel's badge is recorded under the same text as its popup, so a player who has spun
        // the wheel and one who only sees its badge have the same find.
        walk(stage(), [&](rt::DisplayObject& object, int) {
            const auto* badge = dynamic_cast<IBadge*>(&object);
            const auto* event = dynamic_cast<EventBaseBadge*>(&object);
            // The badge stays until the event's result was shown.
            const bool isOver = event && event->getTimeLeft() <= 0;
            if (badge && badge->getId() == BadgesTypes::BADGE_TYPE_DAILY_WHEEL)
                finds.insert(THE_WHEEL);
            else if (badge && !isOver)
                finds.insert("badge " + std::string(badge->getId()));
        });
    }

    // The saved progress in an event, without the members that only remember what was last shown or played.
    static rt::Value reachedIn(const std::string& eventId) {
        const rt::Value progress = UserEventProgressVO::of(eventId).toJSONObject();
        rt::Value reached = rt::Value::object();
        for (const auto& [key, value] : progress.members())
            if (!key.starts_with("previous") && !key.starts_with("last")) reached.set(key, value);
        return reached;
    }

    // Compares the saved progress of each running event before and after one win, and records the
    // events that changed.
    void winALevel(std::set<std::string>& finds) {
        std::map<std::string, rt::Value> before;
        for (const EventDef& event : Singleton::eventManager().getActiveEvents())
            if (!event.fakePvp) before[event.id] = reachedIn(event.id);  // a contest's points are luck
        enterFromTheHub();
        for (int move = 0; move < 3; ++move) swipeOnce();  // for events that collect pieces
        winWithTheFirstMove();
        // Runs again and again until home shows. waitFor with zero does not wait, so each round
        // taps whichever of these buttons is there and goes on.
        const auto isHome = [this] {
            for (const char* way : {"HardLevelSpinner/spinButton", "RewardPopup/playButton",
                                    "CollectorWinPopup/button_next", "PostGameRevampPopup/buttonMap"})
                if (waitFor(way, 0)) tap(way);
            return shows("MainMapHUD");
        };
        // A failure leaves this method at once, and live() then stops before the next day.
        ASSERT_TRUE(waitUntil(isHome, 120)) << tree();
        closeWhatComes();
        for (const auto& [id, reached] : before)
            if (reachedIn(id) != reached) finds.insert("a win for " + id);
    }

    rt::Milliseconds _morning;
};

}  // namespace

Stay live(const Mornings& life, const std::vector<Night>& nights) {
    // Declared before the player, so the zone is set before the game starts and restored only
    // after the player is gone.
    const TimeZone town(life.utcOffsetMinutes);
    EarlyRiser player(life);
    player.getUp();
    for (int day = 1; day < life.days && !testing::Test::HasFailure(); ++day) {
        // The nights repeat in order: with two nights and four days, the three nights are the
        // first, the second and the first again. `nights` must not be empty if there is more than
        // one day.
        player.sleep(nights[std::size_t(day - 1) % nights.size()]);
        player.getUp();
    }
    return player.stay;
}

std::vector<std::string> differences(const Stay& afresh, const Stay& open) {
    std::vector<std::string> lines;
    // The first argument is the standard: what only it has is missing, and what only the other has
    // is too much.
    const auto compare = [&lines](const auto& one, const auto& other, const std::string& when) {
        for (const std::string& find : one)
            if (!other.contains(find)) lines.push_back(when + ", missing: " + find);
        for (const std::string& find : other)
            if (!one.contains(find)) lines.push_back(when + ", too much: " + find);
    };
    // A stay that stopped early has fewer mornings, so only the days that both have are compared.
    for (std::size_t day = 0; day < std::min(afresh.mornings.size(), open.mornings.size()); ++day)
        compare(afresh.mornings[day], open.mornings[day], "day " + std::to_string(day + 1));
    compare(afresh.popups, open.popups, "among the popups");
    return lines;
}

}  // namespace test
