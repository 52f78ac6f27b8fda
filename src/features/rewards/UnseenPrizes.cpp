#include "features/rewards/UnseenPrizes.h"

#include "data/Errors.h"
#include "data/Log.h"
#include "features/rewards/RewardGeneralSystem.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/player/RoundRecord.h"
#include "services/player/StateMapper.h"

namespace game {

static StateMapper unseen() {
    return StateMapper("unseenPrizes");
}

// One key for each level: the result of one win does not show the prize of another.
static std::string keyOfTheWin() {
    return "wonLevel/" + std::to_string(RoundRecord::current().level);
}

std::optional<Prize> Prize::from(const rt::Value& saved) try {
    return saved.isObject() ? std::optional(rt::readRecord<Prize>(saved)) : std::nullopt;
} catch (const rt::LoadError& error) {
    rt::getLogger("Rewards").warn("A saved prize cannot be read. %s", error.what());
    return std::nullopt;
}

const rt::FieldList& Prize::fields() {
    using R = Prize;
    static const rt::FieldList list{
        {"key", &R::key}, {"title", &R::title}, {"event", &R::event}, {"goods", &R::goods}};
    return list;
}

void UnseenPrizes::add(const Prize& prize) {
    Prize kept = prize;
    std::erase_if(kept.goods, [](const RewardDef& reward) { return reward.empty(); });
    if (kept.goods.empty()) return;
    const Rewards earlier = goodsOf(prize.key);  // the goal may be reached again before its prize is shown
    kept.goods.insert(kept.goods.begin(), earlier.begin(), earlier.end());
    unseen().set({prize.key}, rt::writeRecord(kept));
}

void UnseenPrizes::forget(std::string_view key) {
    if (unseen().get({key}).isNothing()) return;
    Singleton::gs().saveSoon();  // otherwise a game that is closed now would show the prize again
    Rewards unheardOf;
    for (const Prize& prize : all())
        unheardOf.insert(unheardOf.end(), prize.goods.begin(), prize.goods.end());
    Rewarder::makeTimeWhole(goodsOf(key), unheardOf);
    unseen().set({key}, {});
}

std::vector<Prize> UnseenPrizes::all() {
    std::vector<Prize> prizes;
    const rt::Value list = unseen().getRootObject();
    for (const auto& [key, saved] : list.members())
        if (const auto prize = Prize::from(saved)) prizes.push_back(*prize);
    return prizes;
}

Rewards UnseenPrizes::goodsOf(std::string_view key) {
    return Prize::from(unseen().get({key})).value_or(Prize()).goods;
}

void UnseenPrizes::show(const std::string& key, RewardShow show) {
    show.onClose = [key, then = std::move(show.onClose)] {
        forget(key);
        if (then) then();
    };
    Singleton::rewardGeneralSystem().showPopup(goodsOf(key), std::move(show));
}

void UnseenPrizes::addToTheWin(const Rewards& granted) {
    add({keyOfTheWin(), "win_prizes_title", "", granted});
}

void UnseenPrizes::forgetTheWin() {
    forget(keyOfTheWin());
}

}  // namespace game
