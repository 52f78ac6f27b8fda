#include "features/store/page/StoreVariantConfigVO.h"

namespace game {

const rt::FieldList& StoreRowLook::fields() {
    static const rt::FieldList list{
        {"title", &StoreRowLook::title},           {"label", &StoreRowLook::label},
        {"image", &StoreRowLook::image},           {"glowBackground", &StoreRowLook::glowBackground},
        {"glowBorder", &StoreRowLook::glowBorder}, {"glowForeground", &StoreRowLook::glowForeground}};
    return list;
}

const rt::FieldList& StoreVariantRow::fields() {
    static const rt::FieldList list{StoreRowLook::fields(),
                                    {{"type", &StoreVariantRow::type},
                                     {"name", &StoreVariantRow::name},
                                     {"enabled", &StoreVariantRow::enabled},
                                     {"includeInPopup", &StoreVariantRow::includeInPopup},
                                     {"minLevel", &StoreVariantRow::minLevel}}};
    return list;
}

Config<StoreVariantConfigVO> StoreVariantConfigVO::get() {
    return BootstrapConfig::getConfig<StoreVariantConfigVO>("StoreVariantConfig");
}

const rt::FieldList& StoreVariantConfigVO::fields() {
    static const rt::FieldList list{{"storeVariantMapper", &StoreVariantConfigVO::storeVariantMapper}};
    return list;
}

}  // namespace game
