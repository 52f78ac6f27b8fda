// Tools for live events, the race and the cascade sale.
#include "app/developer/popups/BreakdownCompositeDEVPopup.h"
#include "app/developer/settings/SettingScreen.h"
#include "app/developer/settings/SettingTool.h"
#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/cascade/CascadeSalesConfig.h"
#include "features/events/race/RaceConfig.h"
#include "features/events/race/RaceEventPersistence.h"
#include "features/hub/badges/BadgesOrder.h"
#include "features/pages/MainMapConfigVO.h"
#include "runtime/controls/PickerList.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "ui/developer/GenericTextViewPopup.h"

namespace game {
namespace {

constexpr double DAY = 86'400'000;

EventManager& events() {
    return Singleton::eventManager();
}

std::vector<std::string> sortedIdsOf(const EventList& list) {
    std::vector<std::string> ids;
    for (const EventDef& event : list) ids.push_back(event.id);
    std::ranges::sort(ids);
    return ids;
}

// Returns why home will have no badge for the event when the player returns there, or an empty text if it
// will have one.
std::string whyWithoutABadge(const std::string& id) {
    const EventDef* event = events().getConfiguredEvent(id);
    if (!event) return "Nobody knows it";
    if (Singleton::user().unlockedLevelId() < event->minLevel)
        return "It begins at level " + std::to_string(event->minLevel);
    if (!events().isActive(id)) return "Its pictures are loading, or it is for other players";
    if (std::ranges::count(MainMapConfigVO::get()->badgesOrder, event->type) == 0)
        return "Its type has no badge at home";
    const std::optional<EventDef> shown = BadgesOrder::eventFor(event->type);
    if (!shown) return "It has been completed";
    return shown->id == id ? "" : "Home has one badge for each type, and " + shown->id + " has it";
}

class EventDebug : public SettingTool {
    void build() override {
        SettingTool::build();
        _picker = &createAndAddPicker(sortedIdsOf(events().getDebugEventsList()));
        _picker->setName("event");
        createAndAddButton("Activate Selected Event", [this] { onSetEvent(); });
        newLine();
        createAndAddButton("Wipe All Event Progress", [] { events().wipeAllEventProgress(); });
        newLine();
        createAndAddButton("Deactivate All Events", [] {
            events().deactivateEvents();
            Singleton::localPersist().edit([](LocalData& data) { data.debugEvents = rt::Value::object(); });
        });
        newLine();
        _note = &createAndAddLabel("");
        _note->setName("whetherItHasABadge");
    }

    void onSetEvent() {
        const double now = EventClock::now();
        events().setDebugActiveEvent(
            _picker->selectedItem(),
            rt::Value::object(
                {{"enabled", true}, {"expired", false}, {"startTime", now}, {"endTime", now + DAY}}));
        const std::string why = whyWithoutABadge(_picker->selectedItem());
        _note->setText(why.empty() ? "It has its badge at home" : "No badge at home: " + why);
    }

    rt::PickerList* _picker = nullptr;
    rt::Label* _note = nullptr;
};

class CompositeEvents : public SettingTool {
    void build() override {
        SettingTool::build();
        EventList composites = events().getConfiguredEvents();
        std::erase_if(composites, [](const EventDef& event) { return !event.composite; });
        _picker = &createAndAddPicker(sortedIdsOf(composites));
        _picker->setName("composite");
        createAndAddButton("Breakdown", [this] {
            if (const EventDef* event = events().getConfiguredEvent(_picker->selectedItem()))
                rt::make<BreakdownCompositeDEVPopup>(*event)->addPopUp();
        });
    }

    rt::PickerList* _picker = nullptr;
};

// The players in the current groups of Tug of War and the Showboat, as the server last sent them.
class GroupEvents : public SettingTool {
    using Members = GSUsers (*)(const EventDef&);
    using GroupId = std::string (*)(const EventDef&);

    void build() override {
        SettingTool::build();
        const EventList contests = events().getActiveEvents(
            {.filterCompleted = true,
             .filterTypes = {{EventTypes::EVENT_TYPE_TEAM_VS_TEAM, EventTypes::EVENT_TYPE_HIGH_ROLLERS}}});
        for (const EventDef& event : contests) {
            if (event.expired || !event.versus()) continue;
            if (numChildren() == 0) createAndAddLabel("Events with group tool:");
            newLine();
            createAndAddLabel(event.id);
            addGroup(
                event.tvt ? "Team" : "Group", event.id, [](const EventDef& it) { return it.versus()->users; },
                [](const EventDef& it) { return it.versus()->groupId; });
            if (!event.tvt) continue;
            addGroup(
                "Opponent", event.id, [](const EventDef& it) { return it.tvt->getUsersFromOpponentsId(); },
                [](const EventDef& it) {
                    return it.tvt->opponentsIds.empty() ? "" : it.tvt->opponentsIds.front();
                });
        }
    }

    void addGroup(Text label, const std::string& eventId, Members members, GroupId groupId) {
        createAndAddButton(label, [eventId, members, groupId] {
            const EventDef* event = events().getActiveEventById(eventId);
            if (!event || !event->versus()) return;
            std::string lines;
            for (const GSUserInfo& user : members(*event))
                lines += "Rank: " + std::to_string(user.rank) + ". Id: " + user.id +
                         ". Score: " + std::to_string(user.score()) + ". GroupId: " + groupId(*event) + "\n";
            rt::make<GenericTextViewPopup>(lines)->displayPopUp();
        });
    }
};

class RaceTools : public SettingTool {
    using Instances = std::vector<RaceEventInstanceVO>;

    void build() override {
        SettingTool::build();
        createAndAddButton("Activate Race Event", [] {
            RaceEventLiveConfigVO::edit([now = EventClock::now()](Instances& instances) {
                if (instances.empty()) return;
                instances.front().startTime = now;
                instances.front().endTime = now + DAY;
            });
        });
        newLine();
        createAndAddButton("Deactivate Race Event", [] {
            RaceEventLiveConfigVO::edit([now = EventClock::now()](Instances& instances) {
                for (RaceEventInstanceVO& instance : instances) instance.endTime = now;
            });
            RaceEventPersistence::getInstance().clearRaceEvent();
        });
        newLine();
        createAndAddLabel("Race Event FTUE Shown: ");
        createAndAddToggleSwitch(RaceEventPersistence::getInstance().getTutorialSeen(), [](bool) {
            RaceEventPersistence& race = RaceEventPersistence::getInstance();
            race.setTutorialSeen(!race.getTutorialSeen());
        });
    }
};

class CascadeTools : public SettingTool {
    void build() override {
        SettingTool::build();
        createAndAddButton("Activate Cascade Sales", &CascadeSalesInstances::activate);
        newLine();
        createAndAddButton("Deactivate Cascade Sales", &CascadeSalesInstances::deactivate);
    }
};

}  // namespace

void SettingScreen::createAndAddEventDebug() {
    addTool<EventDebug>();
}

void SettingScreen::breakdownCompositeEvents() {
    addTool<CompositeEvents>();
}

void SettingScreen::groupEventsTool() {
    addTool<GroupEvents>();
}

void SettingScreen::createAndAddRaceEventTools() {
    addTool<RaceTools>();
}

void SettingScreen::createAndAddCascadeSalesTools() {
    addTool<CascadeTools>();
}

}  // namespace game
