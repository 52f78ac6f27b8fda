// The look of a custom notification, collapsed and expanded.
#pragma once
#include "data/Value.h"

#include <vector>

namespace game {

struct CustomParam {
    enum Type { TYPE_LAYOUT, TYPE_BACKGROUND, TYPE_TEXT, TYPE_IMAGE };

    Type type;
    std::string id, value;
    std::string color;  // for a text

    bool isLayout() const { return type == TYPE_LAYOUT; }
    bool isBackground() const { return type == TYPE_BACKGROUND; }
    void replaceValue(std::string_view newValue) { value = newValue; }
    rt::Value toObject() const;
};

inline CustomParam CustomParamLayout(std::string name) {
    return {CustomParam::TYPE_LAYOUT, "layout", std::move(name)};
}
inline CustomParam CustomParamBackground(std::string url) {
    return {CustomParam::TYPE_BACKGROUND, "background", std::move(url)};
}
inline CustomParam CustomParamText(std::string id, std::string value, std::string color = {}) {
    return {CustomParam::TYPE_TEXT, std::move(id), std::move(value), std::move(color)};
}
inline CustomParam CustomParamImage(std::string id, std::string url) {
    return {CustomParam::TYPE_IMAGE, std::move(id), std::move(url)};
}

class CustomizationParams {
public:
    void addCollapsedParam(CustomParam param) { _collapsed.push_back(std::move(param)); }
    void addExpandedParam(CustomParam param) { _expanded.push_back(std::move(param)); }

    void setCollapsedLayout(std::string name) { set(_collapsed, CustomParamLayout(std::move(name))); }
    void setExpandedLayout(std::string name) { set(_expanded, CustomParamLayout(std::move(name))); }
    void setCollapsedBackground(std::string url) { set(_collapsed, CustomParamBackground(std::move(url))); }
    void setExpandedBackground(std::string url) { set(_expanded, CustomParamBackground(std::move(url))); }

    void attachToNotification(rt::Value& notification) const;

private:
    static void set(std::vector<CustomParam>&, CustomParam);

    std::vector<CustomParam> _collapsed, _expanded;
};

}  // namespace game
