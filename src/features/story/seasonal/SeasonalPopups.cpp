// The popups that introduce a season of the seasonal story, and the one for a player with too few tokens.
#include "features/story/Narrative.h"
#include "features/story/popups/StoryPopup.h"
#include "services/bus/StoryNotifications.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

constexpr std::string_view HUB = "NarrativeQuestMainPopup";

bool isIntroduced() {
    return Singleton::seasonalNarrativeManager().isFTUEShown();
}

// Explains the seasonal story. When it is closed for the first time, it opens the season's main popup.
class NarrativeSeasonalFTUEPopup : public SeasonalPopup {
public:
    static constexpr rt::Name NAME = "NarrativeSeasonalFTUEPopup";
    NarrativeSeasonalFTUEPopup() : SeasonalPopup(NAME, "narrative_seasonal_FTUE") {}

private:
    void init() override {
        SeasonalPopup::init();
        part<rt::TextField>(*_sprite, "title").setText(localized(season().titleKey()));
        showSkinned(part<rt::Image>(*_sprite, "narrativeTokens"), "narrative_tokens_");
        showOnlySkin(part<rt::Container>(*_sprite, "bibboHeader"), "Bibbo_");
        buttonEvent("buttonNext", [this] { closePopUp(); });
        on(*this, CLOSE_POPUP, [] {
            if (isIntroduced()) return;
            bus().send(NotificationType::NARRATIVE_SEASONAL_FTUE_CLOSE_POPUP);
            if (!FLPopUpManager::hasPopupInQueue(rt::Name::of(HUB))) NamedPopups::queueFirst(HUB);
        });
    }
};

class NarrativeSeasonalStartPopup : public SeasonalPopup {
public:
    static constexpr rt::Name NAME = "NarrativeSeasonalStartPopup";
    NarrativeSeasonalStartPopup() : SeasonalPopup(NAME, "narrative_seasonal_start_popup") {}

private:
    void init() override {
        SeasonalPopup::init();
        countDownIn(part<rt::TextField>(*_sprite, "time"));
        part<rt::TextField>(*_sprite, "title").setText(localized(season().titleKey()));
        for (const char* tokens : {"narrativeTokensLeft", "narrativeTokensRight"})
            showSkinned(part<rt::Image>(*_sprite, tokens), "narrative_tokens_x2_");
        showOnlySkin(part<rt::Container>(*_sprite, "bibboContainer"), "");
        buttonEvent("exitButton", [this] { closePopUp(); });
        buttonEvent("playButton", [this] {
            NamedPopups::queueFirst(isIntroduced() ? HUB
                                                   : std::string_view(NarrativeSeasonalFTUEPopup::NAME));
            closePopUp();
        });
    }
};

class NarrativeNotEnoughSeasonalTokensPopup : public SeasonalPopup {
public:
    static constexpr rt::Name NAME = "NarrativeNotEnoughSeasonalTokensPopup";
    NarrativeNotEnoughSeasonalTokensPopup() : SeasonalPopup(NAME, "narrative_not_enough_tokens") {}

private:
    void init() override {
        SeasonalPopup::init();
        for (const char* token : {"token0", "token1", "token2", "token3", "token4", "token5"})
            showSkinned(part<rt::Image>(*_sprite, token), "token_");
        buttonEvent("nextButton", goAndPlay);
        buttonEvent("exitButton", [this] { closePopUp(); });
    }
};

template <class Popup> PopupClasses::Entry entryOf() {
    return {Popup::NAME, [](const PopupContext&) { return rt::make<Popup>(); }};
}

const PopupClasses::Entry ENTRIES[] = {entryOf<NarrativeSeasonalFTUEPopup>(),
                                       entryOf<NarrativeSeasonalStartPopup>(),
                                       entryOf<NarrativeNotEnoughSeasonalTokensPopup>()};

}  // namespace
}  // namespace game
