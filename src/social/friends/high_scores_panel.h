// Strip with the friends' scores in a level, at the lower edge of the screen. It belongs to the dialogs
// before and after the level.
#pragma once

#include <functional>
#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "wire/leaderboard_messages.h"

namespace engine {
class Label;
class Sprite;
class Template;
}  // namespace engine

namespace game {

class HighscoreFriendDisplay;
class ScrollController;

// Shows the friends' scores. If the player isn't connected to Facebook, shows a button for connecting
// instead. If there is nothing to show, the panel is hidden.
class HighScoresPanel : public engine::Component {
 public:
  // The type of dialog to which the panel belongs.
  enum class Type { Lost = -1, Prelevel, Win };
  // Shows the scores of a level in the dialog's panel, if it has one.
  static void Show(const engine::Node& dialog, int levelNo, Type type);

  void Describe(engine::Fields& fields) override;
  void OnEnabled() override;
  void OnFrame() override;

  void ConnectButtonClicked();

  engine::Link<engine::Sprite> Strip;
  engine::Link<engine::Node> ConnectFacebookButton;
  const engine::Template* FriendDisplayReference = nullptr;
  engine::Link<engine::Label> LoadingText;
  engine::Link<game::ScrollController> ScrollController;

 private:
  struct FacebookFriendItem {
    wire::FriendScore Score;
    int Order;
    float PosX;
    engine::Link<HighscoreFriendDisplay> Display{};  // null while the card is off-screen
  };

  void Init(int levelNo, Type type);
  void RefreshHighscorePanel();
  void Slide(bool in);
  void UpdateLayout();
  void ShowOnly(const engine::Node* part);
  void GetScores();
  void PlaceFriendScores();
  void UpdateVisibleCards();
  engine::Link<HighscoreFriendDisplay> GetFriendDisplay();

  int _levelNo = 0;
  Type _type = Type::Prelevel;
  bool _isInitialized = false, _areFriendsRequested = false, _isLoaded = false;
  double _requestStartTime = 0;
  float _slideProgress = 0;  // progress of sliding in, from 0 to 1
  float _width = 0;          // width of the screen, in the panel's own units
  std::vector<FacebookFriendItem> _friendList;
  std::vector<engine::Link<HighscoreFriendDisplay>> _friendDisplayPool;
};

}  // namespace game
