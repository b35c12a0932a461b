#include "engine/clip_area.h"

#include "engine/fields.h"
#include "engine/painter.h"

namespace engine {
namespace {
const Register<ClipArea> registered{"ClipArea"};
}

void ClipArea::Describe(Fields& fields) {
  fields("Size", Size);
  fields("Offset", Offset);
}

void ClipArea::OnDrawTree(Painter& painter) { painter.Clip(Host(), Area()); }

bool ClipArea::Contains(Vec2 world) const { return Area().Contains(Host().ToLocal(Vec3(world, 0))); }

}  // namespace engine
