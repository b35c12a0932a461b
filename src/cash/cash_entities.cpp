#include "cash/cash_entities.h"

#include <cmath>
#include <limits>
#include <type_traits>

#include "engine/format.h"
#include "engine/value.h"

namespace game {
namespace {

// Returns a number that the server may also send as a string, or NaN if it is invalid.
double AsNumber(const engine::Value& value) {
  if (value.IsString()) return engine::ToNumber<double>(value.AsString()).value_or(NAN);
  return value.AsNumber(NAN);
}

struct Reader {
  const engine::Value& From;
  bool AllowsZeros = false;
  // Whether any field isn't empty or 0. If all are, the object isn't one of the server's records.
  bool HasContent = false;

  // The server may omit zeros. Invalid numbers don't change the field.
  void operator()(const char* name, int& field) {
    const engine::Value& value = From[name];
    if (value.IsNull()) {
      field = 0;
      return;
    }
    const double number = AsNumber(value);
    if (std::abs(number) <= std::numeric_limits<int>::max() && number == std::trunc(number))
      field = int(number);
    HasContent |= AllowsZeros || field != 0;
  }
  void operator()(const char* name, std::string& field) {
    field = From[name].AsString();
    HasContent |= !field.empty();
  }
};

struct Writer {
  engine::Value& To;
  void operator()(const char* name, const auto& field) const { To.Set(name, field); }
};

}  // namespace

template <class Entity>
std::optional<Entity> ReadEntity(std::string_view json) try {
  const engine::Value value = engine::Value::Parse(json);
  if (!value.IsObject()) return {};
  // The response to a rejected withdrawal may be all zeros: no money, and no earlier withdrawals.
  constexpr bool allowsZeros = std::is_same_v<Entity, WithdrawEntity>;
  Reader reader{value, allowsZeros};
  Entity entity;
  entity.Fields(reader);
  if (!reader.HasContent || !entity.IsValid()) return {};
  return entity;
} catch (const engine::ValueError&) {
  return {};
}

template <class Entity>
std::string WriteEntity(Entity entity) {
  engine::Value value = engine::Value::Object();
  const Writer writer{value};
  entity.Fields(writer);
  return value.Text();
}

template std::optional<UserEntity> ReadEntity(std::string_view);
template std::optional<StrengthEntity> ReadEntity(std::string_view);
template std::optional<RewardEntity> ReadEntity(std::string_view);
template std::optional<WithdrawEntity> ReadEntity(std::string_view);
template std::string WriteEntity(UserEntity);
template std::string WriteEntity(StrengthEntity);
template std::string WriteEntity(RewardEntity);
template std::string WriteEntity(WithdrawEntity);

}  // namespace game
