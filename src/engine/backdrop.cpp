#include "engine/backdrop.h"

namespace engine {

HoldCounter& Backdrop::Dark() {
  static HoldCounter dark("dark");
  return dark;
}

}  // namespace engine
