#include "services/device/mobile/CustomizationParams.h"

#include "data/formats/Json.h"

namespace game {
namespace {

rt::Value objectsOf(const std::vector<CustomParam>& params) {
    rt::Value list = rt::Value::array();
    for (const CustomParam& param : params) list.add(param.toObject());
    return list;
}

}  // namespace

rt::Value CustomParam::toObject() const {
    rt::Value object = rt::Value::object({{"type", int(type)}, {"id", id}, {"value", value}});
    if (!color.empty()) object.set("color", color);
    return object;
}

void CustomizationParams::set(std::vector<CustomParam>& params, CustomParam wanted) {
    if (!std::ranges::count(params, wanted.type, &CustomParam::type))
        return params.push_back(std::move(wanted));
    for (CustomParam& param : params)
        if (param.type == wanted.type) param.replaceValue(wanted.value);
}

void CustomizationParams::attachToNotification(rt::Value& notification) const {
    notification.set("customizationParams",
                     rt::toJson(rt::Value::object(
                         {{"collapsed", objectsOf(_collapsed)}, {"expanded", objectsOf(_expanded)}})));
}

}  // namespace game
