#include "engine/collider.h"

#include <algorithm>
#include <vector>

#include "engine/clip_area.h"
#include "engine/fields.h"
#include "engine/node.h"

namespace engine {
namespace {

const Register<BoxCollider> registered{"box"};

// All live boxes, in no particular order. A query checks each of them, without searching the tree.
std::vector<BoxCollider*> boxes;

int Depth(const Node& node) {
  int depth = 0;
  for (const Node* ancestor = node.Parent(); ancestor; ancestor = ancestor->Parent()) ++depth;
  return depth;
}

// Whether node `a` is drawn after node `b` if both have the same layer, order and z.
bool IsLaterInTree(const Node* a, const Node* b) {
  const int depthA = Depth(*a), depthB = Depth(*b);
  for (int i = depthB; i < depthA; ++i) a = a->Parent();
  for (int i = depthA; i < depthB; ++i) b = b->Parent();
  if (a == b) return depthA > depthB;
  while (a->Parent() != b->Parent()) {
    a = a->Parent();
    b = b->Parent();
  }
  return a->SiblingIndex() > b->SiblingIndex();
}

bool IsInFrontOf(const BoxCollider& a, const BoxCollider& b) {
  const Node &nodeA = a.Host(), &nodeB = b.Host();
  const float depthA = nodeA.World()[3].z, depthB = nodeB.World()[3].z;
  if (depthA != depthB) return depthA < depthB;
  if (nodeA.Layer != nodeB.Layer) return nodeA.Layer > nodeB.Layer;
  if (nodeA.Order != nodeB.Order) return nodeA.Order > nodeB.Order;
  return IsLaterInTree(&nodeA, &nodeB);
}

// Whether the box is visible at this position. Rows that were scrolled out of a list must not react to
// touches.
bool IsVisibleAt(const BoxCollider& box, Vec2 world) {
  for (const Node* node = &box.Host(); node; node = node->Parent())
    if (const ClipArea* area = node->Get<ClipArea>(); area && area->IsLive() && !area->Contains(world))
      return false;
  return true;
}

}  // namespace

void BoxCollider::Describe(Fields& fields) {
  fields("size", Size);
  fields("offset", Offset);
}

void BoxCollider::OnEnabled() { boxes.push_back(this); }

void BoxCollider::OnDisabled() {
  auto own = std::find(boxes.begin(), boxes.end(), this);
  if (own == boxes.end()) return;
  *own = boxes.back();
  boxes.pop_back();
}

// Transforms the point into the space of the box, without perspective. A box that is seen edge-on contains no
// point.
bool BoxCollider::Contains(Vec2 world) const {
  const Matrix& m = Host().World();
  const float area = m[0].x * m[1].y - m[1].x * m[0].y;
  if (std::abs(area) < 1e-6f) return false;
  const Vec2 from = world - Vec2(m[3]);
  const Vec2 local{(from.x * m[1].y - from.y * m[1].x) / area, (from.y * m[0].x - from.x * m[0].y) / area};
  const Vec2 offset = local - Offset;
  return std::abs(offset.x) <= Size.x / 2 && std::abs(offset.y) <= Size.y / 2;
}

BoxCollider* BoxCollider::At(Vec2 world, std::initializer_list<std::string_view> tags) {
  BoxCollider* nearest = nullptr;
  for (BoxCollider* box : boxes) {
    if (std::find(tags.begin(), tags.end(), box->Host().Tag) == tags.end()) continue;
    if (!box->Contains(world) || (nearest && !IsInFrontOf(*box, *nearest))) continue;
    if (IsVisibleAt(*box, world)) nearest = box;
  }
  return nearest;
}

}  // namespace engine
