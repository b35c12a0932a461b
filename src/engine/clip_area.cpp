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

void ClipArea::OnDrawTree(Painter& painter) {
  painter.Clip(Host(), {Offset - Size * 0.5f, Offset + Size * 0.5f});
}

}  // namespace engine
