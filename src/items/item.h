// Base class of all pieces on the board: cubes, special items, obstacles and collectables.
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

// Priority of a piece as a target of fireworks rockets. Rockets choose the lowest value; NA means that the
// piece isn't a target at the moment. The hinted values are mainly for cubes whose group would create a
// special item.
enum class FireworksPriority { NA = -1, P0, P0_Hinted, P1, P1_Hinted, P2, P2_Hinted };

// A piece on the board. It is in a cell (Cell::CurrentItem), covers one (Cell::CellItem), or is inside a cage
// or wall (GetSubItem).
//
// Life cycle: the level builder creates the piece from its template or takes it from a pool, then calls
// Configure, AfterPoolInit and OnItemCreated, and puts the piece into a cell. It usually leaves the board
// through StartExplode, StartCollect or StartCollectToItem, or by merging into a special item. All of these
// end in RemoveSelf. To keep a piece across frames, use a Ref, which becomes null when the piece is removed.
//
// The board queries and notifies pieces through the virtual functions. A subclass overrides those that differ
// from the defaults given here, and registers its class name for use in its template.
class Item : public engine::Component {
 public:
  Item();
  ~Item() override;
  void Describe(engine::Fields& fields) override;

  // --- Creation ---

  // Applies the variant that the level or a group specifies: colour, direction, number of layers.
  virtual void Configure(const ItemDescription& description) {}
  // Resets the state left over from an earlier use. Subclasses with more state override this function.
  virtual void AfterPoolInit();
  // Adds the piece to the level: updates the number of pieces of this type, and sets Resources.
  virtual void OnItemCreated(Level& level);
  // Called when all pieces of the initial board exist. Stones, billboards and walls then link up with their
  // neighbours.
  virtual void OnBoardBuilt() {}

  engine::Ref<Level> CurrentLevel;
  // Sounds, effects and pictures that all pieces of this type share. They live as long as the scene.
  engine::Link<ItemResources> Resources;

  // --- Type ---

  virtual ItemType GetItemType() const = 0;
  virtual MatchType GetMatchType() const { return MatchType::None; }
  // True for rockets, bombs, disco balls and combos.
  virtual bool IsSpecialItem() const { return false; }
  // Number of hits left until the piece breaks.
  virtual int GetLayerCount() const { return 1; }

  // --- Cell and falling ---

  Cell* CurrentCell() const;
  // Moves the piece into a cell; null takes it out of its cell. Cell and piece always refer to each other.
  virtual void SetCurrentCell(Cell* cell);
  // Called when the piece has moved to another cell, or to restore its normal drawing order. Updates the
  // drawing order, which depends on the row.
  virtual void OnCellChanged();
  // False if something covered the cell when OnCellChanged was last called.
  bool IsActive = true;

  virtual bool CanFall() const { return true; }
  // Whether the piece never leaves its cell, so that the pieces above it can't fall past it.
  virtual bool IsPermanent() const { return false; }
  // Whether the piece is falling from one cell to a lower one. Its current cell is already the lower one.
  bool IsFalling = false;
  // Whether the piece has entered the board from above and hasn't landed yet.
  bool FilledNewly = false;
  // Whether the piece is still falling to its cell.
  bool IsMoving() const { return IsFalling || FilledNewly; }
  // Makes the piece fall to a lower cell. If it is already falling, it continues to this cell.
  void AppendFallAnimation(Cell& target);
  virtual void OnFallUpdated() {}
  virtual void OnFallEnded() {}
  // Called when another piece has landed on this one.
  virtual void ReactToUpperFall() {}
  // Animation of the piece's falls. Created at the first fall and then reused.
  engine::Link<FallAnimation> CurrentFallAnimation;
  // Animates the piece at the start and end of a fall; may be null.
  engine::Link<game::FallListener> FallListener;

  // --- Capabilities ---

