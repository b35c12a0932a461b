// Offers more moves when the player has run out of them.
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

// Offers more moves. Each further offer in a level costs more and adds more pieces to the board. If the
// player declines while crowns are at stake, they are warned once.
class EgoDialog : public SimpleDialog {
 public:
  // Number of different offers, each of which has its own template. Later offers in a level repeat the last
  // one.
  static constexpr int OfferCount = 5;

  // Offers more moves for the level.
  static void Show(Level& level);

  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayDialogInAnimation() override;
  engine::Tween PlayDialogOutAnimation() override;
  void OnFrame() override;
  void OnDialogClosed() override;
  void OnDestroyed() override;
  bool CanCloseOnBlackPanelTouch() const override { return false; }

  // Fills in the offer. Call this right after showing the dialog. `index`: number of the offer in this level,
  // counted from 1.
  void SetLevel(Level& level, int index, bool shouldCheckFreeEgo);
  void OnBuyClicked();
  void OnRewardVideoClick();
  void OnFreeClicked();
  // Declines the offer, or only closes the dialog if the offer has been accepted. May show an advert.
  void Close() override;

  engine::Link<engine::Label> UserCoins, CostText, MoveCountText, InfoText;
  // VideoButton is only visible if there are adverts.
  engine::Link<engine::Node> BuyButton, FreeButton, VideoButton;
  engine::Link<TimeToRead> Cross;
  // RemoveFromDialog: the description of the offer. CrownRushTransform: replaces the description with a
  // warning about losing crowns. CrownSpeech: part of that warning.
  engine::Link<engine::Node> RemoveFromDialog, CrownRushTransform, CrownSpeech;
  engine::Link<CrownDisplay> CrownStages;

 private:
  void AnimateBoughtMoves();
  void ShowMoveCount();
  void MakeOfferFreeIfDue();
  void Accept();
  void ShowCrownWarning(int stage);

  int _egoId = 1;
  int _price = 0, _moves = 0;  // as displayed, even if the server changes them while the dialog is open
  engine::Ref<Level> _level;
  std::string _eventName;
  bool _purchaseDone = false;
  bool _isFreeEgo = false;
  bool _isRewardShow = false;
  bool _closeEgoDialog = false;  // the next call to Close doesn't warn about lost crowns
  engine::Tween _crownSequence;
};

}  // namespace game
