#pragma once
#include "board/definitions/LevelDef.h"
#include "runtime/display/Container.h"

namespace game {

class LevelCast;
class LoadingGameScreen;
struct LevelPlace;

// Loads the art and the characters of one level, behind a loading screen if that takes long. It frees what
// the home screen and the previous level used.
class LevelLoader : public rt::Object {
public:
    // `loaded` may run before this returns.
    void load(const LevelDef&, const LevelCast&, rt::Action loaded);

    static LevelPlace placeOf(const LevelDef&);
    static void enqueueVignettesAfter(const LevelDef&);  // the story that follows the last level of a world
    static void loadRewardSetsOfEvents();

private:
    void ending() override;
    void enqueueNextWorld(const LevelDef&);
    void showLoadingScreen();
    void finish();

    std::vector<std::string> _nextLevelFiles;
    rt::Weak<LoadingGameScreen> _loadingScreen;
    bool _loading = false;
};

}  // namespace game
