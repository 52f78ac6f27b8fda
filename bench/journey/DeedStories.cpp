// The events that pay for something else than wins: the seasonal story, for its episodes, and the falls,
// whose gifts need but a tap.
#include "Story.h"

#include "features/events/cascade/CascadeSalesPersistence.h"
#include "features/story/Narrative.h"
#include "services/config/BootstrapConfig.h"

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

// It comes round as often as the others, but is read only once, and pays once.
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

// What has a price is the shop's affair.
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

const Kind KINDS[] = {{"SN", followTheReader, watchTheReader, "narrative/lanterns/"},
                      {"falls", followTheFalls, watchTheFalls, "cascade_sale"}};

}  // namespace
}  // namespace journey
