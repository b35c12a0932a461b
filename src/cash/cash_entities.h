// Responses from the reward server.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace game {

// The reward server prescribes all names. Fields() lists the members of each record with their JSON names.

// The next reward. It is also the response to a claim. Each level has its own reward with its own id, even if
// it pays no money.
struct RewardEntity {
  int Id = 0;
  int Type = 0;      // 2 is money
  int Amount = 0;    // in cents
  int Multiple = 0;  // 1: pays Amount; 2: pays it twice if the player watches a video
  int Next = 0;      // the next level that pays money
  bool IsValid() const { return Id > 0 && Amount >= 0; }
  bool IsMoney() const { return Type == 2; }
  bool CanBeDoubled() const { return Multiple == 2; }

  void Fields(auto& field) {
    field("Id", Id);
    field("Type", Type);
    field("Amount", Amount);
    field("Multiple", Multiple);
    field("Next", Next);
  }
};

// The player's account. FullToken consists of TokenPrefix, a dot and Token; requests carry only Token.
struct UserEntity {
  std::string Token, FullToken, TokenPrefix;
  int N1 = 0;               // 1: plays without money; 0: earns money
  int Level = 0;            // next level to be won
  int Usd = 0;              // balance in cents
  int GCount = 0;           // number of withdrawals made
  int Strength = 0;         // lives
  int Seconds = 0;          // seconds until the next life
  int Strength_ = 0;        // maximum number of lives
  int Seconds_ = 0;         // seconds needed to regain a life
  int DailyADStrength = 0;  // videos that can still be watched today to earn lives
  int AdvStrength = 0;      // lives per video
  // The reward for the next level, as in RewardEntity.
  int LId = 0;
  int LType = 0;      // 2 is money
  int LAmount = 0;    // in cents
  int LMultiple = 0;  // 2: a video doubles the reward
  int LNext = 0;      // the next level that pays money

  bool IsValid() const { return Strength >= 0; }
  bool EarnsMoney() const { return N1 == 0; }
  RewardEntity NextReward() const { return {LId, LType, LAmount, LMultiple, LNext}; }

  void Fields(auto& field) {
    field("Token", Token);
    field("FullToken", FullToken);
    field("TokenPrefix", TokenPrefix);
    field("N1", N1);
    field("Level", Level);
    field("Usd", Usd);
    field("GCount", GCount);
    field("Strength", Strength);
    field("Seconds", Seconds);
    field("Strength_", Strength_);
    field("Seconds_", Seconds_);
    field("DailyADStrength", DailyADStrength);
    field("AdvStrength", AdvStrength);
    field("LId", LId);
    field("LType", LType);
    field("LAmount", LAmount);
    field("LMultiple", LMultiple);
    field("LNext", LNext);
  }
};

// Response to all requests about lives.
struct StrengthEntity {
  int Strength = -1;        // lives
  int Seconds = 0;          // seconds until the next life
  int DailyADStrength = 0;  // as in UserEntity; may be missing in the response to Gonext
  bool IsValid() const { return Strength >= 0; }

  void Fields(auto& field) {
    field("Strength", Strength);
    field("Seconds", Seconds);
    field("DailyADStrength", DailyADStrength);
  }
};

// Response to a withdrawal request, which may have been accepted or rejected.
struct WithdrawEntity {
  int Usd = -1;     // balance in cents
  int GCount = -1;  // number of withdrawals made
  bool IsValid() const { return Usd >= 0 && GCount >= 0; }

  void Fields(auto& field) {
    field("Usd", Usd);
    field("GCount", GCount);
  }
};

// Convert from and to a JSON object. ReadEntity returns nothing if the text isn't an object, if a required
// value is invalid, or if all fields are missing. Except in a WithdrawEntity, a 0 counts as missing.
template <class Entity>
std::optional<Entity> ReadEntity(std::string_view json);
template <class Entity>
std::string WriteEntity(Entity entity);

extern template std::optional<UserEntity> ReadEntity(std::string_view);
extern template std::optional<StrengthEntity> ReadEntity(std::string_view);
extern template std::optional<RewardEntity> ReadEntity(std::string_view);
extern template std::optional<WithdrawEntity> ReadEntity(std::string_view);
extern template std::string WriteEntity(UserEntity);
extern template std::string WriteEntity(StrengthEntity);
extern template std::string WriteEntity(RewardEntity);
extern template std::string WriteEntity(WithdrawEntity);

}  // namespace game
