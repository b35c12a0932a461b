// Settings that a level stores for a single piece, such as its cage, its wall or its colour.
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
  // Reads the properties that the level stores with the piece. Ignores unknown keys and malformed numbers.
  explicit ItemProperties(std::span<const MapFieldEntry> entries);

  bool HasFrame = false;  // the piece is in a cage
  // The next four fields are only for blasters and walls. Capacity is the number of cubes to collect. If
  // several blasters or several walls have the same colour, the one with the lowest Order is filled first.
  int Capacity = 0;
  int Order = 0;
  game::Direction Direction = game::Direction::None;
  game::MatchType MatchType = game::MatchType::Yellow;
  std::string WallGroup;  // the piece is behind a wall of this group; empty for none
  // Position of the wall's sign relative to the middle of the wall, and size of the sign.
  engine::Vec2 Offset{0, 0};
  float Scale = 1;
};

}  // namespace game
