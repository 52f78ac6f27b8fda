// Popups that only inform the player about the story.
#pragma once
#include "features/story/popups/StoryPopup.h"

namespace game {

// Explains how the story works.
class NarrativeFTUEPopup : public StoryPopup {
public:
    static constexpr rt::Name NAME = "NarrativeFTUEPopup";
    NarrativeFTUEPopup() : StoryPopup(NAME, "narrative_FTUE", BackKey::Closes) {}

private:
    void init() override;
};

// Stays open until "hideLoadingPopup" is sent, but at most 30 seconds.
class NarrativeLoadingPopup : public StoryPopup {
public:
    static constexpr rt::Name NAME = "NarrativeLoadingPopup";
    NarrativeLoadingPopup() : StoryPopup(NAME, "narrative_loading_popup") {}

private:
    void init() override;
};

// Announces new episodes, once for each version of the game.
class NarrativeNewContentPopup : public StoryPopup {
public:
    static constexpr rt::Name NAME = "NarrativeNewContentPopup";
    NarrativeNewContentPopup() : StoryPopup(NAME, "narrative_new_episode", BackKey::Closes) {}

private:
    void init() override;
    void onExitCallback() override;
};

class NarrativeEpisodeLockedPopup : public StoryPopup {
public:
    static constexpr rt::Name NAME = "NarrativeEpisodeLockedPopup";
    NarrativeEpisodeLockedPopup() : StoryPopup(NAME, "narrative_eoc_popup") {}

private:
    void init() override;
};

}  // namespace game
