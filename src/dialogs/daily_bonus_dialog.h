// The daily bonus: nine cards lie face down. The player turns one over and gets what is on it.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "data/held_coins.h"
#include "data/reward.h"
#include "engine/ease.h"
#include "engine/routine.h"
#include "ui/fullscreen_dialog.h"

namespace engine {
class Label;
class Sprite;
class Template;
}  // namespace engine

namespace game {

class DailyBonusItem;

class DailyBonusDialog : public FullscreenDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void PlayDialogInAnimation() override;
  engine::Tween PlayDialogOutAnimation() override;
  void OnDialogClosed() override;

  void SetOnDialogClosedCallback(std::function<void()> action) { _onDialogClosed = std::move(action); }
  // Called when the player has picked a card: gives them the reward on it, and turns over all cards.
  void OnItemClicked(int itemId);
  // Called when the player claims the reward: closes the dialog.
  void ClaimDailyBonus();

  const engine::Template* DailyBonusItem = nullptr;
  engine::Link<engine::Node> CardsContainer, ClaimButton;
  engine::Link<engine::Node> DailyBonusTitle, InfoTextContainer;  // slide in from above and from below
  engine::Link<engine::Label> InfoText;
  engine::Link<engine::Sprite> BlackLayerSpriteRenderer;
  std::vector<engine::Link<engine::Sprite>> Grounds;  // backgrounds that cover the map
  engine::Curve TextMoveCurve, CardMoveCurve;

 private:
  void Grant();
  void CreateDailyBonusCards(float startDelay);
  void PlayDealingSounds(float startDelay);
  void EnableCards(bool enabled);
  void SlideIn(engine::Node& node, engine::Vec3 from, float delay) const;
  void ChangeInfoText(std::string key);
  void StartRareIdles();
  engine::Routine PlayRareIdles();
  void ShowFlyingReward();

  std::vector<engine::Link<game::DailyBonusItem>> _dailyBonusItemList;  // all cards, row by row
  Reward _selectedItem;
  HeldCoins _coins;  // the reward, if it consists of coins
  bool _isGranted = false, _isClaimed = false;
  engine::RoutineHandle _rareIdles;
  std::function<void()> _onDialogClosed;
};

}  // namespace game
