#pragma once

#include "features/diorama/progression/DioramaPersistence.h"
#include "features/diorama/progression/DioramasInMemory.h"

namespace game {

// Which of home's two tutorials the player gets, and which step they have reached.
class DioramaTutorialController : public rt::Object {
public:
    static constexpr std::string_view USER_NEW = "new";
    static constexpr std::string_view USER_EXISTING = "existing";  // has stickers from the timed form
    static constexpr std::string_view USER_MIGRATED = "migrated";  // has finished either tutorial

    DioramaTutorialController(rt::Ref<DioramasInMemory> model, IDioramaTutorialPersistence& persistence)
        : _model(std::move(model)), _persistence(persistence) {}

    std::string getUserType();  // decided and saved at the first call
    void saveUserAsMigrated() { _persistence.setUserType(USER_MIGRATED); }
    std::string getTutorialStep() const { return _persistence.getCurrentTutorialStep(); }
    void saveTutorialStep(std::string_view step) { _persistence.setTutorialStep(step); }
    bool getDLCTutorialSeen() const { return _persistence.getDLCTutorialSeen(); }
    void setDLCTutorialSeen(bool seen) { _persistence.setDLCTutorialSeen(seen); }

private:
    rt::Ref<DioramasInMemory> _model;
    IDioramaTutorialPersistence& _persistence;
};

}  // namespace game
