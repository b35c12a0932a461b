// Offers more moves when they are spent.
#pragma once

#include <string>
#include <vector>

#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

class CrownDisplay;
class Level;
class TimeToRead;

// Slides in from the left. With each offer in a level the price rises, and with it what is placed on the
// board besides. A player who turns it down with crowns at stake is warned once.
class EgoDialog : public SimpleDialog {
 public:
  // There are so many steps, each with a template of its own; later offers repeat the last one.
  static constexpr int StepCount = 5;

  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayDialogInAnimation() override;
  engine::Tween PlayDialogOutAnimation() override;
  void OnFrame() override;
  void OnDialogClosed() override;
  void OnDestroyed() override;
  bool CanCloseOnBlackPanelTouch() const override { return false; }

  // Fills in the offer with that number, counted from 1. Called by the opener right after the dialog is
  // shown.
  void SetLevel(Level& level, int index, bool shouldCheckFreeEgo);
  void OnBuyClicked();
  void OnRewardVideoClick();
  void OnFreeClicked();
  // Turns the offer down, or goes when it was taken.
  void Close() override;

  engine::Link<engine::Label> UserCoins, CostText, MoveCountText, InfoText;
  // The video is offered only where there are adverts.
  engine::Link<engine::Node> BuyButton, FreeButton, VideoButton;
  engine::Link<TimeToRead> Cross;
  // What the offer is about; it makes room for the warning.
  engine::Link<engine::Node> RemoveFromDialog, CrownRushTransform, CrownSpeech;
  engine::Link<CrownDisplay> CrownStages;

 private:
  void SendMoves();
  void ShowMoveCount();
  void CheckFreeEgo();
  void Accept();
  void WarnOfCrowns(int stage);

  int _egoId = 1;
  int _price = 0, _moves = 0;  // as they are shown, also when the test changes meanwhile
  engine::Ref<Level> _level;
  std::string _eventName;
  bool _purchaseDone = false;
  bool _isFreeEgo = false;
  bool _isRewardShow = false;
  bool _closeEgoDialog = false;  // no warning any more
  engine::Tween _crownSequence;
};

}  // namespace game
