#include "features/story/popups/StoryPopup.h"

#include "features/events/EventManager.h"
#include "features/level/StartGameDef.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/story/Narrative.h"
#include "features/story/StoryAssets.h"
#include "services/player/ServerTimeManager.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {

void StoryPopup::init() {
    StoryAssets::need(StoryAssets::THEATRE);
    UIBuilderPopup::init();
}

void StoryPopup::goAndPlay() {
    FLPopUpManager::closeAllPopUps();
    User& user = Singleton::user();
    if (const EventDef* beyond = Singleton::eventManager().eventBeyondTheMap())
        return Singleton::popupFlowManager().eventPlayPopup(*beyond);
    user.setCurrentLevelId(user.unlockedLevelId());
    user.setCurrentMapLevel(user.unlockedLevelId());
    bus().send(NotificationType::REQUEST_START_GAME, {});
}

void SeasonalPopup::displayPopUp(rt::Action shown) {
    _season = Singleton::seasonalNarrativeManager().currentSeasonalSeason();
    if (!_season) return BaseUIBuilderPopup::closePopUp();
    StoryAssets::need(StoryAssets::sceneOfSkin(_season->skin));
    StoryPopup::displayPopUp(std::move(shown));
}

void SeasonalPopup::showSkinned(rt::Image& image, std::string_view texturePrefix) const {
    image.setTexture(texture(std::string(texturePrefix).append(_season->skin)), rt::Image::Fit::KeepSize);
}

void SeasonalPopup::showOnlySkin(rt::Container& hosts, std::string_view namePrefix) const {
    const std::string name = std::string(namePrefix).append(_season->skin);
    for (const rt::Ref<rt::DisplayObject>& host : hosts.children()) host->setVisible(host->name() == name);
}

void SeasonalPopup::countDownIn(rt::TextField& field) {
    _countdown = rt::make<TextFieldTimerUtil>(_season->endTime, Singleton::serverTimeManager());
    _countdown->addTextField(field);
    on(*_countdown, TextFieldTimerUtil::TIMER_COMPLETE, [this] { closePopUp(); });
}

}  // namespace game