  // Whether the piece forms groups with pieces of the same colour.
  virtual bool CanBeMatchable() const { return false; }
  // If this returns false, a tap only makes the piece wobble.
  virtual bool CanBeTapped() const { return true; }
  virtual bool CanShuffle() const { return false; }
  virtual bool CanBePaint() const { return false; }
  virtual bool CanBeCapturedByJelly() const { return false; }
  virtual bool CanBeInsideBubble() const { return true; }
  virtual bool CanBeReplacedByPreLevelBooster() const { return false; }
  virtual bool CanBeEffectedByDiscoBall() const { return true; }
  virtual bool CanBeExplodedBySpecialItem() const { return true; }
  virtual bool CanBeExplodedByBooster() const { return true; }
  // Whether the booster can be used on this piece. Not called for special items, because these boosters can't
  // be used on them.
  virtual bool BoosterAnvilCanBeUsed() const { return true; }
  virtual bool BoosterBoxingGloveCanBeUsed() const { return true; }
  virtual bool BoosterHammerCanBeUsed() const { return true; }
  // Whether the piece can be highlighted while the player's finger rests on its group. Classes that return
  // true have to implement ICanShowCurrentlyUnderTap.
  virtual bool CanShowCurrentlyUnderTap() const { return false; }

  // --- Explosion ---

  // Whether the piece is hit when a group of this colour explodes next to it.
  virtual bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const { return false; }
  // Called before a group of this colour hits the piece from a neighbouring cell.
  virtual void InformToBeExplodedByMatch(MatchType color) {}
  // Called before a special item, a booster or a fireworks rocket hits the cell. `source`: the special item,
  // or null for boosters and fireworks rockets; `from`: side from which the hit comes.
  virtual void InformToBeExplodedBySpecialItem(SpecialItem* source, Direction from) {}
  // Hits the piece once. Returns true if the hit destroys it; false if it resists or only loses a layer.
  // Accepts one hit per frame, unless `forceSameFrame` is set.
  virtual bool TryExplode(bool forceSameFrame);
  // Removes all layers but the last one. Called before a blaster breaks the piece.
  virtual void RemoveAllLayers() {}
  // Called when a blaster flies through the cell.
  virtual void ExplodeByBlasterItem();
  // Return the piece that stays in the cell when this one is destroyed, such as the content of a cage; null
  // if there is none. ExtractSubItem also takes that piece out.
  virtual Item* ExtractSubItem() { return nullptr; }
  virtual Item* GetSubItem() const { return nullptr; }
  // Called when the cage, wall or barrel around this piece has been destroyed and this piece stays in the
  // cell. Calls OnBoardBuilt, which isn't called while a piece is enclosed.
  virtual void OnSubItemCreated() { OnBoardBuilt(); }

  // Frame in which the piece was last hit; 0 if it was never hit.
  uint64_t LatestExplode = 0;
  // Frame in which a cage or wall released the piece. In this frame, groups that explode next to the piece
  // don't hit it.
  uint64_t MasterItemExplode = 0;
  // Cause of the next hit; set by boosters and disco balls.
  ExplodeReason ToBeExplodedBy = ExplodeReason::None;

  // --- Score ---

  virtual int GetScore() const { return 10; }
  // Whether the piece adds its own points when it explodes. Callers that add the points themselves call
  // PreventRaiseScore first.
  virtual bool CanRaiseScore() const { return _canRaiseScoreOnExplode; }
  virtual void PreventRaiseScore() { _canRaiseScoreOnExplode = false; }
  virtual void AllowRaiseScore() { _canRaiseScoreOnExplode = true; }
  // Whether hits that don't destroy the piece earn points. If so, CanGenerateScoreThisTurn tells whether the
  // latest hit does.
  virtual bool CanGenerateScoreOnEachTryExplode() const { return false; }
  virtual bool CanGenerateScoreThisTurn() const { return true; }
  // Whether a hit that removes the piece earns points even if TryExplode has returned false. True for stones
  // and billboards, which remove themselves.
  virtual bool CanGenerateScoreWithoutExplode() const { return false; }

  // --- Removal ---

