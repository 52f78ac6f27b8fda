#include "features/tutorial/TutorialDef.h"

namespace game {

const rt::FieldList& TutorialTrigger::fields() {
    static const rt::FieldList list{{"origin", &TutorialTrigger::origin}, {"name", &TutorialTrigger::name}};
    return list;
}

const rt::FieldList& TutorialStepDef::fields() {
    static const rt::FieldList list{
        {"type", &TutorialStepDef::type},
        {"next_trigger", &TutorialStepDef::next_trigger},
        {"hm_ftue_num", &TutorialStepDef::hm_ftue_num},
        {"where", &TutorialStepDef::where},
        {"what", &TutorialStepDef::what},
    };
    return list;
}

void TutorialStepDef::afterRead(const rt::Value& step) {
    for (const rt::Value& line : step["commands"].elements())
        commands.push_back(GameCommand::fromString(line.text()));
}

const rt::FieldList& TutorialDef::fields() {
    static const rt::FieldList list{
        {"id", &TutorialDef::id},
        {"numericId", &TutorialDef::numericId},
        {"type", &TutorialDef::type},
        {"level", &TutorialDef::level},
        {"forced", &TutorialDef::forced},
        {"useFTWStarsAsAmountForRewards", &TutorialDef::useFTWStarsAsAmountForRewards},
        {"steps", &TutorialDef::steps},
        {"start_trigger", &TutorialDef::start_trigger},
        {"complete_trigger", &TutorialDef::complete_trigger},
        {"rewards", &TutorialDef::rewards},
        {"extraData", &TutorialDef::extraData},
    };
    return list;
}

}  // namespace game
