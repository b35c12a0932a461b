#include "cash/rate_us_for_cash.h"

#include "engine/fields.h"

namespace game {
namespace {
const engine::Register<RateUsForCash> registered{"RateUsForCash"};
}

void RateUsForCash::Describe(engine::Fields& fields) {
  RateUsDialog::Describe(fields);
  fields("stars", stars);
}

void RateUsForCash::ChangeStarsStatus(int num) {
  evaluateNum = num;
  Paint(stars, num);
}

void RateUsForCash::Paint(const Stars& stars, int num) {
  for (int i = 0; i < int(stars.size()); ++i) stars[size_t(i)]->SetActive(i <= num);
}

}  // namespace game
