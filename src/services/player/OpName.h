// Names of operations that the game asks the backend to run.
#pragma once
#include <string_view>

namespace game::OpName {

constexpr std::string_view GET_FRIENDS_LEVEL_DATA_OP = "GetFriendsLevelDataOp";
constexpr std::string_view GET_FRIENDS_MAP_DATA_OP = "GetFriendsMapDataOp";
constexpr std::string_view RETRIEVE_INBOX_MESSAGES_OP = "RetrieveInboxMessagesOp";
constexpr std::string_view SEND_REQUEST_TO_FRIENDS_OP = "SendRequestToFriendsOp";
constexpr std::string_view CHECK_DAILY_LOGIN = "CheckDailyLoginOp";

}  // namespace game::OpName
