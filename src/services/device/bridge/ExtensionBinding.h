#pragma once
#include "services/device/ExtensionContext.h"

#include <map>

namespace game {

// The game's side of one extension. It opens the context, passes itself to the native side, keeps objects
// alive for that side, and claims the tickets with which that side announces its calls. Without the
// extension, or if the extension rejects this object, every call does nothing and returns an empty value.
class ExtensionBinding : public NativeObject {
public:
    bool contextAvailable() const { return bool(_context); }

    Native invoke(std::string_view method, const NativeArguments&) override;  // called by the native side
    std::string qualifiedClassName() const override { return _extensionId + "." + _extensionClass; }

protected:
    using Method = std::function<Native(const NativeArguments&)>;
    using Methods = std::map<std::string, Method, std::less<>>;

    ExtensionBinding(std::string_view extensionId, std::string_view extensionClass)
        : _extensionId(extensionId), _extensionClass(extensionClass) {}

    void build() override;
    virtual Methods nativeMethods() { return {}; }  // what the native side may call, besides the helpers
    virtual std::string_view handOverCall() const { return "setTeskThis"; }
    virtual void onOtherStatus(const StatusEvent&) {}

    Native callDirectly(std::string_view function, const NativeArguments& = {}) const;
    const std::string& extensionId() const { return _extensionId; }
    static Method told(std::function<void(const NativeArguments&)>);  // a method without a result
    static Native callIn(const Methods&, std::string_view method, const NativeArguments&);

    Methods _helpers, _ownersMethods;

private:
    void onStatus(const StatusEvent&);

    std::string _extensionId, _extensionClass;
    rt::Ref<ExtensionContext> _context;
    std::map<int, Native> _pool;
    int _lastId = 0;
};

}  // namespace game
