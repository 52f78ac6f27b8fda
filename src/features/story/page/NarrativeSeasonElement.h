#pragma once
#include "features/story/NarrativeScreen.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// A season's card in a list of the story page.
class NarrativeSeasonElement : public UIBuilderUIElement {
public:
    NarrativeSeasonElement(SeasonRef season, NarrativeScreen& page, SeasonRef previous = nullptr,
                           std::string_view layoutName = "narrative_season_element")
        : UIBuilderUIElement("NarrativeSeasonElement", layoutName, Scaling::ToParent),
          _season(std::move(season)), _previous(std::move(previous)), _page(page) {}

    const NarrativeSeason& narrativeSeason() const { return *_season; }
    void changeState(std::string_view state);
    void onSeasonButton();  // acts like a tap on the card
    void forceCover() { open(NarrativeScreen::Entrance::AtOnce); }

protected:
    void bind(rt::Binder&) override;
    void build() override;
    virtual void init();
    virtual std::string thumbnail() const;

    rt::TextField *_title = nullptr, *_subText = nullptr;

private:
    void open(NarrativeScreen::Entrance);

    SeasonRef _season, _previous;
    NarrativeScreen& _page;
    ContainerButton* _seasonButton = nullptr;
    rt::Image* _thumbnail = nullptr;
    rt::DisplayObject *_blockedState = nullptr, *_inProgressState = nullptr, *_completedState = nullptr;
};

class NarrativeSeasonalSeasonElement : public NarrativeSeasonElement {
public:
    NarrativeSeasonalSeasonElement(SeasonRef season, NarrativeScreen& page, SeasonRef previous)
        : NarrativeSeasonElement(std::move(season), page, std::move(previous),
                                 "narrative_season_special_element") {}

private:
    std::string thumbnail() const override { return narrativeSeason().thumbnail(); }
};

// The card of the first season that is not released yet.
class NarrativeSeasonFakeElement : public NarrativeSeasonElement {
public:
    using NarrativeSeasonElement::NarrativeSeasonElement;

private:
    void init() override;
};

}  // namespace game
