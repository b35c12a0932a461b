// Everything that stands on the board: cubes, special items, obstacles, things to collect.
#pragma once

#include <cstdint>

#include "board/sorting.h"
#include "engine/component.h"
#include "engine/math.h"
#include "engine/object.h"
#include "engine/picture.h"
#include "engine/signal.h"
#include "engine/tween.h"
#include "levels/direction.h"
#include "levels/item_types.h"

namespace engine {
class Template;
}

namespace game {

class CanCastShadowComponent;
class Cell;
class CollectAnimation;
class FallAnimation;
class FallListener;
class ItemResources;
class Level;
class ParticlePlayer;
class SpecialItem;
class TessaryGrid;
struct ItemDescription;

// How much a piece is worth a fireworks rocket: the lowest priority is served first, NA never. The hinted
// ones are cubes that would make a special item.
enum class FireworksPriority { NA = -1, P0, P0_Hinted, P1, P1_Hinted, P2, P2_Hinted };

// A piece. It stands in a cell (Cell::CurrentItem) or lies over one (Cell::CellItem).
//
// Life: the level builder makes it from its template or takes it from a pool, then calls Configure,
// AfterPoolInit and OnItemCreated, and puts it into a cell. It leaves by StartExplode, StartCollect,
// StartCollectToItem or by a flight into a special item, all of which end in RemoveSelf. Whoever keeps a
// piece across frames keeps a Ref, which reads none once the piece was removed.
//
// The virtual functions are what the board asks and tells every piece. A kind overrides those in which it
// differs from the answers given here, and registers itself by its class name for its template.
class Item : public engine::Component {
 public:
  Item();
  ~Item() override;
  void Describe(engine::Fields& fields) override;

  // --- Making ---

  // Takes over the variant that the level or a group asks for: colour, direction, number of layers.
  virtual void Configure(const ItemDescription& description) {}
  // Sets back what an earlier use has left. Kinds that keep more state than this class set it back here.
  virtual void AfterPoolInit();
  // Joins the level: counts itself on the board and takes the resources of its kind.
  virtual void OnItemCreated(Level& level);
  // The first board stands. Pieces over several cells join their neighbours, generators get ready what they
  // will throw.
  virtual void OnBoardBuilt() {}

  engine::Ref<Level> CurrentLevel;
  // What its kind plays and shows; lives as long as the scene.
  engine::Link<ItemResources> Resources;

  // --- Kind ---

  virtual ItemType GetItemType() const = 0;
  virtual MatchType GetMatchType() const { return MatchType::None; }
  // Rockets, bombs, disco balls and combos.
  virtual bool IsSpecialItem() const { return false; }
  // The hits that it still takes.
  virtual int GetLayerCount() const { return 1; }

  // --- Place ---

  Cell* CurrentCell() const;
  // Moves the piece into a cell, or out of its cell (none). Cell and piece always name each other.
  virtual void SetCurrentCell(Cell* cell);
  // It stands in another cell, or what covers its cell has changed: it is drawn in the order of its row.
  virtual void OnCellChanged();
  // False when something covers its cell; set each time it changes its cell.
  bool IsActive = true;

  virtual bool CanFall() const { return true; }
  // Never leaves its cell: whatever is above it stays there, too.
  virtual bool StaysForGood() const { return false; }
  // On its way down to its cell. The cell holds it already.
  bool IsFalling = false;
  // Came in from above and has not landed yet.
  bool FilledNewly = false;
  // Either of them: nobody sees it in its cell yet.
  bool IsOnItsWay() const { return IsFalling || FilledNewly; }
  // Sends it on to a cell below.
  void AppendFallAnimation(Cell& target);
  virtual void OnFallUpdated() {}
  virtual void OnFallEnded() {}
  // Something landed on it.
  virtual void ReactToUpperFall() {}
  // Added at the first fall and kept.
  engine::Link<FallAnimation> CurrentFallAnimation;
  // What its picture does at the start and the end of a fall; may be none.
  engine::Link<game::FallListener> FallListener;

  // --- Questions of the board ---

