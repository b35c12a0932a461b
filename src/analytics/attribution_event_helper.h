// Milestones by which the makers see which campaigns bring players who stay. The service knows each by its
// token.
#pragma once

#include <string>

#include "store/billing_product.h"

namespace game {

struct AttributionEventHelper {
  // Levels 1, 5, 15, 30 and 45, each when the account wins it first.
  static void SendLevelEndEvent(int levelNo);
  static void SendLifeAskEvent();
  static void SendTeamJoinEvent();
  // Of the first days after the installation.
  static void SendD1Level25EndEvent();
  static void SendDay1Retention();
  static void SendDay3Retention();
  static void Send3DaysRetention();
  // Something was bought; `product` is none when the store doesn't say what.
  static void SendPurchaseEvent(const BillingProduct* product);
  static void SendFirstPurchaseEvent(const BillingProduct* product);
  // The game server gave the player an account, or knew it. Once in a run.
  static void SendInitLogin(const std::string& senderId, const std::string& userId);
};

}  // namespace game
