#pragma once
#include "data/ClassRegistry.h"
#include "data/DataUtils.h"
#include "services/gs/core/APIError.h"
#include "services/gs/core/Environment.h"

#include <memory>

namespace game::gs {

// An operation of the server that can also run on the device.
struct AsyncOp {
    virtual ~AsyncOp() = default;
    virtual rt::Value execute(const rt::Value& params) = 0;
};

struct SyncOpServices {};

// One named change of the player's state, in protocol 1. Throws an exception to refuse the change.
struct SyncOp {
    virtual ~SyncOp() = default;
    virtual void execute(rt::Value& state, const rt::Value& params, SyncOpServices&) = 0;
};

// Registers an operation's class:
// `const OpClasses<SyncOp>::Entry ENTRY{"com.vantor.gs.currency.UpdateCurrencyOp",
// std::make_unique<UpdateCurrencyOp>};`
template <class Op> using OpClasses = rt::ClassRegistry<std::unique_ptr<Op>()>;

// If a class name begins with ".", the descriptor's "package" is added before it.
class TypeResolver {
public:
    explicit TypeResolver(const Environment& environment)
        : _package(environment.startupInfo()["package"].toString()) {}

    template <class Op> const typename OpClasses<Op>::Factory* findType(std::string name) const {
        if (name.starts_with('.')) name.insert(0, _package);
        if (const auto* factory = OpClasses<Op>::find(name)) return factory;
        throw APIError("Unable to locate type %s", name);
    }

private:
    std::string _package;
};

enum class ClassNames { Required, Optional };

// Creates the operations that the descriptor lists. The list's key is the factory's name followed by "s". All
// errors are APIErrors.
template <class Op> class ClassFactory {
public:
    ClassFactory(std::string name, const Environment& environment,
                 ClassNames classNames = ClassNames::Required)
        : _name(std::move(name)), _resolver(environment), _classNames(classNames) {
        const rt::Value& entries = environment.startupInfo()[_name + "s"];
        if (!entries.isNothing() && !entries.isObject())
            throw APIError("Invalid %s configuration '%ss', expected 'object' got '%s'", _name, _name,
                           rt::DataUtils::typeName(entries));
        for (const auto& [entry, spec] : entries.members()) addFactory(entry, spec);
    }

    void addFactory(const std::string& name, const rt::Value& spec) {
        if (!spec.isObject()) throw APIError("Invalid spec for %s named '%s'", _name, name);
        if (spec["class"].isText())
            _resolver.findType<Op>(spec["class"].toString());
        else if (_classNames == ClassNames::Required)
            throw APIError("Spec for '%s' missing class attribute", name);
        _specs.set(name, spec);
    }

    const rt::Value& specFor(std::string_view name) const { return _specs[name]; }
    bool canInstantiate(std::string_view name) const { return specFor(name)["class"].isText(); }
    std::unique_ptr<Op> instantiate(std::string_view name) const {
        if (!canInstantiate(name)) throw APIError("%s named '%s' not found", _name, name);
        return (*_resolver.findType<Op>(specFor(name)["class"].toString()))();
    }

private:
    std::string _name;
    TypeResolver _resolver;
    ClassNames _classNames;
    rt::Value _specs;
};

}  // namespace game::gs
