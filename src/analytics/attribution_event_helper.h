// Reports milestones to the attribution service, to find out which campaigns bring players who stay. The
// service identifies each milestone by a token.
#pragma once

#include <string>

#include "store/billing_product.h"

namespace game {

struct AttributionEventHelper {
  // Reports a win of level 1, 5, 15, 30 or 45, once per account.
  static void SendLevelEndEvent(int levelNo);
  static void SendLifeAskEvent();
  static void SendTeamJoinEvent();
  // Report milestones of the first days after the installation. SendDay3Retention: the player has returned on
  // the third day. Send3DaysRetention: the player has returned on all of the first three days.
  static void SendD1Level25EndEvent();
  static void SendDay1Retention();
  static void SendDay3Retention();
  static void Send3DaysRetention();
  // Report a purchase. `product`: null if the store doesn't list the product.
  static void SendPurchaseEvent(const BillingProduct* product);
  static void SendFirstPurchaseEvent(const BillingProduct* product);
  // Reports, once per run, that the game server has created or found the player's account.
  static void SendInitLogin(const std::string& senderId, const std::string& userId);
};

}  // namespace game
