#include "ui/effects/armatures/SkeletonAnimationManager.h"

#include "data/Log.h"
#include "data/formats/Amf3.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/AssetManager.h"
#include "services/assets/AssetSources.h"
#include "services/config/BootstrapConfig.h"
#include "services/device/CrashUploader.h"
#include "services/device/DevicePerformanceCapabilities.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"

namespace game {
namespace {

namespace names = SkeletonAnimationName;

constexpr rt::Logger LOG = rt::getLogger("SkeletonAnimationManager");
constexpr const char* SHEET_FOLDER = "spritesheets/";

std::string sourceOf(const std::string& path) {
    return findContent(path).value_or(path);
}

std::string skeletonFile(const std::string& skeleton) {
    return "animations/" + skeleton + ".zobj";
}

std::string descriptionFile(const std::string& sheet) {
    return SHEET_FOLDER + sheet + ".xml";
}

std::optional<std::string> findTextureFile(const std::string& sheet) {
    for (const char* extension : {".png", ".atf", ".webp"})
        if (auto source = findContent(SHEET_FOLDER + sheet + extension)) return source;
    return std::nullopt;
}

bool isAvailable(const std::string& sheet, const std::string& skeleton) {
    return !sheet.empty() && findContent(descriptionFile(sheet)) && findTextureFile(sheet) &&
           findContent(skeletonFile(skeleton));
}

std::string skeletonOf(rt::Name armature) {
    if (armature == names::ALL_GLASSES) return "all_glasses";
    return armature == names::BOSS_OSTRICH ? names::SKELETON_OSTRICH.text() : armature.text();
}

}  // namespace

void ArmatureVO::useSubstituteNames(std::string_view character, std::string_view skeleton) {
    if (!isSubstitute) {
        originalCharacterName = characterName;
        originalSkeletonName = skeletonName;
    }
    characterName = character;
    skeletonName = skeleton;
    isSubstitute = true;
}

void ArmatureVO::useOriginalNames() {
    characterName = originalCharacterName;
    skeletonName = originalSkeletonName;
    isSubstitute = false;
}

SkeletonAnimationManager& Singleton::skeletonAnimationManager() {
    return servicesManager().getService<SkeletonAnimationManager>();
}

void SkeletonAnimationManager::build() {
    IService::build();
    _characterSheetMap = BootstrapConfig::getConfig(ConfigsNames::CHARACTER_SHEET_MAP);
    everyFrame([this](double seconds) { advance(seconds); });
}

void SkeletonAnimationManager::advance(double seconds) {
    if (Singleton::devicePerformanceCapabilities().DB_FRAME_SKIP && _skippedSeconds == 0) {
        _skippedSeconds = seconds;
        return;
    }
    _clock.advance(seconds + std::exchange(_skippedSeconds, 0));
}

const ArmatureVO* SkeletonAnimationManager::getArmature(std::string_view name) const {
    const auto found = std::ranges::find(_queue, name, &ArmatureVO::armatureName);
    return found == _queue.end() ? nullptr : &*found;
}

std::optional<std::string> SkeletonAnimationManager::getCharacterSheetName(std::string_view character) const {
    const rt::Value& sheet = _characterSheetMap[character];
    return sheet.isText() ? std::optional(sheet.toString()) : std::nullopt;
}

// ---- queueing ----

void SkeletonAnimationManager::queueSkeletons(const Names& wanted, Use use) {
    for (const rt::Name name : wanted) {
        if (getArmature(name)) continue;
        const bool forMap = use == Use::Map;
        if (!forMap && !names::isLoadable(name)) {
            LOG.debug("Cannot load armature for %s.", name.text());
            continue;
        }
        const std::string skeleton = forMap ? name.text() : skeletonOf(name);
        load(_queue.emplace_back(ArmatureVO{.armatureName = std::string(forMap ? "-" : "").append(name),
                                            .characterName = skeleton,
                                            .skeletonName = skeleton,
                                            .isMapSkeleton = forMap}));
    }
}

void SkeletonAnimationManager::queueAndUnloadSkeletons(const Names& wanted, Use use) {
    for (const std::vector records(_queue.rbegin(), _queue.rend()); const ArmatureVO& record : records) {
        if (record.isSubstitute && hasArrived(record)) {
            Singleton::trackingManager().dlcCharacterFound(record.originalCharacterName);
            _missing.erase(record.originalCharacterName);
            unloadArmature(record.armatureName);
        } else if (std::ranges::count(wanted, rt::Name::of(record.armatureName)) == 0) {
            unloadArmature(record.armatureName);
            if (use == Use::Map && !record.isMapSkeleton)
                unloadAssets(record.characterName, SheetTest::KeepWhileUsed);
        }
    }
    queueSkeletons(wanted, use);
}

void SkeletonAnimationManager::forceArmatureOrlo(std::string_view armature) {
    const auto record = std::ranges::find(_queue, armature, &ArmatureVO::armatureName);
    if (record == _queue.end()) return;
    record->useSubstituteNames(names::ORLO, names::ORLO);
    enqueueFiles(*record);
}

void SkeletonAnimationManager::load(ArmatureVO& record) {
    if (!isAvailable(sheetOf(record.characterName), record.skeletonName)) {
        if (_missing.insert(record.characterName).second)
            Singleton::trackingManager().dlcCharacterMissing(record.characterName);
        record.useSubstituteNames(names::ORLO, names::ORLO);
    }
    enqueueFiles(record);
}

void SkeletonAnimationManager::enqueueFiles(const ArmatureVO& record) {
    AssetManager& assets = Singleton::assetManager();
    const std::string sheet = sheetOf(record.characterName);
    if (!sheet.empty() && _loadedSheets.insert(sheet).second && !assets.isAtlasLoaded(sheet)) {
        assets.enqueue(sourceOf(descriptionFile(sheet)));
        assets.enqueueWithName({findTextureFile(sheet).value_or(SHEET_FOLDER + sheet + ".png"), sheet, 1});
    }
    if (!assets.getByteArray(record.skeletonName))
        assets.enqueue(sourceOf(skeletonFile(record.skeletonName)));
}

bool SkeletonAnimationManager::hasArrived(const ArmatureVO& substitute) const {
    return isAvailable(sheetOf(substitute.originalCharacterName), substitute.originalSkeletonName);
}

// ---- building ----

void SkeletonAnimationManager::processLoadedSkeletons() {
    for (const ArmatureVO& record : _queue) {
        const std::string& skeleton = record.skeletonName;
        if (!_factory.hasTextureAtlas(skeleton) && !registerAtlas(skeleton, sheetOf(record.characterName)))
            Singleton::crashUploader().uploadErrorCustomText("TextureAtlas is null: " + skeleton + " " +
                                                             record.characterName);
        if (!_factory.hasSkeletonData(skeleton)) registerSkeleton(skeleton);
    }
}

bool SkeletonAnimationManager::registerAtlas(const std::string& skeleton, const std::string& name) {
    const TextureAtlas* atlas = Singleton::assetManager().getTextureAtlas(name);
    if (!atlas) return false;

    atlas->texture().preload();
    _factory.addTextureAtlas(skeleton, [atlas = *atlas](std::string_view part) {
        const rt::Texture* region = atlas.findRegion(part);
        return region ? *region : rt::Texture();
    });
    return true;
}

void SkeletonAnimationManager::registerSkeleton(const std::string& skeleton) {
    AssetManager& assets = Singleton::assetManager();
    const std::string* bytes = assets.getByteArray(skeleton);
    if (!bytes) return;
    try {
        _factory.addSkeletonData(skeleton, rt::readRecord<rt::SkeletonData>(rt::readAmf3(*bytes)));
    } catch (const rt::LoadError& error) {
        LOG.error("%s: %s", skeletonFile(skeleton).c_str(), error.what());
        assets.removeByteArray(skeleton);
    }
}

rt::Ref<rt::Armature> SkeletonAnimationManager::createArmature(std::string_view name) {
    const ArmatureVO* record = getArmature(name);
    if (!record) return nullptr;

    rt::Ref<rt::Armature> armature = record->isSubstitute ? _factory.buildArmature(names::ORLO) : nullptr;
    if (!armature) armature = _factory.buildArmature(record->armatureName, record->skeletonName);
    if (armature) _clock.add(*armature);
    return armature;
}

rt::Ref<rt::Armature>
SkeletonAnimationManager::createArmatureOrStandIn(std::string_view name,
                                                  std::initializer_list<rt::Armature::StateLabel> labels) {
    if (rt::Ref<rt::Armature> armature = createArmature(name)) return armature;
    rt::Ref<rt::Armature> standIn = rt::Armature::standIn(labels);
    _clock.add(*standIn);
    return standIn;
}

rt::Ref<rt::Armature> SkeletonAnimationManager::createMapArmature(std::string_view armature,
                                                                  const std::string& atlas,
                                                                  const std::string& skeleton) {
    registerSkeleton(skeleton);
    if (!registerAtlas(skeleton, atlas)) registerAtlas(skeleton, atlas + "-0");
    return _factory.buildArmature(armature);
}

// ---- unloading ----

// All substitutes share Orlo's skeleton, which stays loaded while another record uses it.
void SkeletonAnimationManager::unloadArmature(std::string_view name) {
    const auto found = std::ranges::find(_queue.rbegin(), _queue.rend(), name, &ArmatureVO::armatureName);
    if (found == _queue.rend()) return;
    const ArmatureVO record = *found;
    _queue.erase(std::next(found).base());
    if (std::ranges::count(_queue, record.skeletonName, &ArmatureVO::skeletonName) > 0) return;

    _factory.remove(record.skeletonName);
    Singleton::assetManager().unload(record.skeletonName);
}

void SkeletonAnimationManager::unloadAssets(const std::string& character, SheetTest test) {
    const std::string sheet = test == SheetTest::None ? character : sheetOf(character);
    const auto usesSheet = [&](const ArmatureVO& record) { return sheetOf(record.characterName) == sheet; };
    if (test == SheetTest::KeepWhileUsed && std::ranges::any_of(_queue, usesSheet)) return;

    _loadedSheets.erase(sheet);
    Singleton::assetManager().unload(sheet);
}

void SkeletonAnimationManager::unloadAllArmatures() {
    while (!_queue.empty()) {
        const ArmatureVO record = _queue.back();
        LOG.debug("Unload all armatures.");
        LOG.debug("Removing armature: %s", record.armatureName.c_str());
        unloadArmature(record.armatureName);
        unloadAssets(record.characterName, SheetTest::KeepWhileUsed);
    }
}

void SkeletonAnimationManager::unloadMapArmature(std::string_view skeleton) {
    _factory.remove(skeleton);
    Singleton::assetManager().removeObject(skeleton);
}

}  // namespace game
