#include "cash/rate_us_for_cash.h"

#include "engine/fields.h"
#include "engine/label.h"

namespace game {
namespace {
const engine::Register<RateUsForCash> registered{"RateUsForCash"};
}

void RateUsForCash::Describe(engine::Fields& fields) {
  RateUsDialog::Describe(fields);
  fields("stars", stars);
  fields("Message", Message);
}

void RateUsForCash::ChangeStarsStatus(int num) {
  evaluateNum = num;
  Message->SetTerm(ShouldOpenStore() ? "Dialog_RateUsDialog_Store" : "Dialog_RateUsDialog_Message");
  Paint(stars, num);
}

void RateUsForCash::Paint(const Stars& stars, int num) {
  for (int i = 0; i < int(stars.size()); ++i) stars[size_t(i)]->SetActive(i <= num);
}

}  // namespace game
