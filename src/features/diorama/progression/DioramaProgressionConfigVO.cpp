#include "features/diorama/progression/DioramaProgressionConfigVO.h"

#include "services/config/ConfigsNames.h"

namespace game {
namespace {

void dropNameless(std::vector<RewardDef>& rewards) {
    std::erase_if(rewards, [](const RewardDef& reward) { return reward.name.empty(); });
}

}  // namespace

void DioramaStickerDef::afterRead(const rt::Value&) {
    dropNameless(rewards);
}

const rt::FieldList& DioramaStickerDef::fields() {
    static const rt::FieldList list{{"id", &DioramaStickerDef::id},
                                    {"stickerPackCost", &DioramaStickerDef::stickerPackCost},
                                    {"rewards", &DioramaStickerDef::rewards}};
    return list;
}

std::vector<std::string> DioramaProgressionDef::stickersIds() const {
    std::vector<std::string> ids;
    for (const DioramaStickerDef& sticker : stickers) ids.push_back(sticker.id);
    return ids;
}

void DioramaProgressionDef::afterRead(const rt::Value&) {
    std::erase_if(stickers, [](const DioramaStickerDef& sticker) { return sticker.id.empty(); });
    dropNameless(rewards);
    for (RewardDef& reward : rewards) reward.convertToFull();
}

const rt::FieldList& DioramaProgressionDef::fields() {
    using D = DioramaProgressionDef;
    static const rt::FieldList list{{"id", &D::id},
                                    {"name", &D::name},
                                    {"layout", &D::layout},
                                    {"stickers", &D::stickers},
                                    {"rewards", &D::rewards}};
    return list;
}

// Home needs dioramas: a document without any is rejected, and the packaged one is used instead.
void DioramaProgressionConfigVO::afterRead(const rt::Value& document) {
    if (dioramas.empty() && document.isObject()) throw rt::LoadError("it names no dioramas");
}

Config<DioramaProgressionConfigVO> DioramaProgressionConfigVO::get() {
    return BootstrapConfig::getConfig<DioramaProgressionConfigVO>(ConfigsNames::DIORAMA_PROGRESSION_CONFIG);
}

const rt::FieldList& DioramaProgressionConfigVO::fields() {
    static const rt::FieldList list{{"dioramas", &DioramaProgressionConfigVO::dioramas}};
    return list;
}

}  // namespace game
