// A stored level: the board with its pieces, the moves, the goals and the pieces that fall in from above.
// These are plain records, which wire/codec.h reads and writes. The level builder creates the board from
// them.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace game {

struct MapFieldEntry {
  std::optional<std::string> key;
  std::optional<std::string> value;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, key);
    field.Required(2, value);
  }
};

// The piece in a cell, or a member of a group of pieces.
struct TiledObjectMetaData {
  int32_t Id = 0;  // a TiledEditorId; on a cell, 0 means that the cell doesn't exist and 9 that it is empty
  int32_t Ratio = 0;  // weight among the members of a group, 0 counts as 1; unused on a cell
  std::vector<MapFieldEntry> Properties;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, Id);
    field.Required(2, Ratio);
    field.Repeated(3, Properties);
  }
};

struct CellMetaData {
  std::optional<TiledObjectMetaData> TiledObject;
  int32_t BubbleCount = 0;  // more than 0: there is a bubble on the cell
  int32_t CellItemId = 0;   // TiledEditorId of the piece's cover, 0 for none
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Optional(1, TiledObject);
    field.Required(2, BubbleCount);
    field.Optional(3, CellItemId);
  }
};

struct GoalMetaData {
  std::optional<std::string> Name;
  int32_t Count = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, Name);
    field.Required(2, Count);
  }
};

// A group from which pieces are chosen at random, for the initial board and for the refill.
struct GroupMetaData {
  std::optional<std::string> Name;  // "group" and its number, 1 to 11
  int32_t Ratio = 0;                // weight among the groups that fill the same column
  bool ConditionAndIsUsed = false;  // not used by the game
  int32_t GeneratePerTurn = 0;      // maximum number of pieces per turn, 0 for no limit
  std::vector<TiledObjectMetaData> Items;
  std::vector<MapFieldEntry> Conditions;  // "countofduck", "<3": only while there are fewer than 3 ducks
  int32_t DropInterval = 0;               // above 0: a piece enters after more than this many explosions
  std::vector<int32_t> DropPosList;       // columns that the group fills; empty for all
  int32_t UseForDrop = 0;                 // 1: used for the refill; otherwise only for the initial board
  std::string BarrelWeights;              // weights in a barrel: "b:3,d:1" for bombs and disco balls
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, Name);
    field.Required(2, Ratio);
    field.Required(3, ConditionAndIsUsed);
    field.Required(4, GeneratePerTurn);
    field.Repeated(5, Items);
    field.Repeated(6, Conditions);
    field.Optional(7, DropInterval);
    field.Repeated(8, DropPosList);
    field.Optional(9, UseForDrop);
    field.Optional(10, BarrelWeights);
  }
};

// Not used by the game, which has its own tutorials. Kept so that no data is lost when a level is read and
// written again.
struct TutorialMetaData {
  int32_t Level = 0;
  std::vector<int32_t> Highlights;
  std::optional<std::string> Text;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, Level);
    field.Repeated(2, Highlights);
    field.Required(3, Text);
  }
};

struct LevelMetaData {
  std::optional<std::string> Name;
  int32_t Width = 0;
  int32_t Height = 0;  // rows in CellList: the board, a separator and the rows that fall in first
  int32_t MoveCount = 0;
  std::vector<GoalMetaData> GoalList;
  std::vector<CellMetaData> CellList;  // row by row from the top, each from left to right
  std::vector<GroupMetaData> GroupList;
  std::vector<int32_t> Stars;  // scores for the first, second and third star
  std::optional<TutorialMetaData> Tutorial;
  std::vector<int32_t> PotionColorData;  // colours of potions (0 to 5); if empty, those of the groups' cubes
  std::vector<int32_t> TubeColorData;    // not used by the game
  std::string UnknownFields;

  // Returns the index in CellList of a cell, whose column and row are counted from the lower left.
  size_t CellIndex(int x, int y) const { return size_t(x + (Height - 1 - y) * Width); }

  void Fields(auto& field) {
    field.Required(1, Name);
    field.Required(2, Width);
    field.Required(3, Height);
    field.Required(4, MoveCount);
    field.Repeated(5, GoalList);
    field.Repeated(6, CellList);
    field.Repeated(7, GroupList);
    field.Repeated(8, Stars);
    field.Optional(9, Tutorial);
    field.Repeated(10, PotionColorData);
    field.Repeated(11, TubeColorData);
  }
};

// Throws a wire::Error if the board is too small or too large, or if the number of cells doesn't match its
// size.
void CheckSizes(const LevelMetaData& level);

// Returns the number of rows of the board: those below the separator, or all rows if there is none.
int BoardHeight(const LevelMetaData& level);

}  // namespace game
