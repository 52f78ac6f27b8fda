// How a delta changes a document
//
// A delta is a partial document from the backend, which is written into the packaged one leaf by leaf:
//
//     {"maxLives": 7}                          sets or adds a member; objects merge, null changes nothing
//     {"caps": {"__tuning": {...}}}            replaces "caps" by the inner object
//     {"caps": "__del"}                        deletes "caps"
//     {"tips": [null, null, {"minLevel": 9}]}  lists merge by position; null, false, 0 and "" change nothing
//     {"tips": [null, "__del"]}                removes this element and all after it
//
// An element that is null, false, 0 or "" in the old list is not changed either. If the delta's list neither
// merges nor removes any element, it replaces the whole old list. So [] empties a list.
#pragma once
#include "data/Value.h"
#include "services/ServicesManager.h"

#include <set>

namespace game {

void writeLeaves(const rt::Value& delta, rt::Value& target);

// Applies the backend's deltas, and knows which documents are up to date with them.
class DeltaHandlerManager : public IService {
public:
    static constexpr rt::Name NAME = "DeltaHandlerManager";

    void setGsInited(bool);  // true: from now on, the backend's deltas are applied
    void onConfigChange() { resetConfigTimes(); }

    bool isUpdateNeeded(std::string_view name) const { return !_fresh.contains(name); }
    void resetConfigTimes() { _fresh.clear(); }
    void resetIndividualConfigTimes(std::string_view name) { _fresh.erase(std::string(name)); }

    rt::Value getGSConfig(std::string_view name) const;                // the delta, or an empty object
    rt::Value applyDeltas(rt::Value document, std::string_view name);  // marks the document as up to date

private:
    bool _gsInited = false;
    rt::Scope _listening{*this};
    std::set<std::string, std::less<>> _fresh;
};

}  // namespace game
