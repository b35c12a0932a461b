#include "ui/audio_library.h"
#include "engine/make_enum_names.h"

#include <algorithm>
#include <cctype>
#include <string>

namespace game {
namespace {

using enum AudioTag;

constexpr AudioTag tagsWithClip[] = {
    BoosterAnvil,
    BoosterBoxing,
    BoosterDice,
    BoosterHammerEnter,
    BoosterHammerExit,
    BoosterHammerUse,
    ChestCardFly,
    ChestCardLand,
    ChestCardTurn,
    ChestFly,
    ClassicExplode,
    ComboBombBomb,
    ComboDiscoDisco,
    ComboMerge,
    ComboRocketBombExplode,
    ComboRocketBombSpin,
    ComboRocketRocket,
    FireworkExplode1,
    FireworkExplode2,
    FireworkUp1,
    FireworkUp2,
    GoalBannerIn,
    GoalBannerOut,
    InvalidTap,
    ItemSpecialBomb,
    ItemSpecialCreate,
    ItemSpecialDiscoExplode,
    ItemSpecialDiscoRay,
    ItemSpecialRocket,
    RemainingPlace,
    RemainingThrow,
    StarChestOpen1,
    StarChestOpen2,
    StarChestOpen3,
    UiBuyBooster,
    UiClick,
    UiClose,
    UiCoinCollect,
    UiEpisodeUnlockCelebration,
    UiEpisodeUnlockLand,
    UiGameplayStar1,
    UiGameplayStar2,
    UiGameplayStar3,
    UiGoalComplete,
    UiLevelUnlock,
    UiLifeFill,
    UiLifeCollect,
    UiPopupStar1,
    UiPopupStar2,
    UiPopupStar3,
    SpecialItemPlace,
    CrownInfoDialogFill,
    CrownInfoDialogParticle,
    CrownEgoDialog,
    DailyBonusCardFly,
    DailyBonusCardTurn,
    DailyBonusCardLand,
    LevelWinCoinReward,
    ChestCardCountIncrease,
};

// Converts the name of a tag or jingle: "UiGameplayStar1" becomes "ui_gameplay_star_1". Only for names
// without numbers above 9, because each digit becomes a word.
std::string SnakeCase(std::string_view name) {
  std::string result;
  for (char c : name) {
    if (!result.empty() && !std::islower(c)) result += '_';
    result += char(std::tolower(c));
  }
  return result;
}

}  // namespace

const engine::AudioClip* AudioLibrary::Find(AudioTag tag, int variant) {
  if (std::ranges::find(tagsWithClip, tag) == std::end(tagsWithClip)) return nullptr;
  if (tag == ChestCardLand) tag = UiLifeFill;
  std::string name = SnakeCase(engine::NameOf<AudioTag, AudioTagCount>(tag));
  if (tag == ClassicExplode) name += "_" + std::to_string(1 + variant % ExplosionClipCount);
  return engine::AudioClip::Find(name);
}

const engine::AudioClip* AudioLibrary::Find(Stingers stinger) {
  const std::string_view name = engine::NameOf<Stingers, StingerCount>(stinger);
  return name.empty() ? nullptr : engine::AudioClip::Find(SnakeCase(name));
}

}  // namespace game
