// The events that pay for something other than a win: for reading an episode, taking a free gift, opening the
// day's letter, filling the jar, or paying coal for a box.
#include "Story.h"

#include "features/events/EventManager.h"
#include "features/events/cascade/CascadeSalesPersistence.h"
#include "features/story/Narrative.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/User.h"

namespace journey {
namespace {

using namespace game;
using rt::Value;
using server::Calendar::Event;

// ---- the seasonal story ----

void watchTheReader(const Event&, Seen& seen) {
    for (const SeasonalRef& season : Singleton::seasonalNarrativeManager().seasonalSeasons())
        for (int index = 0; const NarrativeEpisode& episode : season->episodes)
            if (const int at = season->position().episode;
                index++ < at || (index == at + 1 && episode.isComplete()))
                seen.note("episode " + std::to_string(episode.id) + " was read", rt::now());
}

// The seasonal story returns as often as other events, but is read and paid only once.
void followTheReader(Story& story) {
    const Value season = BootstrapConfig::getConfig("SeasonalNarrativeConfig")["seasons"][0];
    const std::string key = "narrative/" + season["prefix"].toString() + "/";
    const auto promise = [&](const std::string& goal, const std::string& deed, const Moment& moment,
                             const Value& prize) {
        story.promise(key + goal, deed, moment, prize, moment.isCertain && story.isOver());
        story.promises.back().event = key;
    };
    std::size_t read = 0;
    for (const Value& episode : season["episodes"].elements())
        for (const Deed& deed : story.seen.deeds)
            if (deed.name == "episode " + episode["id"].toString() + " was read") {
                promise(episode["id"].toString(), deed.name, deed, episode["rewards"]);
                ++read;
            }
    if (read == season["episodes"].size())
        promise("final", "all was read", story.seen.deeds.back(), season["finalRewards"]);
}

// ---- the falls ----

void watchTheFalls(const Event& event, Seen& seen) {
    const auto& progress = CascadeSalesPersistence::getInstance();
    const Value& run = event.row["config"]["CascadeSalesLiveConfig"]["instances"][0];
    if (progress.getEventId() != run["id"].toInt()) return;
    for (int taken = 0; taken < progress.getCurrentSale(); ++taken)
        seen.note(std::to_string(taken), rt::now());
}

// Only free gifts count as prizes; bundles with a price are purchases.
void followTheFalls(Story& story) {
    const Value sales = BootstrapConfig::getConfig("CascadeSalesLiveConfig")["instances"][0]["sales"];
    const Value offers = BootstrapConfig::getConfig("CascadeSalesStoreConfig");
    for (const Deed& deed : story.seen.deeds) {
        const Value& offer = offers[sales[Value(deed.name).toInt()].text()];
        if (!offer.has("pricePerUnit"))
            story.promise("cascade_sale", "gift " + deed.name + " was taken", deed, offer["objects"],
                          deed.isCertain);
    }
}

// ---- the jar and the post ----

void watchTheJar(const Event& event, Seen& seen) {
    const EventDef* jar = Singleton::eventManager().getEvent(event.id);
    if (!jar) return;  // the game does not know the event yet
    for (const EventGoalDef& goal : jar->getGoals())
        if (jar->progress().count >= goal.amount) seen.note(goal.id, rt::now());
}

void watchThePost(const Event& event, Seen& seen) {
    for (const std::string& day : UserEventProgressVO::of(event.id).claimedGoals) seen.note(day, rt::now());
}

void promiseGoals(Story& story, const Value& goals, const char* deed) {
    for (const Value& goal : goals.elements())
        for (const Deed& seen : story.seen.deeds)
            if (seen.name == goal["id"].text())
                story.promise(goal["id"], seen.name + deed, seen, goal["rewards"], seen.isCertain);
}

void followTheJar(Story& story) {
    promiseGoals(story, story.written["minimap"]["goals"], " was full");
}

void followThePost(Story& story) {
    promiseGoals(story, story.event.row["entry"]["login"]["goals"], " was opened");
}

// ---- the catch ----

void watchTheCatch(const Event& event, Seen& seen) {
    const int price = event.row["entry"]["mysterybox"]["boxStoreObject"]["price_per_unit"].toInt();
    const int coal = Singleton::user().getCurrencyBalance("coal");
    if (std::exchange(seen.coal, coal) - coal == price)
        seen.note("box " + std::to_string(seen.deeds.size() + 1), rt::now());
}

void followTheCatch(Story& story) {
    const Value prize = Value::object({{"name", Promises::WHATEVER_IS_IN_IT}, {"amount", 1}});
    for (const Deed& deed : story.seen.deeds)
        story.promise(Promises::BOX_OF_THE_CATCH, deed.name + " was bought", deed, Value::array({prize}),
                      deed.isCertain);
}

const Kind KINDS[] = {{"SN", followTheReader, watchTheReader, "narrative/lanterns/"},
                      {"falls", followTheFalls, watchTheFalls, "cascade_sale"},
                      {"CPE", followTheJar, watchTheJar},
                      {"LIE", followThePost, watchThePost},
                      {"MBE", followTheCatch, watchTheCatch, Promises::BOX_OF_THE_CATCH}};

}  // namespace
}  // namespace journey
