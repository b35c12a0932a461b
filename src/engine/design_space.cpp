#include "engine/design_space.h"

#include "engine/fields.h"
#include "engine/make_enum_names.h"
#include "engine/painter.h"

namespace engine {
namespace {
const Register<DesignSpace> registered{"DesignSpace"};
constexpr DesignScale Scales[] = {{1, 0.65f}, {1 / 0.875f, 0.75f}, {1 / 0.684f, 0.95f}};
}  // namespace

ValueNames EnumNames(Space) { return Names<Space, 3>(); }

void DesignSpace::Describe(Fields& fields) { fields("Space", Space); }

void DesignSpace::OnDrawTree(Painter& painter) { painter.SetDesignScale(Scale()); }

const DesignScale& DesignSpace::Scale() const { return Scales[int(Space)]; }

const DesignScale& DesignSpace::Of(const Node& node) {
  const DesignSpace* space = node.GetInParents<DesignSpace>();
  return space ? space->Scale() : Scales[0];
}

}  // namespace engine
