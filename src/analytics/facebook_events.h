// Events that are reported to Facebook, if the game has a key for that service.
#pragma once

#include <string>

#include "analytics/outside_services.h"

namespace game {

struct FacebookEvents {
  static void SendSpentCredits(int amount) { Send("fb_mobile_spent_credits", std::to_string(amount)); }
  static void SendInitiatedCheckout() { Send("fb_mobile_initiated_checkout"); }
  static void SendAchievedLevel(int levelNo) { Send("fb_mobile_level_achieved", std::to_string(levelNo)); }
  static void SendCompletedRegistration() { Send("fb_mobile_complete_registration"); }
  static void SendPurchase(const std::string& amount, const std::string& currency) {
    SendToService("Facebook", "purchase", {{"amount", amount}, {"currency", currency}});
  }

 private:
  static void Send(const char* event) { SendToService("Facebook", event); }
  static void Send(const char* event, std::string sum) {
    SendToService("Facebook", event, {{"sum", std::move(sum)}});
  }
};

}  // namespace game
