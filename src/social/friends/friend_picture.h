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

// Lies on the node of the picture, above the one that stands for everybody else.
class FriendPicture : public engine::Component {
 public:
  FriendPicture();
  ~FriendPicture() override;
  void Describe(engine::Fields& fields) override;

  // Shows it as soon as it is there. `path` is its address, if that is known. Temporary ones are fetched anew
  // after the next start.
  void Show(const std::string& facebookId, const std::string& path = {}, bool isTempImage = false);

  engine::Link<engine::Node> LoadingIndicator;  // seen while it is fetched; may be none

 private:
  bool ShowStored();
  void SetLoading(bool loading);

  const int _number;  // of its place among the pictures in memory
  std::string _facebookId;
};

}  // namespace game
