#pragma once
#include "ui/cast/customers/CustomerView.h"

namespace game {

// The character of the path mode. The path's gems fly into the generator beside him.
class PathCustomerView : public CustomerView {
public:
    static constexpr rt::Name ENTER = "enter";
    static constexpr rt::Name WIN = "win";
    // Sent as soon as he has won, so that the fanfare starts while he walks out.
    static constexpr rt::Message<> CLEARED{"objectiveViewCleared"};

    PathCustomerView(const LevelRequirementDef& goal, int number, rt::Name armature)
        : CustomerView(goal, number, armature, "PathCustomerView") {}

    void activate() override;
    void react(rt::Name trigger) override;
    void animateObjectCollected(const GameObjectDef* piece) override;
    rt::Point getObjectiveGlobalPoint(const GameObjectDef* piece) const override;

private:
    std::unique_ptr<StateMachine> buildMachine() override;
    rt::Name completionMessage() const override { return WIN; }
    void bringGlass(rt::Container& layer) override;
    void fillGlass() override;
    void customerEnterComplete() override;
    void complete() override;
};

class PathCustomerViewFSMBuilder {
public:
    static std::unique_ptr<StateMachine> buildFSM(CustomerView&, std::string_view name);
};

}  // namespace game
