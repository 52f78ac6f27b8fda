#include "features/story/popups/NarrativeNotices.h"

#include "features/loading/LoadingPopup.h"
#include "features/pages/MainMapConfigVO.h"
#include "features/story/NarrativeManager.h"
#include "features/story/model/NarrativeConfigVO.h"
#include "services/GameConfig.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/StoryNotifications.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

using namespace NotificationType;

template <class Popup> rt::Ref<BaseUIBuilderPopup> makePopup(const PopupContext&) {
    return rt::make<Popup>();
}

const PopupClasses::Entry ENTRIES[] = {{NarrativeFTUEPopup::NAME, makePopup<NarrativeFTUEPopup>},
                                       {NarrativeLoadingPopup::NAME, makePopup<NarrativeLoadingPopup>},
                                       {NarrativeNewContentPopup::NAME, makePopup<NarrativeNewContentPopup>}};

void trackHelp(int step, const char* what) {
    Singleton::trackingManager().gameTutorialstep(step, TutorialStep{step, "FTUENarrative", what});
}

}  // namespace

void NarrativeFTUEPopup::init() {
    StoryPopup::init();
    buttonEvent("buttonNext", [this] { closePopUp(); });
    trackHelp(0, "show");
    on(*this, CLOSE_POPUP, [] {
        bus().send(NARRATIVE_FTUE_CLOSE_POPUP);
        trackHelp(1, "complete");
    });
}

void NarrativeLoadingPopup::init() {
    StoryPopup::init();
    leaveOnceLoaded(*this, scope());
}

void NarrativeNewContentPopup::init() {
    StoryPopup::init();
    const rt::Value keys = NarrativeSettings::get().newContent;
    for (const char* field : {"title", "description"})
        if (!keys[field].text().empty())
            part<rt::TextField>(*_sprite, field).setText(localized(keys[field].text()));
    buttonEvent("exitBtn", [this] { closePopUp(); });
    buttonEvent("okBtn", [this] {
        bus().send(CHANGE_CURRENT_SCREEN, std::string(MainMapScreenTypes::NARRATIVE_SCREEN));
        closePopUp();
    });
}

void NarrativeNewContentPopup::onExitCallback() {
    Singleton::narrativeManager().noteNewContentAsSeen();
    StoryPopup::onExitCallback();
}

void NarrativeEpisodeLockedPopup::init() {
    StoryPopup::init();
    for (const char* button : {"closeBtn", "okBtn"}) buttonEvent(button, [this] { closePopUp(); });
}

}  // namespace game
