#pragma once
#include "features/story/model/NarrativeSeason.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

class NarrativeScreen;

// A season's poster, with the button that starts the story player. From the moment a poster slides in until
// it leaves, the hub's pages cannot be turned.
class NarrativeSeasonCoverElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "NarrativeSeasonCoverElement";
    NarrativeSeasonCoverElement(SeasonRef season, NarrativeScreen& page)  // the cover is a child of that page
        : UIBuilderUIElement(NAME, "narrative_season_cover_popup", Scaling::ToParent),
          _season(std::move(season)), _page(page) {}

    void init(rt::DisplayObject& overlay);
    void enterAnimation();
    void exitAnimation();
    void onExit() { exitAnimation(); }
    void exitComplete();  // removes the cover and the page's dimming at once

private:
    void bind(rt::Binder&) override;
    void listen();
    void showButtons();
    bool canBePlayed() const;
    void play();
    void unblock();

    SeasonRef _season;
    NarrativeScreen& _page;
    rt::DisplayObject* _overlay = nullptr;
    bool _blocking = false, _leaving = false;

    rt::DisplayObject *_imagePlaceHolder = nullptr, *_doubleButtonContainer = nullptr;
    rt::Container* _simpleButtonContainer = nullptr;
    rt::TextField *_title = nullptr, *_body = nullptr;
    ContainerButton *_playButton = nullptr, *_exitButton = nullptr;
};

}  // namespace game
