#pragma once
#include "features/story/model/NarrativeSeason.h"
#include "runtime/core/Object.h"

namespace game {

class NarrativeManager;
class NarrativeScreen;
class NarrativeVignettesTVPopup;

// One viewing of one season: turns its pages, pays for its paid parts, and opens the story player.
// The reader's position belongs to the season; NarrativeVignettesTVPopup decides when it is saved.
class NarrativeVignettes : public rt::Object {
public:
    NarrativeVignettes(SeasonRef, NarrativeScreen*);

    void updateNarrativeData(SeasonRef);
    NarrativeManager& manager() const;  // the manager for this kind of season
    const SeasonRef& season() const { return _season; }
    NarrativeSeason& narrativeSeason() const { return *_season; }
    NarrativeEpisode& narrativeEpisode() const { return *_season->currentEpisode(); }
    NarrativeScene& narrativeScene() const { return *narrativeEpisode().currentScene(); }
    const NarrativePart& narrativePart() const { return *narrativeScene().currentPart(); }

    bool nextPart();  // false at the season's end, or if the next episode is not released
    const NarrativeScene& sceneToCome() const;  // the scene of the next part
    bool isPartCTA() const { return narrativePart().is_cta; }
    bool isNextPartCTA() const;

    int balance() const;                       // pearls, or the season's tokens
    [[nodiscard]] bool purchaseCTA(int cost);  // if the balance is too low, opens a popup and returns false

    void showPopup();  // opens the story player once its pictures are loaded

private:
    struct Currency {
        std::string type, variant;
    };

    void build() override;
    Currency currency() const;
    void loadCharactersAssetsOnDemand();
    void vignetteAssetsLoaded();

    SeasonRef _season;
    rt::Weak<NarrativeScreen> _page;
    rt::Weak<NarrativeVignettesTVPopup> _player;
};

}  // namespace game
