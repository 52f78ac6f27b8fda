#include "features/collections/boxes/BoxRewardSequence.h"

#include "features/collections/CollectibleManager.h"
#include "features/collections/boxes/BoxOpening.h"
#include "features/collections/boxes/MysteryBoxRewardPopup.h"
#include "features/rewards/RewardPopupClasses.h"
#include "features/rewards/Rewarder.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/tutorial/TutorialManager.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/StoreNotifications.h"

namespace game {

constexpr const char* CONTENTS = "boxContents";  // key of the prizes in UnseenPrizes until all were shown

void BoxRewardSequence::show(const BoxStoreItemVO& box, const Rewards& granted, DuplicateBoxes duplicates) {
    BoxRewardSequence sequence(box, duplicates);
    sequence.showPopUps(granted);
    std::move(sequence).showNextRewardPopup();
}

void BoxRewardSequence::showPopUps(const Rewards& granted, const std::string& titleKey) {
    UnseenPrizes::add({CONTENTS, titleKey.empty() ? "box_reveal_title" : titleKey, "", granted});
    auto componentsLeft = std::ranges::count(granted, Rewarder::REWARD_COMPONENT, &RewardDef::type);
    std::vector<std::string> stillToCome;
    for (const RewardDef& prize : granted)
        if (prize.type == Rewarder::REWARD_COMPONENT && !prize.duplicate) stillToCome.push_back(prize.name);
    for (const Rewards& parts : byPrize(granted)) {
        const RewardDef& prize = parts.front();
        if (!prize.duplicate) std::erase(stillToCome, prize.name);
        const ComponentDef* component = Singleton::collectibleManager().components().find(prize.name);
        if (prize.type == Rewarder::REWARD_COMPONENT && component) {
            _popups.push_back(rt::make<MysteryBoxRewardPopup>(
                *component, MysteryBoxRewardPopup::Options{.duplicate = prize.duplicate,
                                                           .totalPrice = double(_price),
                                                           .lastBox = --componentsLeft == 0,
                                                           .vip = _vip,
                                                           .stillToCome = stillToCome,
                                                           .titleKey = titleKey.empty() ? _name : titleKey}));
        } else if (auto popup = prize.empty() ? nullptr : makeRewardPopup(parts, {.messageKey = titleKey})) {
            _popups.push_back(std::move(popup));
        }
    }
}

void BoxRewardSequence::showNextRewardPopup() && {
    if (_popups.empty()) UnseenPrizes::forget(CONTENTS);
    if (_popups.empty() && Singleton::tutorialManager().started()) return bus().send(NotificationType::TAP);
    if (_popups.empty() && _duplicates == DuplicateBoxes::Paid) {
        Rewards bonus = BoxOpening::openDuplicateBox();
        std::ranges::reverse(bonus);
        showPopUps(bonus, "box_spares_title");
    }
    if (_popups.empty()) return bus().send(NotificationType::CURRENCY_UPDATED);

    const rt::Ref<BaseUIBuilderPopup> next = std::move(_popups.front());
    _popups.pop_front();
    next->setExitCallback([rest = std::move(*this)]() mutable { std::move(rest).showNextRewardPopup(); });
    next->displayPopUp();
}

}  // namespace game
