// The tree of nodes that makes up a scene.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/component.h"
#include "engine/enum_names.h"
#include "engine/math.h"
#include "engine/object.h"

namespace engine {

// Layers of the draw order, from back to front. Each camera lists the layers that it draws.
enum class Layer : uint8_t { Default, Map, Mechanics, UI, Dialogs, LoadingScreen };
ValueNames EnumNames(Layer);

// Whether a node keeps its local position or its position in the world when its parent changes.
enum class Keep { Local, World };

// A named position in a scene. Owns its children and components. Rotations are in degrees and applied in the
// order z, x, y. Nodes with a smaller z are nearer to the camera, which shows them without perspective.
class Node : public Object {
 public:
  // Creates an active node as the last child of the parent, or as a root of the current scene.
  static Node& Make(std::string name, Node* parent = nullptr);
  ~Node() override;

  std::string Name;
  std::string Tag;
  // Nodes are sorted by layer, then by order (higher ones in front), then by z (smaller ones in front).
  engine::Layer Layer = engine::Layer::Default;
  int Order = 0;

  // ActiveSelf is the node's own setting. Active also requires that all its ancestors are active.
  bool ActiveSelf() const { return _activeSelf; }
  bool Active() const { return _active; }
  void SetActive(bool active);

  // Position, rotation and scale relative to the parent.
  Vec3 Position() const { return _position; }
  Vec3 Rotation() const { return _rotation; }
  Vec3 Scale() const { return _scale; }
  void SetPosition(Vec3 position) { _position = position, OnMoved(); }
  void SetRotation(Vec3 degrees) { _rotation = degrees, OnMoved(); }
  void SetScale(Vec3 scale) { _scale = scale, OnMoved(); }
  // Shortcuts for common cases: x and y without z, the rotation about z, the same scale on all axes.
  void SetPosition(Vec2 position) { SetPosition(Vec3(position, _position.z)); }
  void SetAngle(float degrees) { SetRotation({_rotation.x, _rotation.y, degrees}); }
  void SetScale(float scale) { SetScale(Vec3(scale, scale, scale)); }

  Vec3 WorldPosition() const { return Vec3(World()[3]); }
  void SetWorldPosition(Vec3 position);
  Vec3 WorldScale() const;
  // Convert between this node's own space and the world.
  const Matrix& World() const { return _isWorldOutdated ? UpdateWorld() : _world; }
  Vec3 ToWorld(Vec3 local) const { return Vec3(World() * glm::vec4(local, 1)); }
  Vec3 ToLocal(Vec3 world) const;

  // The node's place in the tree. Later children are drawn in front of earlier ones with the same layer,
  // order and z.
  Node* Parent() const { return _parent; }
  Node& Root();
  void SetParent(Node* parent, Keep keep = Keep::World);
  Node& Child(size_t index) const { return *_children[index]; }
  // Calls the action for each child. The action must not add, move or remove children.
  template <class F>
  void ForEachChild(F&& action) const {
    for (auto& child : _children) action(*child);
  }
  int SiblingIndex() const;
  // Returns the node at a path relative to this one ("Header/Title"; ".." is the parent, "." or "" this node
  // itself), or null.
  Node* Find(std::string_view path) const;
  // Returns the first node with this name anywhere below this one, or null.
  Node* FindDescendant(std::string_view name) const;
  bool IsDescendantOf(const Node& ancestor) const;

  // Adds a component. If the node is active, the component's OnCreated runs inside this call.
  template <class T>
  T& Add() {
    T* component = new T;
    Add(component, HooksOf<T>());
    if (_active) RunPendingHooks();
    return *component;
  }
  // Returns the first component of this type (or a derived one) on this node, or null.
  template <class T>
  T* Get() const {
    for (auto& component : _components)
      if (T* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
  }
  template <class T>
  T& GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
  }
  // Returns the first component of this type on this node or below it, or null. `includeInactive`: also
  // searches inactive nodes.
  template <class T>
  T* GetInChildren(bool includeInactive = false) const {
    if (!_active && !includeInactive) return nullptr;
    if (T* found = Get<T>()) return found;
    for (auto& child : _children)
      if (T* found = child->template GetInChildren<T>(includeInactive)) return found;
    return nullptr;
  }
  // Returns all components of this type on this node and below it, parents first.
  template <class T>
  std::vector<T*> GetAllInChildren(bool includeInactive = false) const {
    std::vector<T*> found;
    CollectInChildren(found, includeInactive);
    return found;
  }
  // Returns the first component of this type on this node or on the nearest ancestor that has one, or null.
  template <class T>
  T* GetInParents() const {
    for (const Node* node = this; node; node = node->_parent)
      if (T* found = node->Get<T>()) return found;
    return nullptr;
  }
  std::span<const std::unique_ptr<Component>> Components() const { return _components; }

  // Removes the node and everything below it at the end of the frame. Until then, nothing changes.
  void Destroy();
  bool Destroyed() const { return _destroyed; }
  // Removes one component at the end of the frame.
  static void Destroy(Component& component);

  // Makes every Ref to this node, its descendants or their components null, for example when the node returns
  // to its pool.
  void InvalidateAllRefs();

  // Keeps the node when the scene changes. Makes it a root if it has a parent.
  void SurviveSceneChange();

  // Returns the names of all ancestors and of the node itself: "Game/Board/Cell". For logs.
  std::string Path() const;
  // Returns the tree as text: one line per node, with its components. For tests, and for inspecting a running
  // game.
  std::string Describe(int depth = 100) const;

 private:
  friend class Component;
  friend class Loop;
  friend class Template;
  friend struct TemplateReader;

  explicit Node(std::string name) : Name(std::move(name)) {}
  void Add(Component* component, uint8_t hooks);
  void OnMoved() {
    if (!_isWorldOutdated) MarkWorldOutdated();
  }
  void MarkWorldOutdated();
  const Matrix& UpdateWorld() const;
  void Attach(std::unique_ptr<Node> node, Node* parent);
  std::unique_ptr<Node> Detach();
  // Calls all pending OnCreated, OnEnabled and OnDisabled hooks on this node and below it.
  void RunPendingHooks();
  void ApplyActive(bool active);
  void CollectAll(std::vector<Ref<Component>>& all) const;
  void DescribeTo(std::string& text, int indent, int depth) const;

  template <class T>
  void CollectInChildren(std::vector<T*>& found, bool includeInactive) const {
    if (!_active && !includeInactive) return;
    for (auto& component : _components)
      if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    for (auto& child : _children) child->CollectInChildren(found, includeInactive);
  }

  Node* _parent = nullptr;
  std::vector<std::unique_ptr<Node>> _children;
  std::vector<std::unique_ptr<Component>> _components;
  Vec3 _position{0, 0, 0};
  Vec3 _rotation{0, 0, 0};
  Vec3 _scale{1, 1, 1};
  mutable Matrix _world{1};
  mutable bool _isWorldOutdated = false;
  bool _activeSelf = true;
  bool _active = false;
  bool _destroyed = false;
  bool _survives = false;
};

}  // namespace engine
