// Offers more moves when the player has run out of them. "Ego" stands for "end-game offer".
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

  // Fills in the offer. Call this right after showing the dialog. `offerNo`: number of the offer in this
  // level, counted from 1. `canBeFree`: see MakeOfferFreeIfDue.
  void SetLevel(Level& level, int offerNo, bool canBeFree);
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
  void ShowCrownWarning(int crownCount);

  int _offerNo = 1;            // from 1 to OfferCount
  int _price = 0, _moves = 0;  // as displayed, even if the server changes them while the dialog is open
  engine::Ref<Level> _level;
  std::string _eventName;
  bool _isAccepted = false;
  bool _isFree = false;
  bool _isPaidByVideo = false;
  bool _hasShownCrownWarning = false;
  engine::Tween _crownWarning;
};

}  // namespace game
