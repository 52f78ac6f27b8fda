#pragma once
#include "services/player/AbstractPersistableObject.h"

namespace game {

struct BoxesToReset {
    std::map<std::string, double> boxesToReset;  // box id -> when it was first seen sold out
    static const rt::FieldList& fields();
};

// Brings a sold-out box back, "boxResetTime" after a store first found it sold out.
class BoxResetManager : public AbstractPersistableObject<BoxesToReset> {
public:
    static constexpr rt::Name NAME = "BoxResetManager";
    BoxResetManager() : AbstractPersistableObject("com.fernlight.match.controller.BoxResetManager") {}

    void addBoxToReset(const std::string& boxId);
    void checkTimePassed(double currentTime = 0);  // 0: now

private:
    void build() override;
};

}  // namespace game
