#pragma once
#include "services/gs/Debug.h"

#include <map>

namespace game {

enum class StorageDamage { Restored, Lost };  // Restored: replaced by an earlier copy

// Everything that the client saves, by key, and the rules for when it starts afresh. Subclasses decide where
// it is saved.
class AbstractStore : public rt::EventDispatcher {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.store.Store";
    static constexpr rt::Message<> INITIALIZED{"gsStorageInitialized"};
    static constexpr rt::Message<> ABOUT_TO_WRITE{"gsStorageAboutToWrite"};  // listeners may still set values
    static constexpr rt::Message<> STORAGE_LOW{"gsStorageLow"};
    static constexpr rt::Message<> STORAGE_FAILURE{"gsStorageFailure"};  // sent for each write that fails
    static constexpr rt::Message<> STORAGE_AVAILABLE{"gsStorageAvailable"};
    static constexpr rt::Message<> DEACTIVATED{"gsStoreDeactivated"};  // only for the first failure in a row
    static constexpr rt::Message<> REACTIVATED{"gsStoreReactivated"};
    static constexpr rt::Message<StorageDamage> DAMAGED{"gsStorageDamaged"};

    using Written = std::function<void(bool success)>;

    explicit AbstractStore(rt::Ref<Debug> debug = nullptr) : _debug(std::move(debug)) {}

    virtual void open(const rt::Value& descriptor) = 0;  // listen for DAMAGED before calling it
    bool initialized() const { return _initialized; }
    bool hasValue(std::string_view key) { return !getValue(key).isAbsent(); }
    const rt::Value& getValue(std::string_view key);

    void setValue(std::string_view key, rt::Value, Written = {});
    void delValue(std::string_view key, Written written = {}) { setValue(key, {}, std::move(written)); }
    void clear();
    virtual void commit() = 0;  // returns when everything has been written, or has failed
    virtual void commitSoon() { commit(); }
    const std::string& lastError() const { return _lastError; }  // of the last write that failed

protected:
    using Values = std::map<std::string, rt::Value, std::less<>>;

    // `descriptor` is the one that GS::init was given. The store is emptied if the descriptor has "reset". If
    // its "http.url" names another server than before, that server's store takes the place of this one.
    void initStore(Values, const rt::Value& descriptor);

    void forgetLoadedValues() { _values.clear(); }
    void noteError(std::string error) { _lastError = std::move(error); }

    enum class Old { Delete, KeepAside };
    virtual rt::Value loadValue(const std::string& key) = 0;
    virtual void didUpdateStore(const std::string& key, Written) = 0;
    virtual void clearStore(Old) = 0;

private:
    void checkDebugReset();
    bool isAnotherInstallation(const rt::Value& identifiers, const rt::Value& descriptor);

    const rt::Ref<Debug> _debug;
    Values _values;
    std::string _lastError;
    bool _initialized = false;
};

}  // namespace game
