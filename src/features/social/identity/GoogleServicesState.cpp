#include "features/social/identity/GoogleServicesState.h"

namespace game {

const rt::FieldList& GoogleSubmission::fields() {
    static const rt::FieldList list{{"type", &GoogleSubmission::type},
                                    {"id", &GoogleSubmission::id},
                                    {"value", &GoogleSubmission::value}};
    return list;
}

const rt::FieldList& GoogleSubmissions::fields() {
    static const rt::FieldList list{{"_queue", &GoogleSubmissions::queue},
                                    {"_submittedIDs", &GoogleSubmissions::submittedIDs}};
    return list;
}

void GoogleServicesState::queue(std::string_view type, std::string_view id, double value) {
    _data.queue.push_back({std::string(type), std::string(id), value});
    store();
}

// Saves the empty queue. Otherwise all its entries would be sent again after a restart.
std::vector<GoogleSubmission> GoogleServicesState::takeQueue() {
    auto taken = std::exchange(_data.queue, {});
    if (!taken.empty()) store();
    return taken;
}

void GoogleServicesState::addSubmittedID(std::string_view id) {
    _data.submittedIDs.emplace_back(id);
    store();
}

bool GoogleServicesState::hasSubmittedID(std::string_view id) const {
    return std::ranges::count(_data.submittedIDs, id) > 0;
}

}  // namespace game
