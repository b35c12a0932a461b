// How the player's friends did in a level: a strip at the lower edge of the screen, below the dialogs before
// and after that level.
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

// Stays away from players without Facebook where the game doesn't know Facebook, and where there is nothing
// to show.
class HighScoresPanel : public engine::Component {
 public:
  // Which dialog it belongs to.
  enum class Type { Lost = -1, Prelevel, Win };
  // Shows that level on the strip of a dialog that has one.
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
    engine::Link<HighscoreFriendDisplay> Display{};  // none while it is out of sight
  };

  void Init(int levelNo, Type type);
  void RefreshHighscorePanel();
  void Slide(bool in);
  void Place();
  void ShowOnly(const engine::Node* part);
  void GetScores();
  void PlaceFriendScores();
  void ShowVisible();
  engine::Link<HighscoreFriendDisplay> GetFriendDisplay();

  int _levelNo = 0;
  Type _type = Type::Prelevel;
  bool _inited = false, _friendsRequested = false, _placed = false;
  double _requestStartTime = 0;
  float _in = 0;     // how far it has slid in, up to 1
  float _width = 0;  // of the screen, in its own units
  std::vector<FacebookFriendItem> _friendList;
  std::vector<engine::Link<HighscoreFriendDisplay>> _friendDisplayPool;
};

}  // namespace game
