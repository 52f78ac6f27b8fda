#include "services/bus/StartGameDef.h"

namespace game {

const rt::FieldList& RequestStartGameDef::fields() {
    static const rt::FieldList list{{"eventId", &RequestStartGameDef::eventId},
                                    {"replay", &RequestStartGameDef::replay},
                                    {"canBeClosed", &RequestStartGameDef::canBeClosed}};
    return list;
}

const rt::FieldList& StartGameDef::fields() {
    static const rt::FieldList list{{"levelDef", &StartGameDef::levelDef}, {"replay", &StartGameDef::replay}};
    return list;
}

const rt::FieldList& ReplayGameDef::fields() {
    static const rt::FieldList list(std::initializer_list<rt::Field>{});
    return list;
}

}  // namespace game
