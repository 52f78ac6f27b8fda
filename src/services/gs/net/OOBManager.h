#pragma once
#include "services/gs/core/Injector.h"

#include <map>

namespace game::gs {

// A service that exchanges data with the server as a part of other requests.
class OOBSource : public PriorityService {
public:
    virtual rt::Value oobBuildRequest() = 0;                     // absent if there is nothing to send
    virtual void oobProcessResponse(const rt::Value& part) = 0;  // absent if there is nothing for this source

protected:
    ~OOBSource() = default;
};

// Adds the sources' data to every request, and passes the data in every response to the sources.
class SimpleOOBManager : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.oob.OOBManager";
    static constexpr std::string_view OOB_KEY = "_";

    // The source stays registered until it unregisters or ends.
    template <class Source> void registerSource(const std::string& key, Source& source) {
        add(key, {source, &source});
    }
    void unregister(const std::string& key);

    void processRequest(rt::Value& request);  // throws an APIError if the request already has such data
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
