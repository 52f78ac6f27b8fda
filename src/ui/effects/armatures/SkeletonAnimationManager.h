// How characters get on screen
//
//     skeletons.queueSkeletons({"orlo", "_all_glasses"});  // hands their files to the asset manager
//     Singleton::assetLoader().loadScenes(...);            // the caller loads these files
//     skeletons.processLoadedSkeletons();                  // once they are loaded
//     addChild(skeletons.createArmature("orlo")).gotoAndPlay("idle");
//
// SkelrigElement does all of this for one name. If a character's files are missing, Orlo replaces it.
// An armature keeps what it needs, so unloading is always safe.
#pragma once
#include "runtime/rig/ArmatureFactory.h"
#include "runtime/rig/WorldClock.h"
#include "services/ServicesManager.h"

#include <set>

namespace game {

// One queued armature.
struct ArmatureVO {
    std::string armatureName;
    std::string characterName;                                // its key in "CharacterSheetMap"
    std::string skeletonName;                                 // its skeleton file
    std::string originalCharacterName, originalSkeletonName;  // set while a substitute replaces the character
    bool isMapSkeleton = false;
    bool isSubstitute = false;

    void useSubstituteNames(std::string_view character, std::string_view skeleton);
    void useOriginalNames();
};

class SkeletonAnimationManager : public IService {
public:
    static constexpr rt::Name NAME = "SkeletonAnimationManager";
    using Names = std::vector<rt::Name>;
    enum class Use { Screen, Map };

    void queueSkeletons(const Names&, Use = Use::Screen);
    void queueAndUnloadSkeletons(const Names&, Use = Use::Screen);  // unloads all others
    void forceArmatureOrlo(std::string_view armature);
    void processLoadedSkeletons();

    // The armature is already on the world clock. Null if the name is not queued, or its files are not
    // processed yet.
    rt::Ref<rt::Armature> createArmature(std::string_view name);
    rt::Ref<rt::Armature> createArmatureOrStandIn(std::string_view name,
                                                  std::initializer_list<rt::Armature::StateLabel> = {});
    void removeArmatureFromClock(const rt::Armature& armature) { _clock.remove(armature); }

    const ArmatureVO* getArmature(std::string_view name) const;  // valid until the queue changes
    std::optional<std::string> getCharacterSheetName(std::string_view character) const;

    // `unloadAssets` unloads one texture sheet. With None, its first argument is the name of the sheet. With
    // KeepWhileUsed, the argument is the name of a character, whose sheet is unloaded only if no queued
    // armature uses that sheet.
    enum class SheetTest { None, KeepWhileUsed };
    void unloadArmature(std::string_view name);
    void unloadAssets(const std::string& character, SheetTest = SheetTest::None);
    void unloadAllArmatures();

    // A map armature is not on the world clock, so the caller must advance it.
    rt::Ref<rt::Armature> createMapArmature(std::string_view armature, const std::string& atlas,
                                            const std::string& skeleton);
    void unloadMapArmature(std::string_view skeleton);

private:
    void build() override;
    void advance(double seconds);

    std::string sheetOf(std::string_view character) const {
        return getCharacterSheetName(character).value_or("");
    }
    void load(ArmatureVO&);
    void enqueueFiles(const ArmatureVO&);
    bool registerAtlas(const std::string& skeleton, const std::string& atlas);
    void registerSkeleton(const std::string& skeleton);
    bool hasArrived(const ArmatureVO& substitute) const;

    rt::ArmatureFactory _factory;
    rt::WorldClock _clock;
    std::vector<ArmatureVO> _queue;
    std::set<std::string> _missing;  // characters whose missing files were already reported
    std::set<std::string> _loadedSheets;
    rt::Value _characterSheetMap;
    double _skippedSeconds = 0;
};

}  // namespace game
