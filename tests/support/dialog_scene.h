// The least of a scene in which dialogs can be opened and pressed: a camera, buttons and the stack's places.
#pragma once

#include "engine/template.h"

namespace support {

inline void OpenDialogScene() {
  engine::Template::FromText("DialogScene", R"({ "children": [
    { "components": { "Camera": {}, "CameraSizer": {}, "SpriteButtonListener": {} } },
    { "use": "Kit/dialogs" }, { "use": "Kit/toast" }]})")
      ->Copy();
}

}  // namespace support
