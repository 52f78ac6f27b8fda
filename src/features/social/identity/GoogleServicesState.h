#pragma once
#include "services/player/AbstractPersistableObject.h"

namespace game {

struct GoogleSubmission {
    std::string type, id;
    double value = -1;  // the score; achievements have none

    static const rt::FieldList& fields();
};

struct GoogleSubmissions {
    std::vector<GoogleSubmission> queue;    // oldest first
    std::vector<std::string> submittedIDs;  // only achievements

    static const rt::FieldList& fields();
};

// Scores and achievements that were sent to the game platform, and those that still wait.
class GoogleServicesState : public AbstractPersistableObject<GoogleSubmissions> {
public:
    GoogleServicesState()
        : AbstractPersistableObject("com.fernlight.match.social.model.GoogleServicesState") {}

    void queue(std::string_view type, std::string_view id, double value = -1);
    const std::vector<GoogleSubmission>& getQueue() const { return _data.queue; }
    std::vector<GoogleSubmission> takeQueue();

    void addSubmittedID(std::string_view id);
    bool hasSubmittedID(std::string_view id) const;
};

}  // namespace game
