// The traveller goes to the theatre whenever there are enough pearls or tokens for the next part, and never
// pays for a part with coins.
#include "Traveller.h"

#include "features/story/Narrative.h"
#include "features/story/NarrativePersistence.h"
#include "features/story/NarrativeScreen.h"
#include "features/story/seasonal/NarrativeQuestManager.h"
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

// The seasonal story comes first, because it will end.
SeasonRef seasonToWatch() {
    const SeasonalNarrativeManager& specials = Singleton::seasonalNarrativeManager();
    if (const SeasonRef special = specials.currentSeason();
        special && !special->isFinished() &&
        priceOfTheNextPaidPart(*special) <= specials.getSeasonalTokensAmount())
        return special;
    const SeasonRef season = unfinishedSeason();
    // True if a tutorial asks for a visit.
    const bool isInvited = Singleton::narrativeManager().shouldForceVignettes();
    const int pearls = Singleton::user().getCurrencyBalance("pearls");
    return season && (isInvited || priceOfTheNextPaidPart(*season) <= pearls) ? season : nullptr;
}

bool watchTheStory(Traveller& player) {
    const auto* page = player.stage().find<NarrativeScreen>(NarrativeScreen::NAME);
    if (!page || !Singleton::narrativeManager().enabled()) return false;
    const SeasonRef season = seasonToWatch();
    if (!page->isShown()) return season && player.visit("narrativeTab/button");
    if (!season) return player.visit("dioramaTab/button");

    const std::string& kind = Singleton::narrativeManager().narrativePersistence().lastSeasonOpened();
    if (page->hasSubScreenOpen() && (kind == NarrativePersistence::SEASONAL) != season->isSeasonal()) {
        player.press(rt::Key::Back);
        return true;
    }
    return player.visit("nextPaidPart/ctaButton") || player.visit("NarrativeVignettesTVPopup") ||
           player.visit("NarrativeSeasonCoverElement/playButton") ||
           player.visit(std::string("season_").append(season->identity()).append("/seasonButton")) ||
           player.visit(season->isSeasonal() ? "specialButton" : "normalButton");
}

bool claimSideQuests(Traveller& player) {
    for (const std::string_view difficulty : NarrativeQuestManager::DIFFICULTIES)
        if (Singleton::seasonalNarrativeManager().questManager().isClaimable(difficulty))
            return player.pressIfReachable(std::string("quest").append(difficulty).append("/claimButton"));
    return player.dismiss();
}

bool dismiss(Traveller& player) {
    return player.dismiss();
}

const Habit HABITS[] = {
    {Urge::Visit, watchTheStory},
    {"NarrativeNotEnoughPearlsPopup", dismiss},
    {"NarrativeNotEnoughSeasonalTokensPopup", dismiss},
    {"NarrativeNewContentPopup", dismiss},
    {"NarrativeQuestMainPopup", claimSideQuests},
};

}  // namespace
}  // namespace journey
