#include "features/tutorial/FtueLocator.h"

#include "data/Log.h"
#include "features/level/round/FullTest.h"
#include "features/tutorial/awards/AwardBoostersFtue.h"
#include "features/tutorial/cards/CardPopup.h"
#include "services/SessionFlagsVO.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("Tutorial");

bool isFirstTime() {
    const User& user = Singleton::user();
    const RoundRecord round = RoundRecord::current();
    return round.event.empty() &&
           std::max(user.ftueAwardClaimed(), user.tutorialLevelCompleted()) < round.place;
}

}  // namespace

Config<FTUEConfigVO> FTUEConfigVO::get() {
    return BootstrapConfig::getMappedConfig<FTUEConfigVO>(ConfigsNames::FTUE_CONFIG);
}

const rt::FieldList& FTUEConfigVO::fields() {
    static const rt::FieldList list{{"levels", &FTUEConfigVO::levels}};
    return list;
}

const rt::FieldList& FTUEConfigVO::Entry::fields() {
    static const rt::FieldList list{
        {"ftue", &Entry::ftue}, {"args", &Entry::args}, {"showAlways", &Entry::showAlways}};
    return list;
}

rt::Ref<BaseUIBuilderPopup> FtueLocator::getFTUE(int levelId, Mode mode) {
    if (FullTest::isRunning() || Singleton::sessionFlags().aiMode) return nullptr;  // no player is watching
    const Config<FTUEConfigVO> config = FTUEConfigVO::get();
    const auto found = config->levels.find(levelId);
    if (found == config->levels.end()) return nullptr;
    const auto& [name, args, showAlways] = found->second;
    if (mode == Mode::FirstTime && !isFirstTime() && showAlways.toDouble() != 1) return nullptr;

    if (name == AWARD_CARD) return rt::make<AwardBoostersFtue>(args);
    if (const CardKind* card = CardPopup::kindNamed(name))
        return rt::make<CardPopup>(*card, Cell{args["width"].toInt(), args["height"].toInt()},
                                   mode == Mode::HowToPlay ? CardPopup::Mode::Help
                                                           : CardPopup::Mode::FirstTime);
    LOG.warn("Level %d: there is no card \"%s\"", levelId, name.c_str());
    return nullptr;
}

}  // namespace game
