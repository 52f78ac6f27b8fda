#pragma once
#include "services/device/ExtensionContext.h"

#include <map>

namespace game {

// The game's side of one extension. It opens the context, passes itself to the native side, and keeps objects
// alive for that side. To call the game, the native side first sends a "TICKET" event. This class then calls
// "claimTicket", and during that call the native side calls the game. Without the extension, or if the
// extension rejects this object, every call does nothing and returns an empty value.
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
    virtual Methods nativeMethods() { return {}; }  // methods of the subclass that the native side calls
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
