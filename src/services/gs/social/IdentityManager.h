#pragma once
#include "services/gs/social/DisplayManager.h"

namespace game::gs {

namespace IdentityEvent {
constexpr rt::Message<> ACCOUNTS_CHANGED{"tgIdAccountsChanged"};
}

// The `code` of an APIError from this manager. The error's `name` is the name of the constant.
enum class IdentityError {
    AlreadyAuthorizedError = 1,
    NotPendingError,
    NotAuthorizedError,
    NoActiveAccountError,
    IsActiveError,
    AccountBlacklistedError,
    InvalidAuthCodeError,
    TooManyAuthRequestsError,
    InvalidEmailFormatError,
    EmailSendError,
};

// Connects the player to accounts that are identified by e-mail address. An account is pending until the
// player has entered the code that was sent to the address. Logging in makes it the active account, whose
// id becomes the player's social id. The server decides, and this class copies its responses.
class AsyncOpIdentityManager : public rt::EventDispatcher, private Persistable {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.id.IdentityManager";

    enum class OnLogout { Remember, Forget };
    struct Authorization {
        std::string code;
        bool addToList = false, login = false;
        OnLogout onLogout = OnLogout::Remember;
    };

    AsyncOpIdentityManager(AsyncOpManager& operations, SystemServices& system, Configuration& configuration,
                           StateManager& state, DeviceOnlyPersistence& persistence, DisplayManager& display)
        : _operations(operations), _system(system), _configuration(configuration), _state(state),
          _persistence(persistence), _display(display) {}

    // ---- from the display manager ----
    std::string displayName() const { return _display.displayName(); }
    std::string displayImage() const { return _display.displayImage(); }
    rt::Value displayData() const { return _display.displayData(); }
    void refreshDisplay(Success s, Failure f) { _display.refreshDisplay(s, f); }
    void changeDisplayName(std::string_view name, Success s, Failure f) {
        _display.changeDisplayName(name, s, f);
    }
    void changeDisplayImage(std::string_view url, Success s, Failure f) {
        _display.changeDisplayImage(url, s, f);
    }
    void changeDisplayData(rt::Value data, Success s, Failure f) { _display.changeDisplayData(data, s, f); }
    void changeDisplay(std::string_view name, std::string_view url, rt::Value data, Success s, Failure f) {
        _display.changeDisplay(name, url, data, s, f);
    }
    void getDisplayInfo(const rt::Value& byId, Success, Failure);
    void getFriends(Success, Failure);  // not supported: always fails

    // ---- accounts, by e-mail address ----
    rt::Value accountMappings() const;
    rt::Value authorizedAccounts() const { return byEmail(_record["aa"]); }
    rt::Value pendingAccounts() const { return byEmail(_record["pa"]); }
    bool hasActive() const { return _record["a"].isText(); }
    std::string activeId() const { return _record["am"][_record["a"].text()].toString(); }  // e-mail address

    // ---- games in the configuration's "__gs.id.games" ----
    rt::Value activeGames() const { return games(Activity::Active); }
    rt::Value moreGames() const { return games(Activity::Other); }

    void sync(Success, Failure);
    void getAccountInfo(std::string_view email, Success, Failure);
    void sendAuthCode(std::string_view email, Success, Failure);
    // If the player has a social id, a login is sent only after the message SOCIAL_DISCONNECT. To cause this
    // message, the caller must clear the id with StateManager::setSocialId.
    void authorize(std::string_view email, const Authorization&, Success, Failure);
    void login(std::string_view email, OnLogout, Success, Failure);
    void updateForgetOnLogout(OnLogout, Success, Failure);
    void logout(OnLogout, Success, Failure);
    void forget(std::string_view email, Success, Failure);

protected:
    void build() override;

private:
    enum class Activity { Active, Other };

    std::string_view defaultKey() const override { return "com.vantor.gs.id::AsyncOpIdentityManager-v2"; }
    int persistableVersion() const override { return 1; }
    void recover(std::string_view, int, const rt::Value& blob) override { _record = blob; }
    rt::Value persist(std::string_view) override { return _record; }

    rt::Value byEmail(const rt::Value& accounts) const;
    rt::Value games(Activity) const;
    AsyncOpHelper helper(Success, Failure);
    void change(const AsyncOpHelper&, const std::string& operation, rt::Value params);
    void changeWhenDisconnected(const AsyncOpHelper&, const std::string& operation, rt::Value params);
    void takeAccounts(const rt::Value& answer);
    void connectAs(const std::string& socialId);

    AsyncOpManager& _operations;
    SystemServices& _system;
    Configuration& _configuration;
    StateManager& _state;
    DeviceOnlyPersistence& _persistence;
    DisplayManager& _display;
    PersistenceHandle _handle;
    // a: active id; aa, pa: authorized and pending accounts, by id; ag: active games; am: id -> address
    rt::Value _record = rt::Value::object();
};
using IdentityManager = AsyncOpIdentityManager;

}  // namespace game::gs
