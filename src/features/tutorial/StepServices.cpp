#include "features/tutorial/StepServices.h"

#include "board/model/BoardUtils.h"
#include "board/session/GameController.h"
#include "features/tutorial/TutorialNeighbours.h"
#include "features/tutorial/awards/SolomirAwardPopup.h"
#include "features/tutorial/layers/StageTargets.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/DisplayObject.h"
#include "services/Singleton.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/QuestNotifications.h"
#include "services/bus/SocialNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/GrantAudit.h"
#include "services/player/User.h"

namespace game {
namespace {

using rt::Value;

void forEachCell(const Value& wish, void (*change)(AbstractBoard&, Cell)) {
    for (const Value& position : wish["location"].elements())
        if (const auto cell = Cell::parse(position.text()))
            change(Singleton::gameController().board(), *cell);
}

void stopPulsing(const Value& names) {
    for (const Value& name : names.elements()) {
        rt::DisplayObject* object = StageTargets::named(name.text());
        if (!object) continue;
        rt::stopTweens(*object);
        object->setPivot({});
        object->setScale(1);
    }
}

void topUpBooster(const Value& wish) {
    User& user = Singleton::user();
    const std::string_view type = wish["type"].text(), booster = wish["booster"].text();
    const int held = user.getBooster(type, booster), missing = std::max(wish["amount"].toInt() - held, 0);
    user.adjustBooster(type, booster, missing,
                       wish["purchaseOverride"].toBool() ? User::Source::Purchased : User::Source::Earned);
    GrantAudit{"tutorial", type, booster, held, user.getBooster(type, booster)}.log();
}

}  // namespace

void StepServices::build() {
    using namespace NotificationType;
    Object::build();
    on(bus(), PULSE_PIECE, [](const Value& wish) { forEachCell(wish, BoardUtils::highlightTutorialMatch); });
    on(bus(), STOP_PULSE_PIECE,
       [](const Value& wish) { forEachCell(wish, BoardUtils::stopHighlightTutorialMatch); });
    on(bus(), PULSE_DISPLAY_OBJECTS, [this](const Value& names) { pulse(names); });
    on(bus(), STOP_PULSE_DISPLAY_OBJECTS, &stopPulsing);
    on(bus(), INCREMENT_BOOSTER, &topUpBooster);
    on(bus(), TUTORIAL_AWARD_BOOSTER, [](const Value& award) {
        rt::make<SolomirAwardPopup>(award["boosterType"].text(), award["amount"].toInt())->displayPopUp();
    });
    on(bus(), TUTORIAL_PLAY_VIGNETTE,
       [](const Value& wish) { TutorialNeighbours::playVignette(wish["name"].text()); });
    on(bus(), CONNECT_TO_FACEBOOK, &TutorialNeighbours::offerToConnect);
    on(bus(), QUEST_FTUE_COMPLETED, [] { Singleton::user().setQuestFTUEShown(true); });
    once(bus(), STORE_FTUE_COMPLETED, [] { Singleton::user().setStoreFTUEShown(true); });
}

void StepServices::pulse(const Value& names) {
    for (const Value& name : names.elements()) {
        rt::DisplayObject* object = StageTargets::named(name.text());
        if (!object) continue;
        tween(*object, 0.5)
            .scale(1.4f)
            .to(rt::Property::PivotX, 0.2f * object->width())
            .to(rt::Property::PivotY, 0.2f * object->height())
            .ease(rt::ease::Linear)
            .endless()
            .yoyo();
    }
}

}  // namespace game
