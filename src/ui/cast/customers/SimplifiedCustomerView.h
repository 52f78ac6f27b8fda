#pragma once
#include "ui/cast/customers/CustomerView.h"

namespace game {

// A customer who does not drink, but cheers for each piece that lands.
class SimplifiedCustomerView : public CustomerView {
public:
    static constexpr rt::Name CELEBRATE_1 = "celebrate1";
    static constexpr rt::Name CELEBRATE_2 = "celebrate2";
    static constexpr rt::Name CELEBRATE_EXIT = "celebrate_exit";

    SimplifiedCustomerView(const LevelRequirementDef& goal, int number, rt::Name armature, rt::Name levelMode)
        : CustomerView(goal, number, armature, "SimplifiedCustomerView"), _levelMode(levelMode) {}

    void react(rt::Name trigger) override;
    void animateObjectCollected(const GameObjectDef* piece) override;

private:
    std::unique_ptr<StateMachine> buildMachine() override;
    rt::Name completionMessage() const override { return CELEBRATE_EXIT; }
    void fillGlass() override;
    rt::Name messageFor(rt::Name trigger);

    rt::Name _levelMode;
    std::vector<rt::Name> _reactions{CELEBRATE_1};
};

class SimplifiedCustomerViewFSMBuilder {
public:
    static std::unique_ptr<StateMachine> buildFSM(CustomerView&, std::string_view name);
};

}  // namespace game
