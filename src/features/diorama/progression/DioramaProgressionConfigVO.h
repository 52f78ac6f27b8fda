#pragma once

#include "features/diorama/DioramaTypes.h"

namespace game {

struct DioramaStickerDef {
    std::string id;           // also the name of its picture, and of its place in the scene's layout
    int stickerPackCost = 0;  // stars
    std::vector<RewardDef> rewards;

    void afterRead(const rt::Value&);
    static const rt::FieldList& fields();
};

struct DioramaProgressionDef final : IDioramaDef {
    int id = 0;
    std::string name, layout;
    std::vector<DioramaStickerDef> stickers;  // in the order in which they are bought
    std::vector<RewardDef> rewards;

    int getId() const override { return id; }
    std::vector<RewardDef> getRewards() const override { return rewards; }
    std::vector<std::string> stickersIds() const override;
    std::string dioramaLayout() const override { return layout; }

    void afterRead(const rt::Value&);
    static const rt::FieldList& fields();
};

struct DioramaProgressionConfigVO {
    std::vector<DioramaProgressionDef> dioramas;  // numbered from 1
    void afterRead(const rt::Value&);

    static Config<DioramaProgressionConfigVO> get();
    static const rt::FieldList& fields();
};

}  // namespace game
