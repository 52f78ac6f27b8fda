/*
 * Defines four exhibits for the gallery. Each brings the game to its hub and then has a service
 * open one of the phone's sheets: a permission request, a notification, the help articles or a
 * conversation.
 */
#include "services/ServicesManager.h"
#include "services/device/Helpshift.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/phone/Phone.h"
#include "support/Gallery.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

const Exhibit PERMISSION{"permission", [](Player& game) {
                             game.toHub();
                             // The empty answer decides nothing, so the request stays on show.
                             game.phone().alwaysAnswer("permission", "");
                             Singleton::vantorMobile().registerForNotifications();
                         }};

const Exhibit NOTIFICATION{"notification", [](Player& game) {
                               game.toHub();
                               game.phone().alwaysAnswer("notification", "");
                               Singleton::vantorMobile().presentLocalNotificationNow(rt::Value().set(
                                   "alertBody", "Your hearts are full again. The pier is thirsty!"));
                           }};

const Exhibit ARTICLES{"help_articles", [](Player& game) {
                           game.toHub();
                           help::FAQWindow articles;
                           // Without a conversation window the articles would come without their
                           // contact button.
                           articles.conversationWindow.emplace();
                           Singleton::service<Helpshift>().show(articles);
                       }};

const Exhibit CONVERSATION{"help_conversation", [](Player& game) {
                               game.toHub();
                               // Queued before the window opens: it sends a first message, so that
                               // the exhibit shows a conversation already begun.
                               game.phone().willAnswer("help", "send", "My lemon is stuck.");
                               Singleton::service<Helpshift>().show(help::ConversationWindow());
                           }};

}  // namespace
