// An icon for an event or a bonus, in one of the two columns beside the map.
#pragma once

#include <functional>
#include <optional>
#include <string_view>
#include <utility>

#include "engine/component.h"
#include "engine/enum_names.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/object.h"
#include "ui/dialog_manager.h"

namespace engine {
class Template;
}

namespace game {

enum class MapSide { Left, Right };
engine::ValueNames EnumNames(MapSide);

// Base class of the icons beside the map. An icon is visible while its node is active. The other icons make
// room for it.
class MapDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnEnabled() override;
  void OnDisabled() override;

  // Whether the icon may move to the other column when its own column is full. Hidden icons never move.
  virtual bool CanBeSwapped() const { return false; }

  // Shows or hides the icon, depending on the current state.
  virtual void Prepare() {}
  // Called when the player returns from a level with `starCount` stars, possibly none. Icons of events that
  // count stars play an animation.
  virtual void PlayStarCollectAnimation(int starCount) {}

  // Places the icon in its column. `order`: number of icons above it; `heightOffset`: extra space above it;
  // `horizontalPosition`: x position of the column.
  void SetDisplayPosition(int order, float heightOffset, float horizontalPosition);
  // Dims the map and shows an arrow that points at the icon from below. `arrowOffset`: distance between the
  // arrow and the icon. Calls `onClosed` when the player has closed the icon's dialog or has tapped outside
  // the icon.
  void ShowTutorial(const engine::Template& tutorialTemplate, float arrowOffset,
                    std::function<void()> onClosed);

  game::MapSide MapSide = game::MapSide::Left;
  float HeightOffset = 0;  // extra space above the icon

 protected:
  // Called when the icon has been shown or hidden, or when the result of CanBeSwapped has changed: rearranges
  // all icons.
  void RearrangeIcons();
  // Called when the icon is tapped: opens its dialog. T needs the function SetOnDialogClosedCallback.
  template <class T>
  T* OpenDialog(std::string_view name) {
    auto* dialog = DialogManager::Instance()->ShowDialog<T>(name);
    // Each of these callbacks runs only once, for the tap that a tutorial has asked for.
    const auto onTapped = std::exchange(_onTapped, nullptr);
    if (onTapped) onTapped();
    const auto onClosed = std::exchange(_onDialogClosed, nullptr);
    if (onClosed && dialog) dialog->SetOnDialogClosedCallback(onClosed);
    if (onClosed && !dialog) onClosed();
    return dialog;
  }

 private:
  std::optional<engine::Vec3> _startPosition;        // position at the top of its column
  std::function<void()> _onTapped, _onDialogClosed;  // set by ShowTutorial
};

}  // namespace game