  // Plays the sound and effect of the explosion, then removes the piece.
  virtual void StartExplode();
  // Whether the piece flies to its goal when it is collected. If not, it explodes, and the goal is updated
  // immediately.
  virtual bool CanBeCollectedWithAnimation() const { return false; }
  // Starts the flight to the goal and removes the piece from the board.
  virtual void StartCollect();
  // Prepares the flight to the goal without starting it.
  virtual CollectAnimation* GetCollectItem();
  // Sends the piece to the blaster or wall that collects its colour. If there is none, sends it to its goal.
  // `origin`: cell that the piece comes from; `isSpecialItem`: whether the piece belongs to a group that has
  // created a special item.
  void StartCollectToItem(Cell* origin, bool isSpecialItem);
  virtual void PlayExplodeAudio();
  virtual void PlayOnExplodeStartedAnimation();
  // Removes the piece from the board: returns it to its pool, or destroys it at the end of the frame. Further
  // calls do nothing.
  virtual void RemoveSelf();
  // Called before the removal. Ends the fall and the wobble, and raises CleanUpResources.
  virtual void OnBeforeRemove();
  // Raised when the piece is removed, so that effects attached to it can end. Subscribers are then dropped.
  engine::Signal<> CleanUpResources;
  // Whether the piece has been removed. The engine may keep it until the end of the frame, but a cell with a
  // removed piece counts as empty.
  bool ReCycled = false;

  // --- Appearance ---

  // Child node with the pictures. Wobbles and squashes animate this node, never the piece itself.
  engine::Link<engine::Node> RelativeContainer;
  virtual void ChangeSorting(Sorting sorting) = 0;
  virtual Sorting GetSorting() const = 0;
  // BringToFront draws the piece in front of its neighbours. SendToBack restores its normal drawing order.
  virtual void BringToFront() {}
  virtual void SendToBack() {}
  // Called when the wall that hid the piece has disappeared. The piece's animator has restarted, so pieces
  // with several states have to show the current one again.
  virtual void UpdateView() {}
  // Plays the short wobble after a tap that does nothing.
  virtual void PlayWrongMove();
  // Finishes the wobble and the fall immediately.
  void StopOtherAnimations();
  // Assigns the piece to another cell immediately, then animates its flight to that cell.
  void DoShuffleAnimation(Cell& target, Cell* old);

  // Whether the piece casts a shadow on the piece below, and whether a shadow from above is visible on this
  // piece.
  virtual bool CanCastShadow() const { return false; }
  virtual bool CanShadowDrop() const { return false; }
  // Returns null if the piece doesn't cast a shadow.
  CanCastShadowComponent* GetShadowCaster() const;

  // --- Fireworks ---

  // Number of fireworks rockets that are flying to the piece. Some types share one count for all their
  // pieces.
  virtual int& IncomingFireworksRocketCount() { return _incomingFireworksRocketCount; }
  // Returns the piece's priority as a target of fireworks rockets; NA if enough of them are already flying to
  // it. A piece in a bubble needs one more rocket.
  virtual FireworksPriority GetFireworksPriority();
  // Called when a rocket is sent to the piece. Returns the piece's new priority as a target.
  virtual FireworksPriority SelectedByFireworks();
  virtual void HitByFireworks();
  // Returns the piece that the rocket follows, or null if it flies to the cell.
  virtual Item* GetFireworksTarget() { return this; }
  virtual engine::Vec3 GetFireworksPositionOffset() const { return {0, 0, 0}; }

  // --- For pieces that cover a cell ---

  virtual Cell* GetMasterCell() const { return nullptr; }
  virtual void SetMasterCell(Cell* cell) {}
  // Called while the level is being built, as soon as all cells exist.
  virtual void OnCellGridChange(TessaryGrid& grid) {}
  // Called when a falling piece leaves the cell that this piece covers, or lands in it.
  virtual void UpdateOnFallBehind() {}
  // Called on the covered piece when the cover of its cell has exploded.
  virtual void OnCellItemExploded() {}

 protected:
  // Play the sound or the effect with this index in Resources. Effects play at the position of the piece.
  void PlayAudio(size_t index) const;
  ParticlePlayer* PlayParticle(size_t index, bool playAuto = true) const;
  void PlayParticle(size_t index, MatchType color) const;
  // Plays the effect attached to the piece, so that it moves and ends with the piece.
  ParticlePlayer* PlayParticleOnItem(size_t index);
  // Creates the animation of the flight from a world position to the goal, without starting it. If `picture`
  // is empty, the goal's picture is shown. `flight`: template of the animation; null for the usual one.
  CollectAnimation* PrepareFlight(engine::Vec3 from, engine::Picture picture,
                                  const engine::Template* flight = nullptr);
  // Returns whether the piece was already hit in this frame. If not, records the hit.
  bool AlreadyHit(bool forceSameFrame);
  // Plays the wobble after a tap that does nothing. `moved`: the node of the piece that wobbles.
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
