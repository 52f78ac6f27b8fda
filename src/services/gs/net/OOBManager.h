#pragma once
#include "services/gs/core/Injector.h"

#include <map>

namespace game::gs {

// Exchanges data with the server inside other requests, without any of its own.
class OOBSource : public PriorityService {
public:
    virtual rt::Value oobBuildRequest() = 0;                     // absent: nothing to send
    virtual void oobProcessResponse(const rt::Value& part) = 0;  // absent if the envelope has none for it

protected:
    ~OOBSource() = default;
};

// Fills the envelope that rides on every request, and hands out the one on every reply.
class SimpleOOBManager : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.oob.OOBManager";
    static constexpr std::string_view OOB_KEY = "_";

    // A source stays until it unregisters or ends.
    template <class Source> void registerSource(const std::string& key, Source& source) {
        add(key, {source, &source});
    }
    void unregister(const std::string& key);

    void processRequest(rt::Value& request);  // throws an APIError if it has an envelope already
    void processResponse(const rt::Value& reply);

private:
    struct Entry {
        rt::Weak<rt::Object> owner;
        OOBSource* source;
    };

    void add(const std::string& key, Entry);

    std::map<std::string, Entry> _sources;
};
using OOBManager = SimpleOOBManager;

}  // namespace game::gs
