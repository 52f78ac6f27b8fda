#include "services/device/phone/Extension.h"

#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/device/HostMachine.h"
#include "services/texts/TextManager.h"

namespace game {
namespace {

constexpr std::pair<std::string_view, Platforms> PLATFORM_NAMES[] = {
    {"android", ANDROID}, {"amazon", AMAZON}, {"ios", IOS}, {"desktop", DESKTOP}, {"web", WEB}};

bool isPlayed(int platforms) {
    const std::string_view played = Singleton::gameConfig().descriptor["platform"].text();
    return std::ranges::any_of(
        PLATFORM_NAMES, [&](const auto& known) { return known.first == played && platforms & known.second; });
}

void writeDown(std::string_view function, const NativeArguments& given) {
    auto& calls = Phone::script().calls;
    if (!calls) return;
    rt::Value plain = rt::Value::array();
    for (const Native& argument : given.all())
        plain.add(argument.value.isAbsent() ? nullptr : argument.value);
    (*calls)[std::string(function)].push_back(plain);
}

}  // namespace

// ---- the connection to the game ----

rt::Ref<ExtensionContext> ExtensionContext::open(std::string_view id, std::string_view) {
    return Extensions::open(id);
}

std::optional<std::string> ExtensionContext::getExtensionDirectory(std::string_view id) {
    const auto found = Extensions::all().find(id);
    const int platforms = found == Extensions::all().end() ? PHONES : found->second.platforms;
    if (!isPlayed(platforms) || Phone::script().uninstalled.contains(id)) return std::nullopt;
    return "extensions/" + std::string(id);
}

std::map<std::string, Extensions::Installed, std::less<>>& Extensions::all() {
    static std::map<std::string, Installed, std::less<>> installed;
    return installed;
}

rt::Ref<Extension> Extensions::open(std::string_view id) {
    const auto found = all().find(id);
    if (found == all().end() || !ExtensionContext::getExtensionDirectory(id)) return nullptr;
    const rt::Ref<Extension> extension = found->second.make();
    extension->_keptAs = found->second.keptAs;
    extension->_form = found->second.form;
    extension->_functions = extension->functions();
    return extension;
}

// ---- calls from the game ----

Native Extension::call(std::string_view function, Arguments given) {
    if (function == "setTeskThis" || function == "setCorvaleThis") {
        if (Phone::script().failing.contains(function)) throw ArgumentError("The extension refuses the game");
        _game = given.at(0).object;
        opened();
        return {};
    }
    if (function == "claimTicket") {
        if (const auto ticket = _tickets.extract(given[0].toInt())) ticket.mapped()();
        return {};
    }
    if (!_functions.contains(function))
        throw ArgumentError("The extension has no function " + std::string(function));

    try {
        Native answer = perform(function, given);
        if (_form == Form::Bridge)
            answer.value = rt::Value::object({{"status", 0}}).set("result", answer.value);
        return answer;
    } catch (const std::runtime_error& error) {
        if (_form == Form::Direct) return {};
        return rt::Value::object({{"status", -1}})
            .set({"error", "message"}, std::string(function) + " failed")
            .set({"error", "error", "message"}, error.what());
    }
}

Native Extension::perform(std::string_view function, Arguments given) {
    writeDown(function, given);
    if (Phone::script().failing.contains(function)) throw std::runtime_error("it was told to");
    return Phone::script().ignored.contains(function) ? Native() : _functions.find(function)->second(given);
}

Extension::Function Extension::does(std::function<void(Arguments)> action) {
    return [action = std::move(action)](Arguments given) {
        action(given);
        return Native();
    };
}

Extension::Function Extension::answers(rt::Value result) {
    return [result](Arguments) { return result; };
}

// ---- calls to the game ----

void Extension::issueTicket(std::function<void()> work) {
    _tickets[++_lastTicket] = std::move(work);
    send(STATUS, {"TICKET", std::to_string(_lastTicket)});
}

void Extension::later(std::function<void()> work, double seconds) {
    afterMs(std::llround(seconds * 1000), [this, work = std::move(work)] { issueTicket(work); });
}

Native Extension::tellNow(std::string_view method, Arguments given) {
    const rt::Ref<NativeObject> game = _game.lock();
    if (!game) return {};
    return _form == Form::Direct ? game->invoke(method, given)
                                 : game->invoke("tk3MethodHandler", given.after(method));
}

void Extension::tell(std::string method, NativeArguments given) {
    for (int time = Phone::script().tellsTwice ? 2 : 1; time > 0; --time)
        later([this, method, given] { tellNow(method, given); });
}

void Extension::ask(Question question, std::function<void(const Answer&)> answered) {
    Phone::instance().ask(std::move(question), guarded([this, answered](const Answer& answer) {
                              issueTicket([answered, answer] { answered(answer); });
                          }));
}

void Extension::raise(std::string level, std::string code) {
    afterMs(0, [this, status = StatusEvent{std::move(level), std::move(code)}] { send(STATUS, status); });
}

Extension::Retained Extension::retain(const Native& callback) {
    return {callback.object ? tellNow("__retainObject", {callback}).value.toInt() : 0};
}

void Extension::callBack(Retained callback, NativeArguments given) {
    later([this, callback, given] {
        const rt::Ref<NativeObject> function = tellNow("__getObject", {callback.id}).object;
        release(callback);
        for (int time = Phone::script().tellsTwice ? 2 : 1; function && time > 0; --time)
            function->invoke("call", given);
    });
}

void Extension::release(Retained callback) {
    if (callback.id) raise("RELEASE", std::to_string(callback.id));
}

// ---- saved data, and the phone's state ----

const rt::Value& Extension::kept() {
    if (!_kept) _kept = Phone::kept(_keptAs);
    return *_kept;
}

void Extension::keep(std::string_view key, rt::Value value) {
    if (kept()[key] != value) Phone::keep(_keptAs, _kept->set(key, std::move(value)));
}

std::string Extension::text(std::string_view key) {
    return Singleton::textManager().getText(key);
}

bool Extension::isOnline() {
    return HostMachine::instance().hasNetworkLink();
}

}  // namespace game
