// The diorama: the scene at home that fills with stickers
//
// It comes in two forms, and "dioramaProgression.enabled" picks one for the whole run. In the star form
// (progression/, page/, tutorial/) stars buy a scene's stickers one by one; in the older timed form (timed/)
// they buy packs, and a scene may run against a clock. Both draw with scene/, run the steps of flow/ when the
// player comes home, and keep the progress in the one feature record "Diorama", so that a player loses no
// sticker and is not paid twice when the form is switched. The hub uses both through DioramaHome.
#pragma once

#include "features/rewards/Rewards.h"
#include "services/config/BootstrapConfig.h"

namespace game {

struct DioramaTypes {
    static constexpr std::string_view TIMED = "timed", PROGRESSION = "progression";
};

constexpr std::string_view STICKER_PACK_STORE_ITEM = "com.vantor.hollowmere.stickerpack";

// A diorama of either form, as the album and the downloads read it.
class IDioramaDef {
public:
    virtual int getId() const = 0;
    virtual std::vector<RewardDef> getRewards() const = 0;
    virtual std::vector<std::string> stickersIds() const = 0;
    virtual std::string dioramaLayout() const = 0;
    std::string dioramaBackgroundAsset() const { return "DI_BG_" + std::to_string(getId()); }

    std::vector<std::string> assets() const;  // its background, then its stickers' atlases, each once
    bool isDownloaded() const;

protected:
    ~IDioramaDef() = default;
};

struct StickersConfigVO {
    std::map<std::string, std::string> stickers;  // sticker id -> the atlas with its picture

    static Config<StickersConfigVO> get();
    static const rt::FieldList& fields();
};

// "dioramaProgression" of the features' configuration.
struct DioramaProgressionSettings {
    bool enabled = false;
    int maxSnapshotAvailable = 1;
    int prevSnapshotNewContent = 0;
    std::string dlcLayout, dlcAsset;

    static DioramaProgressionSettings get();
    static const rt::FieldList& fields();
};

// The player's feature record.
namespace DioramaRecord {

constexpr std::string_view DIORAMAS = "dioramas", STICKERS = "stickers", CURRENT = "currentDiorama";
// Star form: rewards still to be granted. Timed form: granted rewards still to be shown.
constexpr std::string_view PENDING_REWARDS = "pendingRewards";
constexpr std::string_view LAST_SAVED_TIME = "dioramaLastSavedTime";  // 0 after a run of the timed form
constexpr std::string_view FTUE_SHOWN = "FTUEShown", TUTORIAL_SHOWN = "tutorialShown";

rt::Value get(std::string_view member);
void set(std::string_view member, rt::Value);

std::vector<RewardDef> pendingRewards();
void setPendingRewards(const std::vector<RewardDef>&);

// Which dioramas have paid their rewards. This is saved apart from the dioramas' own records, because both
// forms rewrite those records, and the star form deletes them when the configuration removes a diorama.
bool wasPaid(int dioramaId);
void setPaid(int dioramaId, bool paid = true);
void forgetPayments();

}  // namespace DioramaRecord

}  // namespace game
