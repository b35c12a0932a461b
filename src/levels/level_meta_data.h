// A level as it is stored: the board with its pieces, the moves, the goals and what falls in from above.
// These are plain records; the level builder makes the board from them. wire/codec.h writes and reads them.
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

// An object on a cell, or a member of a group.
struct TiledObjectMetaData {
  int32_t Id = 0;  // a TiledEditorId; on a cell, 0 means that the cell doesn't exist and 9 that it is empty
  int32_t Ratio = 0;  // the weight among the members of a group, 0 counts as 1; means nothing on a cell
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
  int32_t CellItemId = 0;   // the TiledEditorId of what covers the cell's item, 0 for nothing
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

// A source of items, for the first board and for the refill.
struct GroupMetaData {
  std::optional<std::string> Name;  // "group" and its number, 1 to 11
  int32_t Ratio = 0;                // the weight among the groups that feed the same column
  bool ConditionAndIsUsed = false;  // kept for the level editor
  int32_t GeneratePerTurn = 0;      // at most so many items in one turn, 0 for no limit
  std::vector<TiledObjectMetaData> Items;
  std::vector<MapFieldEntry> Conditions;  // "countof" and an item's name, with an operator and a number
  int32_t DropInterval = 0;  // more than 0: one item each time more than so many have exploded since the last
  std::vector<int32_t> DropPosList;  // the columns that it feeds, none for all
  int32_t UseForDrop = 0;            // 1: it feeds the refill; else it only serves the first board
  std::string BarrelWeights;         // what a barrel releases: "b:3,d:1" for bombs and disco balls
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

// Kept for the level editor; the game has its own tutorials.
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
  int32_t Height =
      0;  // rows in CellList: the board's, and above it a separator and the rows that fall in first
  int32_t MoveCount = 0;
  std::vector<GoalMetaData> GoalList;
  std::vector<CellMetaData> CellList;  // row by row from the top, each from left to right
  std::vector<GroupMetaData> GroupList;
  std::vector<int32_t> Stars;  // the scores of the first, second and third star
  std::optional<TutorialMetaData> Tutorial;
  std::vector<int32_t> PotionColorData;  // colours (0 to 5) of the potions; none: the colours of the groups
  std::vector<int32_t> TubeColorData;    // kept for the level editor
  std::string UnknownFields;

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

// Throws wire::Error that names what is wrong when no board can be made from a record of these sizes.
void CheckSizes(const LevelMetaData& level);

// The rows of the board: those below the separator, or all when there is none.
int BoardHeight(const LevelMetaData& level);

}  // namespace game
