#include "features/loading/LoadingTipsConfigVO.h"

namespace game {
namespace {

using Tips = std::vector<const LoadingTipDef*>;

// An event of the calendar is called "hill_20270104": a tip may name it without its date.
Tips tipsOfEvent(const LoadingTipsConfigVO& config, const std::string& eventId) {
    const std::string theme = eventId.substr(0, eventId.rfind('_'));
    Tips found;
    for (const LoadingTipDef& tip : config.tips)
        if (!tip.mode.empty() && (tip.mode == eventId || tip.mode == theme)) found.push_back(&tip);
    return found;
}

Tips tipsOfForcedSet(const LoadingTipsConfigVO& config) {
    Tips found;
    for (int index : config.forcedSet)
        if (index >= 0 && index < std::ssize(config.tips)) found.push_back(&config.tips[index]);
    return found;
}

bool suits(const LoadingTipDef& tip, const TipOccasion& occasion) {
    if (tip.mode.empty() || (tip.dlcAssets && !occasion.hasDownloadedPictures)) return false;
    return tip.mode == "any" || tip.mode == occasion.screenID || tip.mode == occasion.levelMode;
}

Tips tipsThatSuit(const LoadingTipsConfigVO& config, const TipOccasion& occasion) {
    Tips found;
    for (const LoadingTipDef& tip : config.tips) {
        if (!suits(tip, occasion)) continue;
        if (tip.forced && tip.minLevel == occasion.unlockedLevel) return {&tip};
        if (tip.minLevel <= occasion.unlockedLevel) found.push_back(&tip);
    }
    return found;
}

}  // namespace

const LoadingTipDef* LoadingTipsConfigVO::choose(const TipOccasion& occasion, rt::Random& random) const {
    Tips candidates = tipsOfEvent(*this, occasion.mapEventId);
    if (candidates.empty())
        candidates = forcedSet.empty() ? tipsThatSuit(*this, occasion) : tipsOfForcedSet(*this);
    return candidates.empty() ? nullptr : random.pick(candidates);
}

Config<LoadingTipsConfigVO> LoadingTipsConfigVO::get() {
    return BootstrapConfig::getConfig<LoadingTipsConfigVO>(ConfigsNames::LOADING_TIPS_CONFIG);
}

const rt::FieldList& LoadingTipDef::fields() {
    static const rt::FieldList list{
        {"text", &LoadingTipDef::text},     {"image", &LoadingTipDef::image},
        {"mode", &LoadingTipDef::mode},     {"minLevel", &LoadingTipDef::minLevel},
        {"forced", &LoadingTipDef::forced}, {"dlcAssets", &LoadingTipDef::dlcAssets}};
    return list;
}

const rt::FieldList& LoadingTipsConfigVO::fields() {
    static const rt::FieldList list{{"ab", &LoadingTipsConfigVO::ab},
                                    {"forcedSet", &LoadingTipsConfigVO::forcedSet},
                                    {"tips", &LoadingTipsConfigVO::tips}};
    return list;
}

}  // namespace game
