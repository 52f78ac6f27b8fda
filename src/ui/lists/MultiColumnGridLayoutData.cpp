#include "ui/lists/MultiColumnGridLayoutData.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace game {
namespace {

// Only a phone has such a narrow stage: see GameConfig::getWrenlightStageSize.
bool isPhone() {
    constexpr float PHONE_WIDTH = 640;
    const rt::Size stage = rt::runtime().stage().size();
    return std::min(stage.width, stage.height) <= PHONE_WIDTH && stage.width < stage.height;
}

}  // namespace

int MultiColumnGridLayoutData::Columns::resolve() {
    if (!function) {
        const int ofTheDevice = isPhone() ? phone : tablet;
        return ofTheDevice >= 0 ? ofTheDevice : plain;
    }
    if (!caches) return function();
    if (!cached) cached = function();
    return *cached;
}

void MultiColumnGridLayoutData::setFunction(Columns& columns, std::function<int()> function) {
    if (!function && !columns.function) return;
    columns.function = std::move(function);
    columns.cached.reset();
    send(LAYOUT_DATA_CHANGE);
}

void MultiColumnGridLayoutData::setCaches(Columns& columns, bool caches) {
    if (!caches) columns.cached.reset();
    change(columns.caches, caches);
}

}  // namespace game
