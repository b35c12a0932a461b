#include "engine/node.h"

#include <glm/gtc/matrix_inverse.hpp>

#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/make_enum_names.h"

namespace engine {
namespace {

// Scratch memory of RunPendingHooks. The hooks may activate other nodes, so calls can be nested: each one
// pushes its components, and removes them at its end.
std::vector<Ref<Component>> componentStack;

Matrix LocalMatrix(Vec3 position, Vec3 rotation, Vec3 scale) {
  Matrix m(1);
  const float sz = std::sin(rotation.z * DegreesToRadians), cz = std::cos(rotation.z * DegreesToRadians);
  if (rotation.x == 0 && rotation.y == 0) {
    m[0] = {cz * scale.x, sz * scale.x, 0, 0};
    m[1] = {-sz * scale.y, cz * scale.y, 0, 0};
    m[2] = {0, 0, scale.z, 0};
  } else {
    const float sx = std::sin(rotation.x * DegreesToRadians), cx = std::cos(rotation.x * DegreesToRadians);
    const float sy = std::sin(rotation.y * DegreesToRadians), cy = std::cos(rotation.y * DegreesToRadians);
    m[0] = glm::vec4(cy * cz + sy * sx * sz, cx * sz, -sy * cz + cy * sx * sz, 0) * scale.x;
    m[1] = glm::vec4(-cy * sz + sy * sx * cz, cx * cz, sy * sz + cy * sx * cz, 0) * scale.y;
    m[2] = glm::vec4(sy * cx, -sx, cy * cx, 0) * scale.z;
  }
  m[3] = {position, 1};
  return m;
}

bool IsUnrotated(const Matrix& m) {
  return m[0][1] == 0 && m[0][2] == 0 && m[1][0] == 0 && m[1][2] == 0 && m[2][0] == 0 && m[2][1] == 0;
}

// Returns the angles of a node with these axes. LocalMatrix does the reverse.
Vec3 AnglesFromAxes(Vec3 x, Vec3 y, Vec3 z) {
  return Vec3(std::asin(std::clamp(-z.y, -1.0f, 1.0f)), std::atan2(z.x, z.z), std::atan2(x.y, y.y)) /
         DegreesToRadians;
}

Vec3 PositiveScaleOf(const Matrix& m) { return {Length(Vec3(m[0])), Length(Vec3(m[1])), Length(Vec3(m[2]))}; }

bool HasZero(Vec3 v) { return v.x == 0 || v.y == 0 || v.z == 0; }

// Moves a node whose parent has changed back to its old place in the world. `world`: its old world matrix;
// `oldParent`: that of its old parent. The scale stays as it is if the new parent is scaled to 0.
void RestoreWorldTransform(Node& node, const Matrix& world, const Matrix& oldParent) {
  const Matrix newParent = node.Parent() ? node.Parent()->World() : Matrix(1);
  node.SetWorldPosition(Vec3(world[3]));
  if (IsUnrotated(oldParent) && IsUnrotated(newParent)) {
    // Keeps the rotation and the signs of the scale, which can't be derived from a matrix.
    const auto scaleOf = [](const Matrix& m) { return Vec3(m[0][0], m[1][1], m[2][2]); };
    if (!HasZero(scaleOf(newParent))) node.SetScale(node.Scale() * scaleOf(oldParent) / scaleOf(newParent));
    return;
  }
  const Matrix local = glm::inverse(newParent) * world;
  Vec3 scale = PositiveScaleOf(local);
  if (glm::determinant(glm::mat3(local)) < 0) scale.x = -scale.x;
  if (HasZero(scale)) return;
  node.SetScale(scale);
  node.SetRotation(
      AnglesFromAxes(Vec3(local[0]) / scale.x, Vec3(local[1]) / scale.y, Vec3(local[2]) / scale.z));
}

}  // namespace

ValueNames EnumNames(Layer) { return Names<Layer, 6>(); }

Node& Node::Make(std::string name, Node* parent) {
  std::unique_ptr<Node> owned(new Node(std::move(name)));
  Node& node = *owned;
  if (parent) {
    node.Layer = parent->Layer;
    node.Order = parent->Order;
  }
  node.Attach(std::move(owned), parent);
  node._active = !parent || parent->_active;
  node._isWorldOutdated = true;  // its world matrix is computed on first use
  return node;
}

Node::~Node() = default;

void Node::SetActive(bool active) {
  if (_activeSelf == active) return;
  _activeSelf = active;
  if (!_parent || _parent->_active) ApplyActive(active);
}

// Sets the `_active` flag in the whole subtree first, and then calls the OnCreated, OnEnabled and OnDisabled
// hooks that are due.
void Node::ApplyActive(bool active) {
  struct Flags {
    static void Set(Node& node, bool active) {
      node._active = active;
      for (auto& child : node._children)
        if (child->_activeSelf) Set(*child, active);
    }
  };
  if (_active == active) return;
  Flags::Set(*this, active);
  RunPendingHooks();
}

void Node::RunPendingHooks() {
  const size_t begin = componentStack.size();
  CollectAll(componentStack);
  const size_t end = componentStack.size();
  for (size_t i = begin; i < end; ++i)
    if (Component* component = componentStack[i].Get()) component->RunPendingHooks();
  componentStack.resize(begin);
}

void Node::CollectAll(std::vector<Ref<Component>>& all) const {
  for (auto& component : _components) all.emplace_back(component.get());
  for (auto& child : _children) child->CollectAll(all);
}

void Node::Add(Component* component, uint8_t hooks) {
  component->_host = this;
  component->_hooks = hooks;
  _components.emplace_back(component);
}

void Node::MarkWorldOutdated() {
  _isWorldOutdated = true;
  for (auto& child : _children) child->OnMoved();
}

const Matrix& Node::UpdateWorld() const {
  _world = LocalMatrix(_position, _rotation, _scale);
  if (_parent) _world = _parent->World() * _world;
  _isWorldOutdated = false;
  return _world;
}

void Node::SetWorldPosition(Vec3 position) { SetPosition(_parent ? _parent->ToLocal(position) : position); }

Vec3 Node::WorldScale() const { return PositiveScaleOf(World()); }

Vec3 Node::ToLocal(Vec3 world) const {
  const Matrix& m = World();
  if (IsUnrotated(m) && m[0][0] != 0 && m[1][1] != 0 && m[2][2] != 0)
    return (world - Vec3(m[3])) / Vec3(m[0][0], m[1][1], m[2][2]);
  return Vec3(glm::inverse(m) * glm::vec4(world, 1));
}

Node& Node::Root() { return _parent ? _parent->Root() : *this; }

void Node::Attach(std::unique_ptr<Node> node, Node* parent) {
  _parent = parent;
  (parent ? parent->_children : Loop::Instance()->_roots).push_back(std::move(node));
}

std::unique_ptr<Node> Node::Detach() {
  auto& siblings = _parent ? _parent->_children : Loop::Instance()->_roots;
  auto own = std::find_if(siblings.begin(), siblings.end(), [&](auto& node) { return node.get() == this; });
  std::unique_ptr<Node> node = std::move(*own);
  siblings.erase(own);
  _parent = nullptr;
  return node;
}

void Node::SetParent(Node* parent, Keep keep) {
  if (parent == _parent) return;
  if (parent && (parent == this || parent->IsDescendantOf(*this)))
    return ReportFailure("SetParent", "\"" + Name + "\" cannot be moved below itself");
  const Matrix world = World();
  const Matrix oldParent = _parent ? _parent->World() : Matrix(1);
  Attach(Detach(), parent);
  MarkWorldOutdated();
  if (keep == Keep::World) RestoreWorldTransform(*this, world, oldParent);
  if (_activeSelf) ApplyActive(!parent || parent->_active);
}

int Node::SiblingIndex() const {
  auto& siblings = _parent ? _parent->_children : Loop::Instance()->_roots;
  auto own = std::find_if(siblings.begin(), siblings.end(), [&](auto& node) { return node.get() == this; });
  return static_cast<int>(own - siblings.begin());
}

Node* Node::Find(std::string_view path) const {
  const Node* node = this;
  while (node && !path.empty()) {
    const size_t slash = path.find('/');
    const std::string_view step = path.substr(0, slash);
    path = slash == path.npos ? std::string_view() : path.substr(slash + 1);
    if (step == ".") continue;
    if (step == "..") {
      node = node->_parent;
      continue;
    }
    auto child = std::find_if(node->_children.begin(), node->_children.end(),
                              [&](auto& child) { return child->Name == step; });
    node = child == node->_children.end() ? nullptr : child->get();
  }
  return const_cast<Node*>(node);
}

Node* Node::FindDescendant(std::string_view name) const {
  for (auto& child : _children) {
    if (child->Name == name) return child.get();
    if (Node* found = child->FindDescendant(name)) return found;
  }
  return nullptr;
}

bool Node::IsDescendantOf(const Node& ancestor) const {
  for (const Node* node = _parent; node; node = node->_parent)
    if (node == &ancestor) return true;
  return false;
}

void Node::Destroy() {
  if (_destroyed) return;
  _destroyed = true;
  Loop::Instance()->_nodesToRemove.emplace_back(this);
}

void Node::Destroy(Component& component) { Loop::Instance()->_componentsToRemove.emplace_back(&component); }

void Node::InvalidateAllRefs() {
  InvalidateRefs();
  for (auto& component : _components) component->InvalidateRefs();
  for (auto& child : _children) child->InvalidateAllRefs();
}

void Node::SurviveSceneChange() {
  SetParent(nullptr);
  _survives = true;
}

std::string Node::Path() const { return _parent ? _parent->Path() + "/" + Name : Name; }

std::string Node::Describe(int depth) const {
  std::string text;
  DescribeTo(text, 0, depth);
  return text;
}

void Node::DescribeTo(std::string& text, int indent, int depth) const {
  char positionText[64];
  std::snprintf(positionText, sizeof positionText, " (%.2f, %.2f)", _position.x, _position.y);
  text.append(size_t(indent) * 2, ' ').append(Name).append(positionText);
  if (!_activeSelf) text += " off";
  for (auto& component : _components) {
    const ComponentClass* kind = ComponentClass::Of(*component);
    text.append(" ").append(kind ? kind->Name : "?");
  }
  text += '\n';
  if (depth > 0)
    for (auto& child : _children) child->DescribeTo(text, indent + 1, depth - 1);
}

}  // namespace engine
