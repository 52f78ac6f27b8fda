#include "services/analytics/AnalyticsValidator.h"

#include "services/analytics/AnalyticsHooks.h"

namespace game {
namespace {

using rt::Value;
using Rules = std::vector<IHookValidation>;

struct Item {
    bool isCoins, isUnlimitedBooster, isNonStorable;
};

IHookValidation ifThere(const std::string& field, IFieldValidation rule, bool mustBe) {
    return HookValidationConditionalAnd({HookValidationFieldExist(field)},
                                        HookValidationFieldValidations(field, {std::move(rule)}), mustBe);
}

IHookValidation required(const std::string& field, IFieldValidation rule = FieldValidationGreaterThan(0)) {
    return ifThere(field, std::move(rule), true);
}

IHookValidation optional(const std::string& field, IFieldValidation rule = FieldValidationStringNotEmpty()) {
    return ifThere(field, std::move(rule), false);
}

IHookValidation quantity(bool isAlwaysOne) {
    return isAlwaysOne ? required("item_qty", FieldValidationEqualTo(1)) : required("item_qty");
}

IHookValidation paidIn(std::vector<Value> currencies) {
    return required("currency_cd", FieldValidationListEqualTo(std::move(currencies)));
}

Rules getHookValidations(std::string_view id, Item item) {
    using namespace AnalyticsHooks;
    const IHookValidation coinsIfTold = optional("hc_bal", FieldValidationGreaterThan(0));
    if (id == GAME_POWERUP)
        return {required("level_cd"), required("round_id"), coinsIfTold, required("item_bal"),
                required("item_qty")};
    if (id == GAME_BONUS)
        return {HookValidationFieldExist("item_id"),
                optional("bundle_id"),
                required("amount"),
                required("source", FieldValidationStringNotEmpty()),
                required("hc_bal"),
                item.isCoins || item.isNonStorable ? HookValidationFieldNotExist("item_bal")
                                                   : required("item_bal"),
                item.isCoins ? paidIn({"coins"}) : optional("currency_cd"),
                quantity(item.isCoins || item.isUnlimitedBooster)};
    if (id == GAME_ITEMBUY)
        return {optional("bundle_id"), paidIn({"coins", "lollipops", "pearls"}),
                required("amount"),    quantity(item.isUnlimitedBooster),
                required("level_cd"),  required("round_id"),
                required("hc_bal")};
    if (id == GAME_STOREBUY)
        return {optional("bundle_id"), paidIn({"coins"}),    required("amount"), quantity(true),
                required("level_cd"),  required("round_id"), coinsIfTold};
    return {};
}

std::string complaintsOf(const Rules& rules, const Value& about, std::string_view bullet) {
    std::string all;
    for (const auto& rule : rules)
        if (const std::string complaint = rule(about); !complaint.empty())
            all.append(bullet).append(complaint);
    return all;
}

}  // namespace

IFieldValidation FieldValidationStringNotEmpty() {
    return [](const Value& value) { return value.toBool() ? "" : "The value is empty"; };
}

IFieldValidation FieldValidationGreaterThan(double minValue) {
    return [minValue](const Value& value) {
        return value.toDouble() > minValue
                   ? ""
                   : "The value " + value.toString("null") + " is less than " + rt::numberToText(minValue);
    };
}

IFieldValidation FieldValidationEqualTo(Value expected) {
    return [expected](const Value& value) {
        return value.toString() == expected.toString()
                   ? ""
                   : "The value " + value.toString("null") + " is different to " + expected.toString();
    };
}

IFieldValidation FieldValidationListEqualTo(std::vector<Value> list) {
    return [list](const Value& value) {
        std::string listed;
        for (const Value& allowed : list) listed += (listed.empty() ? "" : ",") + allowed.toString();
        return std::ranges::count(list, value)
                   ? ""
                   : "The values " + value.toString("null") + " is not in the value list " + listed;
    };
}

IHookValidation HookValidationFieldExist(std::string field) {
    return [field](const Value& values) {
        return values.has(field) ? "" : "Field '" + field + "' does not exist";
    };
}

IHookValidation HookValidationFieldNotExist(std::string field) {
    return
        [field](const Value& values) { return values.has(field) ? "Field '" + field + "' does exist" : ""; };
}

IHookValidation HookValidationFieldValidations(std::string field, std::vector<IFieldValidation> rules) {
    return [field, rules](const Value& values) {
        const std::string complaints = complaintsOf(rules, values[field], "\n- ");
        return complaints.empty() ? "" : "Field '" + field + "' have errors: " + complaints;
    };
}

IHookValidation HookValidationConditionalAnd(Rules conditions, IHookValidation rule,
                                             bool trackErrorIfConditionsNotMeet) {
    return [=](const Value& values) {
        const std::string unmet = complaintsOf(conditions, values, "\n-");
        return unmet.empty() ? rule(values) : trackErrorIfConditionsNotMeet ? unmet : "";
    };
}

std::vector<std::string> HookValidator::getErrors(const Value& values) const {
    std::vector<std::string> errors;
    for (const IHookValidation& rule : _rules)
        if (std::string error = rule(values); !error.empty()) errors.push_back(std::move(error));
    return errors;
}

HookValidator& HookFactory::createHookValidator(std::string_view id, const Value& values) {
    const std::string itemId = values["item_id"].toString();
    const auto isAmong = [&](std::initializer_list<std::string_view> ids) {
        return std::ranges::count(ids, itemId) > 0;
    };
    const Item item{isAmong({"coins", "fb_connect", "first_launch"}), itemId.find("unlimited") != itemId.npos,
                    isAmong({"keep_playing", "moves", "extra", "life", "ool", "oom"})};
    _validator.clearValidations();
    for (IHookValidation& rule : getHookValidations(id, item)) _validator.addValidation(std::move(rule));
    return _validator;
}

}  // namespace game
