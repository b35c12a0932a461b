// What the reward server says of a player who earns money.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace game {

// Each record lists its members once, by the names that the server gives them.

// The player's account. The token came in two parts with a point between them: requests carry the second one.
struct UserEntity {
  std::string Token, FullToken, TokenPrefix;
  int N1 = 0;               // 1: plays without money
  int Level = 0;            // the one to play next
  int Usd = 0;              // balance in cents
  int GCount = 0;           // withdrawals made
  int Strength = 0;         // lives
  int Seconds = 0;          // until the next life
  int Strength_ = 0;        // most lives
  int Seconds_ = 0;         // from one life to the next
  int DailyADStrength = 0;  // videos for lives still allowed today
  int AdvStrength = 0;      // lives for each
  // The reward that waits to be won.
  int LId = 0, LType = 0, LAmount = 0, LMultiple = 0, LNext = 0;

  bool IsWhole() const { return Strength >= 0; }

  void Fields(auto& field) {
    field("Token", Token), field("FullToken", FullToken), field("TokenPrefix", TokenPrefix);
    field("N1", N1), field("Level", Level), field("Usd", Usd), field("GCount", GCount);
    field("Strength", Strength), field("Seconds", Seconds);
    field("Strength_", Strength_), field("Seconds_", Seconds_);
    field("DailyADStrength", DailyADStrength), field("AdvStrength", AdvStrength);
    field("LId", LId), field("LType", LType), field("LAmount", LAmount);
    field("LMultiple", LMultiple), field("LNext", LNext);
  }
};

// Lives, after a level began or a video was seen.
struct StrengthEntity {
  int Strength = -1;
  int Seconds = 0;
  int DailyADStrength = 0;  // missing where a level began
  bool IsWhole() const { return Strength >= 0; }

  void Fields(auto& field) {
    field("Strength", Strength), field("Seconds", Seconds), field("DailyADStrength", DailyADStrength);
  }
};

// The next reward, once one was claimed. Each win claims one of its own, with its own id, also where it
// brings no money.
struct RewardEntity {
  int Id = 0;
  int Type = 0;      // 2 is money
  int Amount = 0;    // in cents
  int Multiple = 0;  // 2: a video doubles it
  int Next = 0;      // the next level that brings money
  bool IsWhole() const { return Id > 0 && Amount >= 0; }

  void Fields(auto& field) {
    field("Id", Id), field("Type", Type), field("Amount", Amount), field("Multiple", Multiple);
    field("Next", Next);
  }
};

// After a withdrawal that was made or refused.
struct WithdrawEntity {
  int Usd = -1;
  int GCount = -1;
  bool IsWhole() const { return Usd >= 0 && GCount >= 0; }

  void Fields(auto& field) { field("Usd", Usd), field("GCount", GCount); }
};

// From and to a JSON object. None for any other text, and where all is missing or 0, as in the record of a
// player whom the server doesn't know, or something makes no sense: an answer without content must not cost
// the player anything.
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
