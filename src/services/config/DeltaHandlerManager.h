// How a delta changes a document
//
// The backend keeps a partial document for each name, which is written into the packaged one leaf by leaf:
//
//     {"maxLives": 7}                          sets or adds a member; objects merge, null changes nothing
//     {"caps": {"__tuning": {...}}}            replaces a member whole
//     {"caps": "__del"}                        deletes it
//     {"tips": [null, null, {"minLevel": 9}]}  lists merge by position; what counts as false is a placeholder
//     {"tips": [null, "__del"]}                cuts a list from there on
//
// A list of which no position applies, such as [], replaces the old one.
#pragma once
#include "data/Value.h"
#include "services/ServicesManager.h"

#include <set>

namespace game {

void writeLeaves(const rt::Value& delta, rt::Value& target);

// Knows the backend's deltas, and which documents have been derived since they last changed.
class DeltaHandlerManager : public IService {
public:
    static constexpr rt::Name NAME = "DeltaHandlerManager";

    void setGsInited(bool);  // deltas apply from then on, and follow the backend's changes
    void onConfigChange() { resetConfigTimes(); }

    bool isUpdateNeeded(std::string_view name) const { return !_fresh.contains(name); }
    void resetConfigTimes() { _fresh.clear(); }
    void resetIndividualConfigTimes(std::string_view name) { _fresh.erase(std::string(name)); }

    rt::Value getGSConfig(std::string_view name) const;                // an empty object when there is none
    rt::Value applyDeltas(rt::Value document, std::string_view name);  // marks the document as up to date

private:
    bool _gsInited = false;
    rt::Scope _listening{*this};
    std::set<std::string, std::less<>> _fresh;
};

}  // namespace game
