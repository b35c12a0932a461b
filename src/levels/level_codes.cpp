#include "levels/level_codes.h"

#include <algorithm>
#include <map>

#include "engine/format.h"
#include "levels/item_catalogue.h"

namespace game {
namespace {

using enum TiledEditorId;

constexpr std::string_view colors = "yrbgpo";  // in the order of MatchType
constexpr int CrateLayers = 3, LastGroup = 11;

const std::map<std::string_view, TiledEditorId> codes = {
    {".", None},
    {"-", Empty},
    {"+", Empty},  // part of the big piece to the left or below
    {"y", SolidColor1},
    {"r", SolidColor2},
    {"b", SolidColor3},
    {"g", SolidColor4},
    {"p", SolidColor5},
    {"o", SolidColor6},
    {"RH", RocketHorizantal},
    {"RV", RocketVertical},
    {"BO", Bomb},
    {"ba", Balloon},
    {"d1", Duck1},
    {"d2", Duck2},
    {"d3", Duck3},
    {"d4", Duck4},
    {"d5", Duck5},
    {"GD", GiantDuck},
    {"c1", Crate},
    {"c2", CrateLayer1},
    {"c3", CrateLayer2},
    {"ha", MagicHat},
    {"lb", LightBulb},
    {"je", Jelly},
    {"pi", Pinata},
    {"CT", CanToss},
    {"eg", EasterEgg},
    {"GP", GiantPinata},
    {"oy", Oyster},
    {"S4", Soda4},
    {"S5", Soda5},
    {"wm", WaterMelon},
    {"mc", MetalCrate},
    {"f1", Fish1},
    {"f2", Fish2},
    {"ho", Honey},
    {"jo", DiamondOpen},
    {"jc", DiamondClose},
    {"bb", Billboard},
    {"e1", BalloonGenerator1},
    {"e2", BalloonGenerator2},
    {"so", Soap},
    {"mo", MoleItem},
    {"pe", PenguinItem},
    {"bh", BirdHouse},
    {"br", BarrelItem},
    {"st", Stone},
    {"uf", UfoItem},
    {"to", HanoiItem},
    {"gi", GiftItem},
    {"co", CoconutItem},
    {"fw", FireworksItem},
};

// Types that exist in several colours, by the first letter of their codes. The second letter is the colour.
const std::map<char, ItemType> coloredTypes = {{'D', ItemType::DiscoBall},
                                               {'A', ItemType::ColoredBalloon},
                                               {'S', ItemType::ColoredSoda},
                                               {'P', ItemType::Potion},
                                               {'V', ItemType::Vase}};

std::optional<TiledEditorId> VariantAt(ItemType type, size_t index) {
  const auto& ids = GetItemInfo(type).EditorIds;
  return index < ids.size() ? std::optional(ids[index]) : std::nullopt;
}

// Reads the code of a coloured piece. For example, "Dy" is a yellow disco ball, and "y1" is a yellow crate
// with one layer.
std::optional<TiledEditorId> ParseColoredPiece(std::string_view code) {
  if (code.size() != 2) return std::nullopt;
  const auto type = coloredTypes.find(code[0]);
  const bool isCrate = type == coloredTypes.end();
  const size_t color = colors.find(isCrate ? code[0] : code[1]);
  if (color == colors.npos) return std::nullopt;
  if (!isCrate) return VariantAt(type->second, color);
  const int layers = code[1] - '0';
  if (layers < 1 || layers > CrateLayers) return std::nullopt;
  return VariantAt(ItemType::ColoredCrate, color * CrateLayers + size_t(layers) - 1);
}

}  // namespace

std::optional<TiledEditorId> ParsePieceCode(std::string_view code) {
  if (code.empty()) return std::nullopt;
  if (const auto known = codes.find(code); known != codes.end()) return known->second;
  if (const auto colored = ParseColoredPiece(code)) return colored;
  if (const auto group = engine::ToNumber<int>(code); group && *group >= 1 && *group <= LastGroup)
    return TiledEditorId(Index(Group1) + *group - 1);
  const auto names = EnumNames(TiledEditorId());
  const auto name = std::find(names.begin(), names.end(), code);
  if (name == names.end()) return std::nullopt;
  return TiledEditorId(name - names.begin());
}

std::string GetPieceCode(TiledEditorId piece) {
  if (const GroupId group = AsGroupId(piece); group != GroupId::None)
    return engine::ToText(Index(group) - Index(GroupId::Group1) + 1);
  if (piece == Empty) return "-";  // `codes` also contains "+" for Empty
  for (const auto& [code, known] : codes)
    if (known == piece) return std::string(code);
  for (const auto& [letter, kind] : coloredTypes)
    if (const int color = VariantOf(kind, piece); color >= 0) return {letter, colors[size_t(color)]};
  if (const int variant = VariantOf(ItemType::ColoredCrate, piece); variant >= 0)
    return {colors[size_t(variant / CrateLayers)], char('1' + variant % CrateLayers)};
  return std::string(Name(piece));
}

char GetColorCode(MatchType color) { return colors[size_t(Index(color))]; }

MatchType ParseColorCode(std::string_view letter) {
  const size_t color = letter.size() == 1 ? colors.find(letter) : colors.npos;
  return color == colors.npos ? MatchType::None : MatchType(color);
}

}  // namespace game
