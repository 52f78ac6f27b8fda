#include "rigs/ArmatureBuilder.h"

namespace pack {
namespace {

constexpr int ROOT = 0;
constexpr float USUAL_FADE_IN = 0.15f;

int readColor(const Source& table, const std::string& text) {
    if (text.size() != 7 || text[0] != '#' ||
        text.find_first_not_of("0123456789abcdefABCDEF", 1) != text.npos)
        table.failAtKey(text, "is no colour such as #f22f52");
    return std::stoi(text.substr(1), nullptr, 16);
}

}  // namespace

ArmatureBuilder::ArmatureBuilder(std::string_view name, const PoseBook& book) : _book(book) {
    _data.name = rt::Name::of(name);
    _data.bones.push_back({.name = "root"});
}

void ArmatureBuilder::addFigure(const Figure& figure, const std::string& sheet) {
    const std::vector<Figure::Part>& parts = figure.parts();
    const int first = int(_data.bones.size());
    for (const Figure::Part& part : parts) {
        if (boneIndex(part.name) != rt::BoneData::NONE)
            figure.source().failAtKey(figure.source().name() + "-" + part.name,
                                      "is a bone of this rig already");

        rt::BoneData bone{.name = rt::Name::of(part.name), .parent = ROOT, .x = part.x, .y = part.y};
        if (!part.parent.empty())
            bone.parent =
                first + int(std::ranges::find(parts, part.parent, &Figure::Part::name) - parts.begin());
        if (!part.family.empty())
            bone.family = _families.emplace(part.family, _families.size()).first->second;
        bone.shown = part.shown;
        bone.texture = textureName(sheet, part);
        if (part.tinted) bone.tintTexture = tintTextureName(sheet, part);
        bone.left = figure.left();
        bone.top = figure.top();
        _data.bones.push_back(std::move(bone));
    }
    if (!_mainFigure.empty()) return;

    _mainFigure = figure.source().name();
    const auto base = std::ranges::find(parts, "", &Figure::Part::parent);
    if (base == parts.end()) figure.source().fail(1, "one group must hang on no other");
    _data.bones[ROOT].x = base->x;
    _data.bones[ROOT].y = figure.ground();
}

void ArmatureBuilder::place(float scale, float offsetX, float offsetY) {
    _data.scale = scale;
    _data.x = offsetX - _data.bones[ROOT].x * scale;
    _data.y = offsetY - _data.bones[ROOT].y * scale;
}

void ArmatureBuilder::addAnchors(const rt::Value& pointsByName) {
    for (const auto& [name, point] : pointsByName.members())
        _data.bones.push_back(
            {.name = rt::Name::of(name), .parent = ROOT, .x = point[0].toFloat(), .y = point[1].toFloat()});
}

void ArmatureBuilder::addStates(const Source& table) {
    const rt::Value states = table.jsonObject();
    for (const auto& [name, written] : states.members()) {
        rt::StateData state = readState(table, name, written);
        std::erase_if(_data.states, [&](const rt::StateData& earlier) { return earlier.name == state.name; });
        _data.states.push_back(std::move(state));
    }
}

int ArmatureBuilder::boneIndex(std::string_view name) const {
    const auto found = std::ranges::find(_data.bones, rt::Name::of(name), &rt::BoneData::name);
    return found == _data.bones.end() ? rt::BoneData::NONE : int(found - _data.bones.begin());
}

int ArmatureBuilder::poseIndex(const Source& table, const std::string& name) {
    if (const auto known = _poses.find(name); known != _poses.end()) return known->second;
    std::optional<rt::Pose> pose = _book.find(_mainFigure, name, _data.bones);
    if (!pose) table.failAtKey(name, "is no pose that " + _mainFigure + " knows");
    _data.poses.push_back(std::move(*pose));
    return _poses[name] = int(_data.poses.size()) - 1;
}

rt::StateData ArmatureBuilder::readState(const Source& table, const std::string& name,
                                         const rt::Value& written) {
    rt::StateData state{.name = rt::Name::of(name),
                        .duration = written["time"].toFloat(),
                        .playTimes = written["loop"].toBool() ? 0 : 1,
                        .fadeIn = written["fadeIn"].toFloat(USUAL_FADE_IN)};
    if (!(state.duration > 0)) table.failAtKey(name, "needs a time above 0");
    if (written.has("tint")) state.tint = readColor(table, written["tint"].toString());

    for (const rt::Value& layer : written["play"].elements()) {
        const std::string pose = (layer.isText() ? layer : layer["pose"]).toString();
        state.layers.push_back({poseIndex(table, pose), layer["from"].toFloat(),
                                layer["to"].toFloat(rt::StateLayer::NEVER), layer["speed"].toFloat(1)});
    }
    for (const rt::Value& label : written["labels"].elements()) {
        if (label[0].toFloat() > state.duration) table.failAtKey(name, "has a label after its end");
        state.labels.push_back({label[0].toFloat(), rt::Name::of(label[1].text())});
    }
    return state;
}

}  // namespace pack
