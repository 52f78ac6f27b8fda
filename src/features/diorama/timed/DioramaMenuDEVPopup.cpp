#include "features/diorama/timed/DioramaMenuDEVPopup.h"

#include "features/diorama/flow/DioramaAnimationOrder.h"
#include "features/diorama/timed/DioramaManager.h"
#include "features/diorama/timed/DioramaStickersDEVPopUp.h"
#include "features/diorama/timed/DioramaTimeDEVPopUp.h"
#include "features/diorama/timed/StickersPack.h"
#include "services/bus/DioramaNotifications.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "ui/developer/PlumageUIUtil.h"

namespace game {
namespace {

using namespace NotificationType;

DioramaManager& dioramas() {
    return Singleton::dioramaManager();
}

constexpr float ENTRY_HEIGHT = 56;

void tellOfTools(bool on) {
    bus().send(on ? DIORAMA_TOOLS_ON : DIORAMA_TOOLS_OFF);
}

}  // namespace

void DioramaMenuDEVPopup::build() {
    FormPopup::build();
    setName("DioramaMenuDEVPopup");
    const bool wereOn = Singleton::localPersist().localData().dioramaTools;
    auto& tools = addField<rt::ToggleSwitch>("Diorama Tools: ");
    tools.setSelected(wereOn);
    on(tools, rt::CHANGE, [&tools] {
        Singleton::localPersist().edit([&tools](LocalData& data) { data.dioramaTools = tools.selected(); });
        tellOfTools(tools.selected());
    });
    tellOfTools(wereOn);

    addEntry("Next Diorama", [this] { toNextDiorama(); });
    addEntry("Reset current diorama stickers", [this] {
        dioramas().clearAllUnlockedStickers();
        bus().send(DIORAMA_STICKER_RESET);
        removePopUp();
    });
    addEntry("Diorama Time", [] { rt::make<DioramaTimeDEVPopUp>()->addPopUp(); });
    addEntry("Stickers", [] { rt::make<DioramaStickersDEVPopUp>()->addPopUp(); });
    addEntry("Reset All dioramas", [this] {
        Singleton::localPersist().edit([](LocalData& data) { data.dioramas = rt::Value::object(); });
        dioramas().resetAllDioramaProgress();
        removePopUp();
    });

    rt::Group& stars = addRow("Diorama stars: ");
    for (const auto& [label, more] : {std::pair{"+", true}, {"-", false}})
        stars.addChild(PlumageUIUtil::buttonWithLabelAndCallback(
            scope(), label, [more = more] { bus().send(DIORAMA_TOOL_STARS, more); }));
    addButton("Close", [this] { removePopUp(); });
}

void DioramaMenuDEVPopup::addEntry(std::string_view label, rt::Action action) {
    auto& entry =
        form().addChild(PlumageUIUtil::buttonWithLabelAndCallback(scope(), label, std::move(action)));
    entry.setHeight(ENTRY_HEIGHT);
}

// Fills the next pack with all missing stickers and gives the player the stars for it. The message then
// starts the steps that follow a won level, and these buy the pack.
void DioramaMenuDEVPopup::toNextDiorama() {
    removePopUp();
    StickersPackRewardsPool& pool = dioramas().getStickersPackRewardsPool();
    pool.forceAllSticker();
    Singleton::user().addCurrency(dioramas().getStickersPack().stickerPackPrice(), "stars",
                                  User::Source::Earned);
    bus().send(DIORAMA_ANIMATION_COMPLETE, DioramaAnimationOrder::WIN_LEVEL_ANIMATION);
    pool.debugForceNoRoll = false;
}

}  // namespace game
