// Links that open the game on an event
//
//     hollowmere://Hollowmere?action=openEvent&event=TVT
//
// DeepLinkCommand keeps only the newest link. When the player is at home, DeepLinkState finds the processor
// for the link's action, and the processor opens the popups.
#pragma once
#include "data/Value.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/core/Object.h"

#include <memory>
#include <optional>

namespace game {

namespace DeepLinkConst {
constexpr std::string_view ACTION = "action", EVENT = "event";
constexpr std::string_view ACTION_OPEN_EVENT = "openEvent";
}  // namespace DeepLinkConst

class DeepLinkCommand : public rt::Object {
public:
    static constexpr rt::Name NAME = "DeepLinkCommand";
    static DeepLinkCommand& getInstance();

    void init(std::string_view link);  // replaces a command that still waits; does not decode escapes (%20)
    bool shouldProcess();  // false while the link's event has not begun; gives up after five minutes
    void commandProcessed() { _hasToProcess = false; }

    std::string getValue(std::string_view name) const { return _state[name].toString(); }
    const rt::Value& getState() const { return _state; }

private:
    bool _hasToProcess = false;
    std::optional<rt::Milliseconds> _waitingSince;  // since when the link waits for its event to begin
    rt::Value _state = rt::Value::object();
};

class IActionProcessor {
public:
    virtual ~IActionProcessor() = default;
    virtual void process(const rt::Value& params) = 0;
};

// Opens the feature that the parameter "event" names, if it is on.
class DeepLinkEventProcessor : public IActionProcessor {
public:
    void process(const rt::Value& params) override;
};

namespace DeepLinkActionProcessorFactory {
std::unique_ptr<IActionProcessor> getProcessor(std::string_view action);  // null if unknown
}

}  // namespace game
