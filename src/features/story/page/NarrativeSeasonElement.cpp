#include "features/story/page/NarrativeSeasonElement.h"

#include "data/StringUtil.h"
#include "features/story/NarrativeManager.h"
#include "features/story/popups/NarrativeNotices.h"
#include "services/assets/AssetManager.h"
#include "services/bus/StoryNotifications.h"

namespace game {

using namespace NotificationType;
using rt::StringUtil::replace;

void NarrativeSeasonElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("seasonButton", _seasonButton);
    b.need("thumbnail", _thumbnail);
    b.need("title", _title);
    b.need("subText", _subText);
    b.need("blockedState", _blockedState);
    b.need("inProgressState", _inProgressState);
    b.need("completedState", _completedState);
}

void NarrativeSeasonElement::build() {
    UIBuilderUIElement::build();
    setName(replace("season_%v0", _season->identity()));
    if (Singleton::assetManager().hasTexture(thumbnail()))
        _thumbnail->setTexture(texture(thumbnail()), rt::Image::Fit::KeepSize);
    init();
}

std::string NarrativeSeasonElement::thumbnail() const {
    return replace("narrativeCoverSeason_thumbnail_%v0", _season->id);
}

void NarrativeSeasonElement::init() {
    _title->setText(localized(_season->titleKey()));
    _subText->setText(_season->isSeasonal() ? localized("narrative_sss_comingsoon")
                                            : replace(localized("narrative_sss_blocked"), _season->id - 1));
    const auto update = [this] {
        changeState(NarrativeManager::getNarrativeSeasonState(*_season, _previous.get()));
    };
    update();
    on(bus(), UPDATE_NARRATIVE_SEASON_POPUP, update);
    tap(_seasonButton, [this] { onSeasonButton(); });
}

void NarrativeSeasonElement::changeState(std::string_view state) {
    _inProgressState->setVisible(state == NarrativeManager::STATE_IN_PROGRESS);
    _completedState->setVisible(state == NarrativeManager::STATE_COMPLETE);
    _blockedState->setVisible(!_inProgressState->visible() && !_completedState->visible());
    _seasonButton->setTouchable(_inProgressState->visible());
}

void NarrativeSeasonElement::onSeasonButton() {
    const NarrativeEpisode* episode = _season->currentEpisode();
    if (!episode || !episode->enabled) return rt::make<NarrativeEpisodeLockedPopup>()->insertFirstInQueue();
    open(NarrativeScreen::Entrance::Sliding);
}

void NarrativeSeasonElement::open(NarrativeScreen::Entrance entrance) {
    bus().send(NARRATIVE_LAST_SEASON_OPENED, _season->mention());
    _page.openCover(_season, entrance);
}

void NarrativeSeasonFakeElement::init() {
    changeState(NarrativeManager::STATE_BLOCKED);
    _title->setText(replace("%v0 %v1", localized("narrative_season_generic"), narrativeSeason().id));
    _subText->setText(localized("narrative_sss_comingsoon"));
}

}  // namespace game
