// Rules that decide whether an offer, an advert or a feature may show
//
// "CriteriaObjectsConfig" has a list of groups for each offer, advert and feature:
//
//     "heartBack": {"active": true,
//                   "criteria": [{"id": "a", "minLevel": 20, "maxCoinValue": 100}],
//                   "extraData": {"a": {"storeObjectId": "heart_back"}}}
//
// Each key of a group becomes a checker (CriteriaCheckers.cpp has the table), and all of them must pass. The
// result is the entry of "extraData" for the first group that passes. No result is kept for the next call.
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

#include <vector>

namespace game {

class ICriteriaChecker : public rt::Object {
public:
    virtual bool validateCriteria() = 0;
    virtual std::string getDescription() { return {}; }  // for developers

    std::string id;  // the id of its group, which the checkers of adverts use as their zone
};

class CriteriaObject {
public:
    using Group = std::vector<rt::Ref<ICriteriaChecker>>;
    struct DescriptionLine {
        std::uint32_t textColor;
        std::string text;
    };

    explicit CriteriaObject(const rt::Value& data);

    static rt::Ref<ICriteriaChecker> createCriteria(std::string_view criteriaType, const rt::Value& data);
    static Group createGroup(const rt::Value& data);

    rt::Value validateCriteriaAndReturnExtraData() const;  // null if no group passes
    std::vector<DescriptionLine> devToolShowCriteriasWithDescription() const;

    bool active;

private:
    std::vector<Group> _totalCriteriaList;
    rt::Value _extraData;
};

}  // namespace game
