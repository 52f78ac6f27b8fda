// The messages that the client's services send to each other and to the game.
#pragma once
#include "data/Value.h"
#include "runtime/core/Message.h"

namespace game {

namespace GSEvent {
constexpr rt::Message<> CONFIG_CHANGE{"gsConfigChange"};
constexpr rt::Message<> CLIENT_ID_CHANGE{"gsClientIdChange"};
constexpr rt::Message<> STORAGE_LOW{"gsStorageLow"};
constexpr rt::Message<> STORAGE_FAILURE{"gsStorageFailure"};
constexpr rt::Message<> STORAGE_AVAILABLE{"gsStorageAvailable"};
constexpr rt::Message<> STORAGE_INITIALIZED{"gsStorageInitialized"};
constexpr rt::Message<> SOCIAL_CONNECT{"gsSocialConnect"};
constexpr rt::Message<> SOCIAL_DISCONNECT{"gsSocialDisconnect"};
constexpr rt::Message<> MAP_READY{"mapReady"};
constexpr rt::Message<> PLAY_SCREEN{"playScreen"};
constexpr rt::Message<> STORE_DEACTIVATED{"gsStoreDeactivated"};
constexpr rt::Message<> STORE_REACTIVATED{"gsStoreReactivated"};
constexpr rt::Message<> GAME_LOCALE_CHANGED{"gameLocaleChanged"};
}  // namespace GSEvent

struct GSStateEvent {
    static constexpr rt::Message<GSStateEvent> CHANGE{"gsStateChange"};  // the backend changed the state
    static constexpr rt::Message<GSStateEvent> SYNCED{"gsStateSynced-internal"};
    static constexpr rt::Message<GSStateEvent> RECOVERED{"gsStateRecovered"};
    static constexpr rt::Message<GSStateEvent> RECOVERED_INTERNAL{"gsStateRecoveredInternal"};

    bool isSocialConnected = false;
    rt::Value recoveredState;  // the backend's copy, offered to a device without a state
};

// Events that the server sends, with their data. Events that are not listed here are passed on, too.
namespace GSServerEvent {
constexpr rt::Message<rt::Value> FB_TRANS_COMPLETE{"VANTOR_FB_TRANS_COMPLETE"};
constexpr rt::Message<rt::Value> CLAN_CONNECT{"VANTOR_CLAN_CONNECT"};
constexpr rt::Message<rt::Value> CLAN_CHANGE{"VANTOR_CLAN_CHANGE"};
constexpr rt::Message<rt::Value> CLAN_DISCONNECT{"VANTOR_CLAN_DISCONNECT"};
constexpr rt::Message<rt::Value> CLAN_USER_CHANGE{"VANTOR_CLAN_USER_CHANGE"};
}  // namespace GSServerEvent

struct ConnectionStatusEvent {
    static constexpr rt::Message<ConnectionStatusEvent> CONNECTION_STATUS_CHANGED{
        "connectionStatusChangedEvt"};

    bool connectionAvailable = false;
};

}  // namespace game
