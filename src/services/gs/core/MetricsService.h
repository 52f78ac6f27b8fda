#pragma once
#include "runtime/core/Object.h"

namespace game::gs {

// Ignores all metrics. To use them, derive a class, and name it for this service in the "di" of the
// descriptor that is passed to GS::init (see Injector.h).
class NullMetricsService : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.metrics.MetricsService";

    virtual void gauge(std::string_view /*name*/, double /*value*/) {}
    virtual void counter(std::string_view /*name*/, int /*increment*/) {}
    virtual void start() {}
    virtual void stop() {}
    virtual bool running() const { return false; }
    virtual void clear() {}
    virtual rt::Value summary() const { return rt::Value::array(); }
    virtual void startBenchmark(std::string_view /*name*/) {}
    virtual int endBenchmark(std::string_view /*name*/) { return -1; }
};
using MetricsService = NullMetricsService;

}  // namespace game::gs
