// An icon in one of the two columns beside the map: an event, or a bonus.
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
  // Darkens the map and points at the icon, from so far below it. The action runs when the dialog is closed
  // that a tap on the icon opens, or at a tap beside it.
  void PointOut(const engine::Template& tutorial, float arrowOffset, std::function<void()> onClosed);

  game::MapSide MapSide = game::MapSide::Left;
  float HeightOffset = 0;  // more room above it

 protected:
  // It was switched on or off, or may change its column now: the icons close up.
  void ArrangeAll();
  // The icon was tapped: opens its dialog, a class with SetOnDialogClosedCallback.
  template <class T>
  T* OpenDialog(std::string_view name) {
    auto* dialog = DialogManager::Instance()->ShowDialog<T>(name);
    if (const auto tapped = std::exchange(_onTapped, nullptr)) tapped();
    const auto closed = std::exchange(_onDialogClosed, nullptr);
    if (closed) dialog ? dialog->SetOnDialogClosedCallback(closed) : closed();
    return dialog;
  }

 private:
  std::optional<engine::Vec3> _startPosition;        // at the top of its column
  std::function<void()> _onTapped, _onDialogClosed;  // while it is pointed out
};

}  // namespace game
