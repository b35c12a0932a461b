#include "map/map_lives_display.h"

#include <limits>
#include <utility>

#include "data/life_status_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "shell/string_format_utils.h"
#include "ui/dialog_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
const engine::Register<MapLivesDisplay> registered{"MapLivesDisplay"};

void OfferLives(std::string_view dialog) {
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  if (lives.CurrentLifeData().LivesCount >= lives.MaximumLifes()) return ToastManager::ShowTerm("LifesFull");
  DialogManager::Instance()->ShowDialog(dialog);
}

// Returns the number of lives. Unlimited lives count as more than any number.
int CountLives() {
  const LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  return lives.GetUnlimitedLifeTime() > 0 ? std::numeric_limits<int>::max() : lives.GetNumberOfLives();
}

}  // namespace

void MapLivesDisplay::Describe(engine::Fields& fields) {
  fields("LivesCount", LivesCount);
  fields("TimeLeft", TimeLeft);
  fields("Heart", Heart);
  fields("LifeCollectParticle", LifeCollectParticle);
  fields.Action("OnAddLifeClick", [] { OfferLives("NoLivesLeftMapDialog"); });
  fields.Action("OnAddLifeClickInCashMap", OfferVideo);
}

void MapLivesDisplay::OfferVideo() { OfferLives("OutOfLiivesInCashMapDialog"); }

void MapLivesDisplay::OnStart() {
  Refresh();
  _lives = CountLives();
  TimerHelper::RegisterTimer(*this);
}

void MapLivesDisplay::OnFrame() {
  const int before = std::exchange(_lives, CountLives());
  if (_lives == before) return;
  Refresh();
  if (_lives > before) _hitEffect.Play(Heart->Host(), nullptr, *LifeCollectParticle);
}

void MapLivesDisplay::OnPause(bool paused) {
  if (!paused) Refresh();
}

void MapLivesDisplay::Refresh() {
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  const int unlimitedSeconds = lives.GetUnlimitedLifeTime();
  const LifeData now = lives.CurrentLifeData();
  const bool isUnlimited = unlimitedSeconds > 0;
  Heart->Picture = engine::Picture(isUnlimited ? "ui/heart_infinity" : "ui/heart");
  LivesCount->SetText(isUnlimited ? "" : std::to_string(now.LivesCount));
  if (isUnlimited)
    TimeLeft->SetText(StringFormatUtils::FormatSeconds(unlimitedSeconds));
  else if (now.LivesCount >= lives.MaximumLifes())
    TimeLeft->SetTerm("Full");
  else
    TimeLeft->SetText(StringFormatUtils::FormatSeconds(now.TimeLeft));
}

}  // namespace game
