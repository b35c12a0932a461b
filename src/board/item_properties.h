// What a level says of one piece besides its kind.
#pragma once

#include <span>
#include <string>

#include "engine/math.h"
#include "levels/direction.h"
#include "levels/match_type.h"

namespace game {

struct MapFieldEntry;

struct ItemProperties {
  ItemProperties() = default;
  // From the list that the level keeps with the piece. Unknown keys mean nothing; an entry whose number can't
  // be read is skipped and logged.
  explicit ItemProperties(std::span<const MapFieldEntry> entries);

  bool HasFrame = false;  // it stands in a cage
  // Of blasters and walls: the cubes that they take in, their place in the queue, their colour.
  int Capacity = 0;
  int Order = 0;
  game::Direction Direction = game::Direction::None;
  game::MatchType MatchType = game::MatchType::Yellow;
  std::string WallGroup;  // a wall of this group stands over it; empty: none
  // Where the wall's fireworks hang, and how large they are.
  engine::Vec2 Offset{0, 0};
  float Scale = 1;
};

}  // namespace game
