#pragma once
#include "features/story/model/NarrativeSeason.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// The mark between two episodes.
class NarrativeBarMarkerStoryBeatsElement : public UIBuilderUIElement {
public:
    NarrativeBarMarkerStoryBeatsElement()
        : UIBuilderUIElement("NarrativeBarMarkerStoryBeatsElement",
                             "narrative_bar_marker_story_beats_element", Scaling::ToParent) {}
    void check();

private:
    void bind(rt::Binder&) override;
    void build() override;

    rt::DisplayObject *_on = nullptr, *_off = nullptr;
};

// The reader's progress in a seasonal season, with its last chest at the end.
class NarrativeStoryBeatsBarElement : public UIBuilderUIElement {
public:
    NarrativeStoryBeatsBarElement(SeasonalRef season, rt::Action chestOpens)
        : UIBuilderUIElement("NarrativeStoryBeatsBarElement", "narrative_story_beats_progress_bar_element",
                             Scaling::ToParent),
          _season(std::move(season)), _chestOpens(std::move(chestOpens)) {}

    void init();
    void updateBar();
    double getPercentage() const;  // 0 to 1
    void wiggle();

private:
    void bind(rt::Binder&) override;
    float filledWidth() const;
    void lightMarkers();

    SeasonalRef _season;
    rt::Action _chestOpens;
    std::vector<NarrativeBarMarkerStoryBeatsElement*> _markers;
    rt::DisplayObject *_background = nullptr, *_bar = nullptr, *_arrow = nullptr, *_rewardChest = nullptr;
};

}  // namespace game
