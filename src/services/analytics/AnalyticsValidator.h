// Checks the analytics events of the economy: what the player is given, buys and uses.
#pragma once
#include "data/Value.h"

#include <functional>
#include <vector>

namespace game {

// A rule returns what is wrong, or an empty text if all is well.
using IFieldValidation = std::function<std::string(const rt::Value& value)>;
using IHookValidation = std::function<std::string(const rt::Value& values)>;

IFieldValidation FieldValidationStringNotEmpty();
IFieldValidation FieldValidationGreaterThan(double minValue);
IFieldValidation FieldValidationEqualTo(rt::Value expected);  // "1" equals 1
IFieldValidation FieldValidationListEqualTo(std::vector<rt::Value> list);

IHookValidation HookValidationFieldExist(std::string field);
IHookValidation HookValidationFieldNotExist(std::string field);
IHookValidation HookValidationFieldValidations(std::string field, std::vector<IFieldValidation>);
IHookValidation HookValidationConditionalAnd(std::vector<IHookValidation> conditions, IHookValidation,
                                             bool trackErrorIfConditionsNotMeet = true);

class HookValidator {
public:
    void clearValidations() { _rules.clear(); }
    void addValidation(IHookValidation rule) { _rules.push_back(std::move(rule)); }
    std::vector<std::string> getErrors(const rt::Value& values) const;

private:
    std::vector<IHookValidation> _rules;
};

class HookFactory {
public:
    // Returns a validator with the rules for this event. It is valid until the next call.
    HookValidator& createHookValidator(std::string_view id, const rt::Value& values);

private:
    HookValidator _validator;
};

// TrackingManager passes every event of the economy to `validate`, which checks nothing at present. Only
// tests apply the rules, with a HookFactory.
struct AnalyticsValidator {
    void validate(std::string_view /*id*/, const rt::Value& /*values*/) const {}

    HookFactory factory;
};

}  // namespace game
