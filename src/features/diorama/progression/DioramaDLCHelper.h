#pragma once

#include "features/diorama/progression/Diorama.h"

namespace game {

class DioramaNewBackground;

// The placeholder scene, without stickers, that home shows until a diorama's pictures are downloaded.
class DioramaDLC final : public IDioramaView {
public:
    explicit DioramaDLC(std::string layout) : _layout(std::move(layout)) {}

    std::string layout() const override { return _layout; }
    rt::Value claimedStickers() const override { return rt::Value::object(); }

private:
    std::string _layout;
};

class DioramaDLCHelper : public rt::Object {
public:
    bool isDioramaDownloaded(const Diorama& diorama) const { return diorama.dioramaDef().isDownloaded(); }
    rt::Ref<DioramaNewBackground> getDioramaDLCBackground() const;

    bool isDioramaDLCEnabled = false;  // true while home shows the placeholder

private:
    void build() override;

    DioramaProgressionSettings _settings = DioramaProgressionSettings::get();
};

}  // namespace game
