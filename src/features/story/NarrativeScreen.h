#pragma once
#include "features/pages/IMainMapScreen.h"
#include "features/story/model/NarrativeSeason.h"

namespace game {

class NarrativeSeasonCoverElement;
class NarrativeSeasonScreen;
class NarrativeVignettes;
class NarrativeVignettesTVPopup;

// The hub's story page. It shows the list of seasons, then the cover of one season, then the story player.
class NarrativeScreen : public IMainMapScreen {
public:
    static constexpr rt::Name NAME = "NarrativeScreen";
    NarrativeScreen() : IMainMapScreen(NAME, "narrative_screen") {}

    std::vector<std::string> assetsToLoad() override;
    void init() override;
    rt::Ref<rt::DisplayObject> getBackground(float width, float height) override;
    void postInit(MainMapTopElement&, MainMapBottomElement&) override;
    void windowResized() override;
    void enabled(bool isThePageShown) override;
    std::string_view getScreenId() const override;
    bool hasSubScreenOpen() const override { return _cover || _player; }

    bool isShown() const { return _shown; }
    bool isScreenActive() const { return _screenActive; }  // the last scroll ended on this page
    float getTopBoundPosition() const;
    float getBottomBoundPosition() const;
    float narrativeScreenParentHeight() const { return _parentSize.height; }

    // Opens the cover once its picture is loaded. A later request replaces an earlier one. A season that is
    // being played gets no cover.
    enum class Entrance { AtOnce, Sliding };
    void openCover(SeasonRef, Entrance);
    void play(SeasonRef);
    void addPlayer(NarrativeVignettesTVPopup&);

private:
    void bind(rt::Binder&) override;
    void addCover(NarrativeSeasonCoverElement&);
    void animateCover(NarrativeSeasonCoverElement&);
    void initSeason();
    void fitPlayer();
    void showSeasons(bool shown);

    std::vector<std::string> picturesOfTheStory() const;
    bool checkLoadedAssets() const;
    void loadNarrativeAssets(rt::Action onLoadComplete);

    MainMapTopElement* _topHud = nullptr;
    MainMapBottomElement* _bottomHud = nullptr;
    NarrativeSeasonScreen* _seasonScreen = nullptr;
    rt::Weak<NarrativeSeasonCoverElement> _cover;
    rt::Ref<NarrativeVignettes> _viewing;  // loads the pictures of `_player`, opens it, and turns its pages
    rt::Weak<NarrativeVignettesTVPopup> _player;
    rt::Size _parentSize;
    bool _shown = false, _screenActive = false, _coverIsComing = false;
    rt::Scope _pendingCover{*this};

    rt::DisplayObject *_popupPosition = nullptr, *_overlay = nullptr, *_overlay2 = nullptr;
};

}  // namespace game