  // Whether it forms groups with its colour.
  virtual bool CanBeMatchable() const { return false; }
  // A tap on a piece that refuses only makes it wobble.
  virtual bool CanBeTapped() const { return true; }
  virtual bool CanShuffle() const { return false; }
  virtual bool CanBePaint() const { return false; }
  virtual bool CanBeCapturedByJelly() const { return false; }
  virtual bool CanBeInsideBubble() const { return true; }
  virtual bool CanBeReplacedByPreLevelBooster() const { return false; }
  virtual bool CanBeEffectedByDiscoBall() const { return true; }
  virtual bool CanBeExplodedBySpecialItem() const { return true; }
  virtual bool CanBeExplodedByBooster() const { return true; }
  // Whether the player spends one by tapping it: not where that would change nothing.
  virtual bool BoosterAnvilCanBeUsed() const { return true; }
  virtual bool BoosterBoxingGloveCanBeUsed() const { return true; }
  virtual bool BoosterHammerCanBeUsed() const { return true; }
  // Whether it is an ICanShowCurrentlyUnderTap.
  virtual bool CanShowCurrentlyUnderTap() const { return false; }

  // --- Explosion ---

  // Whether a group of that colour hits it from the next cell.
  virtual bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const { return false; }
  // A group of that colour is about to hit it from the next cell.
  virtual void InformToBeExplodedByMatch(MatchType color) {}
  // A special item, a booster (none) or a rocket (none) is about to hit its cell from that side.
  virtual void InformToBeExplodedBySpecialItem(SpecialItem* source, Direction from) {}
  // One hit. True when the piece gives way; false when it refuses or only loses a layer. It takes one hit a
  // frame unless more are forced.
  virtual bool TryExplode(bool forceSameFrame);
  // Drops it to its last layer, before a blaster breaks it.
  virtual void RemoveAllLayers() {}
  // A blaster flies through its cell.
  virtual void ExplodeByBlasterItem();
  // The piece that stays behind in the cell when this one gives way, or none; and the same without taking it
  // out.
  virtual Item* ExtractSubItem() { return nullptr; }
  virtual Item* GetSubItem() const { return nullptr; }
  // It stayed behind and now stands in the cell: for it the board is built only now.
  virtual void OnSubItemCreated() { OnBoardBuilt(); }

  // Frame of its last hit; 0 for never.
  uint64_t LatestExplode = 0;
  // Frame in which a cage or a wall set it free: in that frame its neighbours don't hit it.
  uint64_t MasterItemExplode = 0;
  // What is about to hit it; set by boosters and disco balls.
  ExplodeReason ToBeExplodedBy = ExplodeReason::None;

  // --- Score ---

  virtual int GetScore() const { return 10; }
  // Whether it raises the score by itself when it explodes. Whoever collects its points prevents that.
  virtual bool CanRaiseScore() const { return _canRaiseScoreOnExplode; }
  virtual void PreventRaiseScore() { _canRaiseScoreOnExplode = false; }
  virtual void AllowRaiseScore() { _canRaiseScoreOnExplode = true; }
  // Whether hits that it survives earn points: in general, and now.
  virtual bool CanGenerateScoreOnEachTryExplode() const { return false; }
  virtual bool CanGenerateScoreThisTurn() const { return true; }
  // Whether it earns points when it is gone after a hit that it refused.
  virtual bool CanGenerateScoreWithoutExplode() const { return false; }

  // --- Leaving ---

  // Its own explosion: sound, sparks, removal.
  virtual void StartExplode();
  // Whether it flies to its goal; else it explodes and the goal is counted at once.
  virtual bool CanBeCollectedWithAnimation() const { return false; }
  // Sets off towards its goal and leaves the board.
  virtual void StartCollect();
  // The flight to the goal, prepared and not started.
  virtual CollectAnimation* GetCollectItem();
  // Sets off towards the blaster or wall that takes in its colour, else to its goal. `reference` is the cell
  // that it comes from; `isSpecialItem` tells that it was on its way into a special item.
  void StartCollectToItem(Cell* reference, bool isSpecialItem);
  virtual void PlayExplodeAudio();
  virtual void PlayOnExplodeStartedAnimation();
  // Takes it off the board: back to its pool, or destroyed at the end of the frame. Once for each use.
  virtual void RemoveSelf();
  // What has to end before it is removed: CleanUpResources, its fall, its wobble.
  virtual void OnBeforeRemove();
  // Raised once when it is removed, then forgotten. For effects that hang on it.
  engine::Signal<> CleanUpResources;
  // Removed, though the engine may still hold it for this frame. A cell whose piece was removed counts as
  // empty.
  bool ReCycled = false;

