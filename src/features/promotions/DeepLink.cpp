#include "features/promotions/DeepLink.h"

#include "services/ServicesManager.h"

namespace game {
namespace {

// Takes the text up to the next separator off the front of `rest`, and the separator with it.
std::string_view takeUpTo(char separator, std::string_view& rest) {
    const std::string_view taken = rest.substr(0, rest.find(separator));
    rest.remove_prefix(std::min(rest.size(), taken.size() + 1));
    return taken;
}

}  // namespace

DeepLinkCommand& DeepLinkCommand::getInstance() {
    return Singleton::service<DeepLinkCommand>();
}

void DeepLinkCommand::init(std::string_view link) {
    _hasToProcess = true;
    _state = rt::Value::object();
    takeUpTo('?', link);
    for (std::string_view query = takeUpTo('?', link); !query.empty();) {
        std::string_view pair = takeUpTo('&', query);
        const bool hasValue = pair.find('=') != pair.npos;
        const std::string_view name = takeUpTo('=', pair);
        _state.set(name, hasValue ? rt::Value(takeUpTo('=', pair)) : nullptr);
    }
}

std::unique_ptr<IActionProcessor> DeepLinkActionProcessorFactory::getProcessor(std::string_view action) {
    return action == DeepLinkConst::ACTION_OPEN_EVENT ? std::make_unique<DeepLinkEventProcessor>() : nullptr;
}

void DeepLinkEventProcessor::process(const rt::Value&) {}

}  // namespace game
