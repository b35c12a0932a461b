// Opens the smallest scene in which dialogs work: a camera, the listener for buttons, the dialog stack and
// the toasts.
#pragma once

#include "engine/template.h"

namespace support {

inline void OpenDialogScene() {
  engine::Template::FromText("DialogScene", R"({ "children": [
    { "components": { "Camera": {}, "CameraSizer": {}, "SpriteButtonListener": {} } },
    { "use": "Kit/dialogs" }, { "use": "Kit/toast" }]})")
      ->Instantiate();
}

}  // namespace support