  // --- Looks ---

  // The child that holds its pictures: wobbles and squashes move that, never the piece.
  engine::Link<engine::Node> RelativeContainer;
  virtual void ChangeSorting(Sorting sorting) = 0;
  virtual Sorting GetSorting() const = 0;
  // Lifts it over its neighbours, and puts it back.
  virtual void BringToFront() {}
  virtual void SendToBack() {}
  // Shows its state again after it was switched off: its clips have begun anew.
  virtual void UpdateView() {}
  // The short wobble of a tap that does nothing.
  virtual void PlayWrongMove();
  // Ends the wobble and the fall at their ends.
  void StopOtherAnimations();
  // Moves it to another cell at once, and flies its picture there.
  void DoShuffleAnimation(Cell& target, Cell* old);

  // Whether it throws a shadow on the piece below, and whether one shows on it.
  virtual bool CanCastShadow() const { return false; }
  virtual bool CanShadowDrop() const { return false; }
  // None unless it can cast a shadow.
  CanCastShadowComponent* GetShadowCaster() const;

  // --- Fireworks ---

  // Rockets on their way to it. Some kinds share one count among all their pieces.
  virtual int& IncomingFireworksRocketCount() { return _incomingFireworksRocketCount; }
  // NA when enough rockets are on their way; a bubble over it takes one more.
  virtual FireworksPriority GetFireworksPriority();
  // A rocket was sent to it; answers what it is worth to the next one.
  virtual FireworksPriority SelectedByFireworks();
  virtual void HitByFireworks();
  // What the rocket follows; none: it flies to the cell.
  virtual Item* GetFireworksTarget() { return this; }
  virtual engine::Vec3 GetFireworksPositionOffset() const { return {0, 0, 0}; }

  // --- For pieces that lie over a cell ---

  virtual Cell* GetMasterCell() const { return nullptr; }
  virtual void SetMasterCell(Cell* cell) {}
  // The board is complete.
  virtual void OnCellGridChange(TessaryGrid& grid) {}
  // Something falls behind it.
  virtual void UpdateOnFallBehind() {}
  // Told to the piece below: what covered its cell has exploded.
  virtual void OnCellItemExploded() {}

 protected:
  // Plays the sound, or at its place the effect, with that number among the resources of its kind.
  void PlayAudio(size_t index) const;
  ParticlePlayer* PlayParticle(size_t index, bool playAuto = true) const;
  // The same effect, painted for a colour.
  void PlayParticle(size_t index, MatchType color) const;
  // The same effect on the piece: it moves and ends with it.
  ParticlePlayer* PlayParticleOnItem(size_t index);
  // The flight to the goal of its kind, from a place of the world; without a picture it shows that of the
  // goal. Some kinds fly in a template of their own.
  CollectAnimation* PrepareFlight(engine::Vec3 from, engine::Picture picture,
                                  const engine::Template* flight = nullptr);
  // Whether it was hit in this frame already; if not, it is now.
  bool AlreadyHit(bool forceSameFrame);
  // The wobble of PlayWrongMove on another of its nodes.
  void PlayWrongMove(engine::Node& moved);

 private:
  engine::Ref<Cell> _currentCell;
  engine::Tween _wrongAnimation;
  mutable engine::Link<CanCastShadowComponent> _shadowCaster;
  int _incomingFireworksRocketCount = 0;
  bool _createByFactory = false;
  bool _canRaiseScoreOnExplode = true;
};

}  // namespace game
