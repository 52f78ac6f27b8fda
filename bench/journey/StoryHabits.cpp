// The traveller goes to the theatre whenever his pearls buy the next part, and buys none with coins.
#include "Traveller.h"

#include "features/story/Narrative.h"
#include "features/story/NarrativeScreen.h"
#include "services/player/User.h"

namespace journey {
namespace {

using namespace game;

SeasonRef unfinishedSeason() {
    for (const SeasonRef& season : Singleton::narrativeManager().getActiveSeasons())
        if (!season->isFinished()) return season;
    return nullptr;
}

int priceOfTheNextPaidPart(const NarrativeSeason& season) {
    for (StoryPosition at; const NarrativeEpisode& episode : season.episodes) {
        for (at.scene = 0; const NarrativeScene& scene : episode.scenes) {
            for (const int part : scene.ctaIndexes) {
                at.part = part;
                if (at > season.position()) return scene.parts[std::size_t(part)].ctaCost;
            }
            ++at.scene;
        }
        ++at.episode;
    }
    return 0;
}

bool watchTheStory(Traveller& player) {
    const auto* page = player.stage().find<NarrativeScreen>(NarrativeScreen::NAME);
    if (!page || !Singleton::narrativeManager().enabled()) return false;
    const SeasonRef season = unfinishedSeason();
    const bool isInvited = Singleton::narrativeManager().shouldForceVignettes();  // by the tutorial
    const int pearls = Singleton::user().getCurrencyBalance("pearls");
    const bool canGoOn = season && (isInvited || priceOfTheNextPaidPart(*season) <= pearls);
    if (!page->isShown()) return canGoOn && player.visit("narrativeTab/button");
    if (!canGoOn) return player.visit("dioramaTab/button");
    return player.visit("nextPaidPart/ctaButton") || player.visit("NarrativeVignettesTVPopup") ||
           player.visit("NarrativeSeasonCoverElement/playButton") ||
           player.visit(std::string("season_").append(season->identity()).append("/seasonButton"));
}

const Habit HABITS[] = {
    {Urge::Visit, watchTheStory},
    {"NarrativeNotEnoughPearlsPopup", [](Traveller& player) { return player.dismiss(); }},
    {"NarrativeNewContentPopup", [](Traveller& player) { return player.dismiss(); }},
    {"NarrativeQuestMainPopup",
     [](Traveller& player) { return player.pressIfReachable("claimButton") || player.dismiss(); }},
};

}  // namespace
}  // namespace journey
