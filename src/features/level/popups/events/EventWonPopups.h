// The popups after a win that counts for an event, on the event's map or on the main map.
#pragma once
#include "features/level/popups/classic/LevelCompletedBasePopup.h"

namespace game {

// The base of the popups here and in PotPopups.h. If the event is gone, the popup shows only what
// LevelCompletedBasePopup shows.
class EventLevelCompletedPopup : public LevelCompletedBasePopup {
protected:
    EventLevelCompletedPopup(LevelResult result, std::string eventId, std::string_view layoutName,
                             rt::Name popupName)
        : LevelCompletedBasePopup(std::move(result), layoutName, popupName), _eventId(std::move(eventId)) {}

    const EventDef* event() const;
    void showKeys(int count);  // shows that many of the images key0 to key2

    std::string _eventId;
};

// One of three frames shows how far the player is on the event's trail.
class MultiImageLevelCompletePopup : public EventLevelCompletedPopup {
public:
    static constexpr rt::Name NAME = "MultiImageLevelCompletePopup";
    MultiImageLevelCompletePopup(LevelResult, std::string eventId);

private:
    void bind(rt::Binder&) override;
    void checkEvents() override;

    std::array<rt::Container*, 3> _frames{};
};

class TvtLevelCompletedPopup : public EventLevelCompletedPopup {
public:
    static constexpr rt::Name NAME = "TvtLevelCompletedPopup";
    explicit TvtLevelCompletedPopup(LevelResult, std::string eventId = {});

private:
    void bind(rt::Binder&) override;
    void checkEvents() override;

    rt::TextField* _points = nullptr;
};

// After a level of the main map: shows the keys that its stars have earned.
class CurrencyKeyEventCompletedPopup : public EventLevelCompletedPopup {
public:
    static constexpr rt::Name NAME = "CurrencyKeyEventCompletedPopup";
    explicit CurrencyKeyEventCompletedPopup(LevelResult, std::string eventId = {},
                                            std::string_view layoutName = {});

private:
    void bind(rt::Binder&) override;
    void init() override;
};

// For a contest: the player's score counts up, a bar fills, and the goals that were reached are paid.
class CollectionEventCompletedPopup : public EventLevelCompletedPopup {
public:
    static constexpr rt::Name NAME = "CollectionEventCompletedPopup";
    // With Exit::Ignored, closing the popup does not continue the game. To open the popup by its name with
    // Exit::Ignored, pass IGNORE_EXIT as PopupContext::subject.
    static constexpr std::string_view IGNORE_EXIT = "ignoreExit";
    enum class Exit { LeadsOn, Ignored };
    CollectionEventCompletedPopup(LevelResult, std::string eventId, Exit = Exit::LeadsOn);

private:
    void bind(rt::Binder&) override;
    void init() override;
    void checkEvents() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void showQuestIcon(const EventDef&);
    void showProgress(const EventDef&);

    rt::DisplayObject *_keyBanner = nullptr, *_collectibleIcon = nullptr, *_collectedBar = nullptr;
    rt::TextField* _collectibleScore = nullptr;
    rt::Container* _progress_bar = nullptr;
};

}  // namespace game
