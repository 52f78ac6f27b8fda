// Small tasks during the start, for the phone, the stores and the analytics. Game decides when each one runs.
#pragma once
#include <string_view>

namespace game::StartupChores {

void startAttribution();
void registerWithAdNetwork();
void askForAdTrackingConsent();
void startCrashReporter();
void startLocalNotifications();
void reportSession();

void forgetStalePurchaseTime();
void countStartForQuantitySales();

bool checkOSVersion(std::string_view osVersion);  // true for an Android too old for local notifications

}  // namespace game::StartupChores
