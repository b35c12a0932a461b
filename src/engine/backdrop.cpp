#include "engine/backdrop.h"

namespace engine {

HoldCounter& Backdrop::Dimming() {
  static HoldCounter dark("dark");
  return dark;
}

}  // namespace engine
