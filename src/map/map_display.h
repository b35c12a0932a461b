// An icon in one of the two columns beside the map: an event, or a bonus.
#pragma once

#include <optional>

#include "engine/component.h"
#include "engine/enum_names.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/object.h"

namespace game {

class MapDisplayController;

enum class MapSide { Left, Right };
engine::ValueNames EnumNames(MapSide);

// Shown by switching its node on; the others make room.
class MapDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnEnabled() override;
  void OnDisabled() override;

  // Whether it may stand in the other column when its own one is full.
  virtual bool CanBeSwapped() const { return false; }

  // Shows it or not, as things stand.
  virtual void Prepare() {}
  // The player comes from a level and brought so many stars, maybe none: icons that count them show it.
  virtual void PlayStarCollectAnimation(int starCount) {}

  // Puts it into its column: so many icons stand above it, with so much room between them in addition.
  void SetDisplayPosition(int order, float heightOffset, float horizontalPosition);
  // The arrow of a tutorial that points at the icon and goes along with it, so far below it.
  void SetTutorialMembers(engine::Node& arrow, float arrowOffset);

  engine::Link<game::MapDisplayController> MapDisplayController;
  game::MapSide MapSide = game::MapSide::Left;
  float HeightOffset = 0;  // more room above it

 private:
  void ResetTutorialArrowPosition();

  std::optional<engine::Vec3> _startPosition;  // at the top of its column
  engine::Ref<engine::Node> _tutorialArrowContainer;
  float _arrowOffset = 0;
};

}  // namespace game
