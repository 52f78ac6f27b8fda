// Starts and ends the client. The functions that the game then uses are in Client.cpp.
#include "services/gs/GS.h"

#include "runtime/Runtime.h"
#include "services/ServicesManager.h"
#include "services/gs/core/Bootstrap.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/SystemServices.h"
#include "services/gs/live/Configuration.h"
#include "services/gs/state/FileStore.h"
#include "services/gs/state/StateManager.h"
#include "services/gs/state/StorePersistence.h"

namespace game {

using rt::Value;

static constexpr std::string_view IGNORE_OFFER = "ignoreOfferedState";

GS& Singleton::gs() {
    return service<GS>();
}

void GS::build() {
    EventDispatcher::build();
    _console = rt::make<gs::TraceLogManager>(*_debug);
    prepare();
}

void GS::ending() {
    _furtherClients.clear();
    stop();
}

// Objects may register with `_persistence` before the start. They get their saved data when the store opens.
void GS::prepare() {
    _store = rt::make<FileStore>(_debug);
    _persistence = rt::make<DelayedStorePersistence>(_store);
    _beforeInit = Value::object({{"state", Value::object()}});
    if (!gs::Current::logManager) gs::Current::logManager = _console;
}

void GS::init(const Value& descriptor, rt::Function<void(bool)> ready, const std::string& identifier) {
    if (identifier.empty() ? isInitialized() : getAPI(identifier) != nullptr)
        throw APIError("GS API is already initialized");
    if (!descriptor.isObject()) throw std::invalid_argument("apiDescriptor may not be null");
    if (!ready) throw std::invalid_argument("init callback may not be null");

    if (!identifier.empty()) {
        const auto client = rt::make<GS>();
        client->_isFurtherClient = true;
        client->_debug = _debug;
        client->prepare();
        client->init(Value(descriptor).set("identifier", identifier), std::move(ready));
        _furtherClients[identifier] = client;
        return;
    }

    try {
        start(descriptor);
        gs::Bootstrap& bootstrap = services().get<gs::Bootstrap>();
        const auto caller = std::make_shared<rt::Function<void(bool)>>(std::move(ready));
        bootstrap.callback = guarded([this, caller](bool success) {
            if (success) return onBootstrapped(true, *caller);
            // After a failure, onBootstrapped ends all services, so it must not be called by one of them.
            _running.afterMs(0, [this, caller] { onBootstrapped(false, *caller); });
        });
        _running.afterMs(0, [this] { services().get<gs::Bootstrap>().bootstrap(services()); });
    } catch (const std::exception&) {
        stop();
        prepare();
        throw;
    }
}

void GS::start(const Value& descriptor) {
    _injector = rt::make<gs::Injector>(gs::serviceTableFor(descriptor));
    if (!descriptor["gameId"].toBool()) throw APIError("Missing gameId in API descriptor");
    _injector->initService(Debug::SERVICE, _debug);
    _injector->get<gs::Environment>().init(descriptor);
    _injector->get<gs::SystemServices>();  // throws for an incomplete descriptor, before the store opens
    openStore(descriptor);

    gs::LogManager& log = _injector->get<gs::LogManager>();
    if (!_isFurtherClient) gs::Current::logManager = log;
    _injector->loadPrioritySingletons();
    _stateManager = &_injector->get<gs::StateManager>();
    _configuration = &_injector->get<gs::Configuration>();
    passOnEvents();

    if (_damage && recover("com.vantor.gs.state.LocalState").isAbsent()) _damage = StorageDamage::Lost;
    if (rt::runtime().storage().exists(FRESH_START_MARKER) && _store->initialized()) finishFreshStart();
}

void GS::openStore(const Value& descriptor) {
    constexpr std::string_view PERSISTENCE = "com.vantor.gs.persist.Persistence";
    if (_injector->classOf(AbstractStore::SERVICE) == "com.vantor.gs.store.FileStore") {
        _injector->initService(AbstractStore::SERVICE, _store);
        if (_injector->classOf(PERSISTENCE) == "com.vantor.gs.persist.DelayedStorePersistence")
            _injector->initService(PERSISTENCE, _persistence);
    }
    _store = rt::Ref<AbstractStore>(&_injector->get<AbstractStore>());
    _persistence = rt::Ref<Persistence>(&_injector->get<gs::Mandatory>());

    for (const auto& notice : {STORAGE_LOW, STORAGE_FAILURE, GSEvent::STORAGE_AVAILABLE})
        _running.on(*_store, notice, [this, notice] { send(notice); });
    _running.on(*_store, AbstractStore::DAMAGED, [this] {
        if (!_damage) _damage = StorageDamage::Restored;
        send(STORAGE_DAMAGED);
    });
    _store->open(descriptor);
}

void GS::passOnEvents() {
    constexpr auto STATUS = ConnectionStatusEvent::CONNECTION_STATUS_CHANGED;
    _running.on(_injector->get<gs::Backend>(), STATUS,
                [this, STATUS](const ConnectionStatusEvent& status) { send(STATUS, status); });
    _running.on(*_configuration, rt::CHANGE, [this] { send(CONFIG_CHANGE); });
    for (const auto& message : {GSEvent::SOCIAL_CONNECT, GSEvent::SOCIAL_DISCONNECT})
        _running.on(*_stateManager, message, [this, message] { send(message); });
    for (const auto& message : {GSStateEvent::CHANGE, GSStateEvent::SYNCED, GSStateEvent::RECOVERED})
        _running.on(*_stateManager, message,
                    [this, message](const GSStateEvent& event) { send(message, event); });
    _running.on(*_stateManager, GSStateEvent::RECOVERED_INTERNAL, [this] {
        if (_stateManager->isRecoveryCompleted() && recover(IGNORE_OFFER).toBool())
            persist(IGNORE_OFFER, 0, false);
    });
}

// The store was emptied because the marker file exists. The marker is removed now, or every start would empty
// the store again. IGNORE_OFFER keeps the backend's copy of the old state from coming back.
void GS::finishFreshStart() {
    persist(IGNORE_OFFER, 0, true);
    _store->commit();
    rt::runtime().storage().remove(FRESH_START_MARKER);
}

void GS::onBootstrapped(bool success, const rt::Function<void(bool)>& ready) {
    if (!success) {
        reset();
        return ready(false);
    }
    const auto builtSoFar = _injector->iterateServices<gs::Lifecycle>();
    _running.on(*_injector, gs::Injector::SERVICE_CREATED, [this](const std::string& name) {
        if (auto* service = dynamic_cast<gs::Lifecycle*>(_injector->getService(name).get()))
            service->onStartup();
    });
    for (gs::Lifecycle* service : builtSoFar) service->onStartup();
    ready(true);
}

GS* GS::getAPI(const std::string& identifier) {
    if (identifier.empty()) return isInitialized() ? this : nullptr;
    const auto found = _furtherClients.find(identifier);
    return found != _furtherClients.end() && found->second->isInitialized() ? found->second.get() : nullptr;
}

void GS::reset(const std::string& identifier) {
    if (!identifier.empty()) return void(_furtherClients.erase(identifier));
    _furtherClients.clear();
    stop();
    prepare();
    if (!_isFurtherClient) _debug->clear();
}

void GS::stop() {
    _running.end();
    try {
        _store->commit();
    } catch (const APIError& error) {
        gs::getLogger("com.vantor.gs.GS").error("The last save failed: %s", error.what());
    }
    _stateManager = nullptr;
    _configuration = nullptr;
    _persistence = nullptr;
    _store = nullptr;
    _injector = nullptr;
}

}  // namespace game
