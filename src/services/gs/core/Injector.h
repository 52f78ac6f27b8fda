// How the client's services find each other
//
// The client has a container of its own, separate from the game's. The table in ServiceTable.cpp binds
// each service's name to a class. The descriptor's "di" may change or add bindings. Each class declares
// beside its code which services it needs:
//
//     const Injectable<AsyncOpIdMapper, AsyncOpManager, StateManager>
//     CLASS{"com.vantor.gs.idmapper.AsyncOpIdMapper"};
//
// A service is built when it is first requested. The services that it needs are built before it and end after
// it, so it can keep plain references to them. What it does after construction goes into `build()`, as
// everywhere.
#pragma once
#include "runtime/core/EventDispatcher.h"

namespace game::gs {

struct PriorityService {};  // such a service is built when the client starts

class Lifecycle {
public:
    virtual void onStartup() = 0;  // called once, when the bootstrap is done and the service is built

protected:
    ~Lifecycle() = default;
};

// A service is requested by the name `Need::SERVICE`. `Need` is usually the service's own class. It may also
// be a tag such as `Mandatory`, whose member `Service` is that class.
template <class Need> struct ServiceOf { using Type = Need; };
template <class Need>
requires requires {
    typename Need::Service;
}
struct ServiceOf<Need> {
    using Type = typename Need::Service;
};

class DefaultInjector : public rt::EventDispatcher {
public:
    static constexpr rt::Message<std::string> SERVICE_CREATED{"service created"};  // the service's name

    struct Parameter {
        std::string_view service;
        bool (*accepts)(rt::Object&);
    };
    struct Class {
        bool isPriority = false;
        std::vector<Parameter> parameters;
        rt::Ref<rt::Object> (*construct)(std::span<const rt::Ref<rt::Object>> arguments) = nullptr;
    };
    static void registerClass(std::string_view name, Class);

    // The table maps a service's name to the name of its class. "*" before the class name means that every
    // request for the service gets a new object, and so does {"class": name, "singleton": false}. If a
    // service is only an alias of another, the table has the other service's name instead, or {"ref": name}.
    explicit DefaultInjector(rt::Value table) : _table(std::move(table)) {}

    void initService(std::string_view name, rt::Ref<rt::Object>);  // adds a service that was built elsewhere
    bool providesService(std::string_view name) const;
    std::string classOf(std::string_view name) const;  // follows aliases

    // Both throw an APIError if the service cannot be built.
    rt::Ref<rt::Object> getService(std::string_view name);
    template <class Need> typename ServiceOf<Need>::Type& get() {  // only for services that are built once
        auto* service = dynamic_cast<typename ServiceOf<Need>::Type*>(getService(Need::SERVICE).get());
        if (!service) refuseType(Need::SERVICE);
        return *service;
    }

    template <class T> std::vector<T*> iterateServices() const {  // existing services, oldest first
        std::vector<T*> found;
        for (const Built& built : _built)
            if (auto* service = dynamic_cast<T*>(built.service.get())) found.push_back(service);
        return found;
    }

    void loadPrioritySingletons();
    void dispose();

protected:
    void ending() override { dispose(); }

private:
    struct Built {
        std::string name;
        rt::Ref<rt::Object> service;
    };
    struct Binding {
        std::string alias, className;
        bool shared = true;
    };

    Binding bindingOf(std::string_view name) const;
    rt::Ref<rt::Object> construct(std::string_view name, const std::string& className);
    [[noreturn]] void refuseType(std::string_view name) const;

    const rt::Value _table;
    std::vector<Built> _built;
    std::vector<std::string> _inProgress;
};
using Injector = DefaultInjector;

template <class T, class... Needs> class Injectable {
public:
    explicit Injectable(std::string_view className) {
        Injector::registerClass(className, {std::is_base_of_v<PriorityService, T>,
                                            {{Needs::SERVICE, &accepts<typename ServiceOf<Needs>::Type>}...},
                                            &construct});
    }

private:
    template <class S> struct Argument {
        operator S&() const { return service; }
        operator rt::Ref<S>() const { return rt::Ref<S>(&service); }
        S& service;
    };

    template <class S> static bool accepts(rt::Object& service) { return dynamic_cast<S*>(&service); }
    template <class S> static Argument<S> argument(const rt::Ref<rt::Object>& service) {
        return {dynamic_cast<S&>(*service)};
    }
    static rt::Ref<rt::Object> construct(std::span<const rt::Ref<rt::Object>> services) {
        return [&]<std::size_t... I>(std::index_sequence<I...>) {
            return rt::make<T>(argument<typename ServiceOf<Needs>::Type>(services[I])...);
        }
        (std::index_sequence_for<Needs...>());
    }
};

rt::Value serviceTableFor(const rt::Value& descriptor);  // throws an APIError for an unknown "version"

}  // namespace game::gs
