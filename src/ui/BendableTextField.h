#pragma once
#include "runtime/display/Container.h"
#include "runtime/text/TextFormat.h"

namespace game {

// One line of text along an arc, with a field for each letter. The pivot is the middle of its top edge.
class BendableTextField : public rt::Container {
public:
    static constexpr float MAX_BEND_ANGLE = rt::PI / 4;

    explicit BendableTextField(std::string_view text = "", rt::TextFormat = {});

    const std::string& text() const { return _text; }
    void setText(std::string_view);
    const rt::TextFormat& format() const { return _format; }
    void setFormat(rt::TextFormat);
    void setPadding(float betweenLetters);
    void setBendFactor(float);  // 1: an arch whose ends lean by MAX_BEND_ANGLE; below 0 it sags

private:
    void rebuild();
    void layOut();
    float heightAt(float x, float lineWidth) const;

    std::string _text;
    rt::TextFormat _format;
    float _padding = 0, _bendFactor = 0;
};

}  // namespace game
