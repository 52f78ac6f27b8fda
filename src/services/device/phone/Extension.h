// An extension of the pretend phone: a table of functions, registered in its own file.
//
//     class PretendTorch : public Extension {
//         Functions functions() override {
//             return {{"isLit", [this](Arguments) { return kept()["lit"]; }},
//                     {"light", does([this](Arguments) { keep("lit", true); tell("onLit"); })}};
//         }
//     };
//     const Extensions::Entry<PretendTorch> ENTRY{"com.example.torch", "torch", Form::Bridge, PHONES};
//
// Its descriptor is content/extensions/<id>/META-INF/NEX/extension.xml.
#pragma once
#include "services/device/phone/Phone.h"

namespace game {

enum class Form {
    Bridge,  // the game gets results as {status, result, error}, and is called through "tk3MethodHandler"
    Direct,  // the game gets plain results, and its methods are called by name
};

enum Platforms {
    ANDROID = 1,
    AMAZON = 2,
    IOS = 4,
    DESKTOP = 8,
    WEB = 16,
    PHONES = ANDROID | AMAZON | IOS,
    EVERYWHERE = 31
};

class Extension : public ExtensionContext {
public:
    Native call(std::string_view function, const NativeArguments& = {}) override;

protected:
    using Arguments = const NativeArguments&;
    using Function = std::function<Native(Arguments)>;
    using Functions = std::map<std::string, Function, std::less<>>;

    virtual Functions functions() = 0;  // if one of them throws, only that call fails
    virtual void opened() {}            // from now on the game can be called

    static Function does(std::function<void(Arguments)>);  // a function without a result
    static Function nothing() { return answers({}); }
    static Function answers(rt::Value result);

    // ---- calls to the game: `retain` and `tellNow` call it at once, the others a moment later ----
    void later(std::function<void()>, double seconds = 0);
    void tell(std::string method, NativeArguments = {});
    void ask(Question, std::function<void(const Answer&)>);
    void raise(std::string level, std::string code = {});

    // A callback of the game, which exists until it is called or released.
    struct Retained {
        int id = 0;
    };
    Retained retain(const Native& callback);
    void callBack(Retained, NativeArguments);
    void release(Retained);

    Native tellNow(std::string_view method, Arguments);

    // ---- saved data; save changes before the game is told about them ----
    const rt::Value& kept();
    void keep(std::string_view key, rt::Value);

    static std::string text(std::string_view key);  // in the player's language
    static bool isOnline();

private:
    friend struct Extensions;
    Native perform(std::string_view function, Arguments);
    void issueTicket(std::function<void()>);

    std::string _keptAs;
    Form _form = Form::Bridge;
    Functions _functions;
    rt::Weak<NativeObject> _game;
    std::map<int, std::function<void()>> _tickets;
    int _lastTicket = 0;
    std::optional<rt::Value> _kept;
};

struct Extensions {
    struct Installed {
        std::string keptAs;
        Form form;
        int platforms;
        rt::Ref<Extension> (*make)();
    };

    template <class T> struct Entry {
        Entry(const char* id, const char* keptAs, Form form, int platforms) {
            all()[id] = {keptAs, form, platforms, []() -> rt::Ref<Extension> { return rt::make<T>(); }};
        }
    };

    static std::map<std::string, Installed, std::less<>>& all();
    static rt::Ref<Extension> open(std::string_view id);
};

}  // namespace game
