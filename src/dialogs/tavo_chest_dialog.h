// The dialog in which a chest is opened. The chest drops onto the screen and waits for a tap. Then its prizes
// fly out.
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "data/held_coins.h"
#include "data/reward.h"
#include "engine/ease.h"
#include "engine/routine.h"
#include "ui/fullscreen_dialog.h"

namespace engine {
class Animator;
struct Clip;
class Effect;
class Sprite;
class Template;
}  // namespace engine

namespace game {

class TavoChestItem;

// The dialog for the level chest. Also the base class of the dialogs for other chests.
class TavoChestDialog : public FullscreenDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayDialogInAnimation() override;
  engine::Tween PlayDialogOutAnimation() override;
  void OnDialogClosed() override;

  void OpenChest();
  // Called when the player claims the prizes. Grants them, unless this has already happened, and closes the
  // dialog.
  void ClaimRewards();

  // OnChestClaimed is called when the prizes have been granted. OnCoinsLanded is called later, when the
  // dialog has closed and any coins have reached the counter.
  std::function<void()> OnChestClaimed, OnCoinsLanded;

  engine::Link<engine::Sprite> BackgroundSpriteRenderer, GradientSpriteRenderer;
  engine::Link<engine::Node> Title, OpenButton, ClaimButton;
  engine::Link<engine::Animator> ChestAnimation;
  engine::Link<engine::Node> Circle, ChestTransform;  // the light behind the chest, and the chest
  engine::Link<engine::Effect> ChestFallParticleSystem, ChestOpenBurstParticleSystem;
  engine::Link<engine::Node> ItemsContainer, CardStartPosition;
  const engine::Template* Card = nullptr;
  engine::Curve ScaleCurve, MoveCurve;  // how a card lands

 protected:
  virtual Rewards PrepareRewards() const;
  // Marks the chest as opened, and sends an analytics event.
  virtual void ExecuteOpenChest(const Rewards& rewards);
  // Shows the card with this index flying out of the chest. The next card follows when this one has landed.
  // Returns the card, or null if there are no more.
  virtual TavoChestItem* ShowNextReward(int index);

 private:
  void ShowParticle(const std::string& value);
  void Resume();
  void OnChestAnimationCompleted(const engine::Clip& clip);
  void PlayIdleLater();
  engine::Routine ShowPrizesLater();
  void FlyCard(TavoChestItem& card, int index);
  void OnAllCardsShown();
  void Grant();

  Rewards _rewards;
  std::vector<engine::Link<engine::Node>> _itemList;
  int _idleAnimationCounter = 0;
  bool _isShown = false, _isOpened = false, _isGranted = false, _isClaimed = false;
  HeldCoins _coins;  // coins among the prizes
};

}  // namespace game
