// The round picture of a friend, on a row or a card.
#pragma once

#include <string>

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Node;
class Sprite;
}  // namespace engine

namespace game {

// Shows a friend's picture in the sprite on the same node. Until the picture has been loaded, the sprite is
// empty, and the default picture behind it is visible.
class FriendPicture : public engine::Component {
 public:
  FriendPicture();
  ~FriendPicture() override;
  void Describe(engine::Fields& fields) override;

  // Shows a friend's picture as soon as it has been downloaded. `path`: its URL, if known. A temporary
  // picture is downloaded again after the next start.
  void Show(const std::string& facebookId, const std::string& path = {}, bool isTempImage = false);

  engine::Link<engine::Node> LoadingIndicator;  // visible during the download; may be null

 private:
  bool ShowStored();
  void SetLoading(bool loading);

  const int _number;  // part of the picture's name in memory
  std::string _facebookId;
};

}  // namespace game
