#include "engine/sorting_group.h"

#include "engine/painter.h"

namespace engine {
namespace {
const Register<SortingGroup> registered{"SortingGroup"};
}

void SortingGroup::OnDrawTree(Painter& painter) { painter.Group(Host()); }

}  // namespace engine
