#include "runtime/layout/LayoutRoot.h"

namespace rt {

void LayoutRoot::setDesignWidth(float width) {
    _designStage = {width, width * DESIGN_STAGE.height / DESIGN_STAGE.width};
}

// If the stage has nearly the design's shape, as at 640 by 1136, the layout fills it, so that no thin lines
// are left at its edges.
float LayoutRoot::scaleToFit(Size stage) const {
    constexpr float HAIR = 1.005f;
    const auto [fits, fills] =
        std::minmax({stage.width / _designStage.width, stage.height / _designStage.height});
    return fills < HAIR * fits ? fills : fits;
}

void LayoutRoot::setFrame(const Rect& frame) {
    for (const Ref<DisplayObject>& child : children()) child->setPosition(child->position() - frame.origin());
    _frame = frame.size();
}

void LayoutRoot::trimLeadingSpace() {
    setFrame(localBounds());
    _frame.reset();
}

Rect LayoutRoot::boundsUnder(const Matrix& fromOwnSpace) const {
    return _frame ? fromOwnSpace.apply(Rect::of(*_frame)) : Container::boundsUnder(fromOwnSpace);
}

void LayoutRoot::addTweens(DisplayObject& target, const Value& tweenData) {
    if (tweenData.isObject()) addTween(target, tweenData);
    for (const Value& settings : tweenData.elements()) addTween(target, settings);
}

void LayoutRoot::addTween(DisplayObject& target, const Value& settings) {
    static constexpr std::pair<std::string_view, Move::Kind> KINDS[] = {
        {"properties", Move::To}, {"delta", Move::By}, {"from", Move::From}, {"fromDelta", Move::FromBy}};
    if (!settings.has("time")) return;
    Record record{target, settings, ease::named(settings["ease"].text()).value_or(ease::Linear)};
    for (const auto& [key, kind] : KINDS) {
        for (const auto& [name, value] : settings[key].members()) {
            if (name == "scale") {
                record.moves.push_back({kind, Property::ScaleX, value.toFloat()});
                record.moves.push_back({kind, Property::ScaleY, value.toFloat()});
            } else if (const auto property = propertyNamed(name)) {
                record.moves.push_back({kind, *property, value.toFloat()});
            } else {
                throw LoadError("a tween cannot move \"" + name + "\"");
            }
        }
    }
    _records.push_back(std::move(record));
}

void LayoutRoot::playTweens(std::string_view trigger, const std::vector<std::string>& paths) {
    std::vector<Record*> chosen;
    for (Record& record : _records) {
        const bool triggered = trigger.empty() || record.settings["triggerName"].text() == trigger;
        if (triggered && isChosen(record, paths)) chosen.push_back(&record);
    }
    // First undoes the objects' earlier tweens, so that the new tweens start from the layout's values.
    for (auto played = _records.rbegin(); played != _records.rend(); ++played) {
        const auto sameTarget = [&](const Record* record) {
            return record->target.get() == played->target.get();
        };
        if (std::ranges::any_of(chosen, sameTarget)) stop(*played);
    }
    for (Record* record : chosen) start(*record);
}

void LayoutRoot::stopTweens(const std::vector<std::string>& paths) {
    for (auto record = _records.rbegin(); record != _records.rend(); ++record) {
        if (isChosen(*record, paths)) stop(*record);
    }
}

void LayoutRoot::start(Record& record) {
    DisplayObject& target = *record.target.get();
    const Value& settings = record.settings;
    Tween& motion = tween(target, settings["time"].toDouble()).ease(record.ease);
    motion.delay(settings["delay"].toDouble()).repeat(settings["repeat"].toInt());
    if (settings["yoyo"].toBool()) motion.yoyo();
    for (Move& move : record.moves) move.original = propertyOf(target, move.property);
    for (const Move& move : record.moves) {
        switch (move.kind) {
        case Move::To: motion.to(move.property, move.value); break;
        case Move::By: motion.by(move.property, move.value); break;
        case Move::From: motion.from(move.property, move.value); break;
        case Move::FromBy: motion.from(move.property, move.original + move.value); break;
        }
    }
    record.started = true;
    record.running = motion;
}

void LayoutRoot::stop(Record& record) {
    if (!std::exchange(record.started, false) || !record.target) return;
    record.running.cancel();
    for (const Move& move : record.moves) setProperty(*record.target.get(), move.property, move.original);
}

bool LayoutRoot::isChosen(const Record& record, const std::vector<std::string>& paths) {
    const auto leadsToIt = [&](const std::string& path) { return atPath(path) == record.target.get(); };
    return record.target && (paths.empty() || std::ranges::any_of(paths, leadsToIt));
}

DisplayObject* LayoutRoot::atPath(std::string_view path) {
    Container* parent = this;
    for (std::size_t dot; parent && (dot = path.find('.')) != path.npos; path.remove_prefix(dot + 1)) {
        parent = parent->childByName<Container>(path.substr(0, dot));
    }
    return parent ? parent->childByName(path) : nullptr;
}

}  // namespace rt
