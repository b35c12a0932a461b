// The tree of things in a scene.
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

// Draw layers from back to front. A camera names those that it draws.
enum class Layer : uint8_t { Default, Map, Mechanics, UI, Dialogs, LoadingScreen };
ValueNames EnumNames(Layer);

// Whether a node keeps its local place or its place in the world when it gets another parent.
enum class Keep { Local, World };

// A named place with children and components. A parent owns its children, a node its components; the roots
// belong to the scene, or to the application when they survive scene changes. Rotation has three axes
// (degrees, applied z, x, y) and is drawn flat: a card turned by 90 about y is seen edge-on. Smaller z is
// nearer to the player.
class Node : public Object {
 public:
  // Makes an active node, as the last child of the parent, or as a root of the current scene.
  static Node& Make(std::string name, Node* parent = nullptr);
  ~Node() override;

  std::string Name;
  std::string Tag;
  // What is drawn here lies in this layer; within a layer higher orders lie in front, then nearer z, then
  // later nodes.
  engine::Layer Layer = engine::Layer::Default;
  int Order = 0;

  // The node's own switch, and whether it and all its ancestors are switched on.
  bool ActiveSelf() const { return _activeSelf; }
  bool Active() const { return _active; }
  void SetActive(bool active);

  // Place relative to the parent.
  Vec3 Position() const { return _position; }
  Vec3 Rotation() const { return _rotation; }
  Vec3 Scale() const { return _scale; }
  void SetPosition(Vec3 position) { _position = position, Moved(); }
  void SetRotation(Vec3 degrees) { _rotation = degrees, Moved(); }
  void SetScale(Vec3 scale) { _scale = scale, Moved(); }
  // The usual short forms: x and y with z kept, turned about z, the same scale on all axes.
  void SetPosition(Vec2 position) { SetPosition(Vec3(position, _position.z)); }
  void SetAngle(float degrees) { SetRotation({_rotation.x, _rotation.y, degrees}); }
  void SetScale(float scale) { SetScale(Vec3(scale, scale, scale)); }

  // Place in the world.
  Vec3 WorldPosition() const { return Vec3(World()[3]); }
  void SetWorldPosition(Vec3 position);
  Vec3 WorldScale() const;
  // From this node's own space to the world, and back.
  const Matrix& World() const { return _moved ? UpdateWorld() : _world; }
  Vec3 ToWorld(Vec3 local) const { return Vec3(World() * glm::vec4(local, 1)); }
  Vec3 ToLocal(Vec3 world) const;

  // Tree. Children are in order; the last one is drawn in front when all else is equal.
  Node* Parent() const { return _parent; }
  Node& Root();
  void SetParent(Node* parent, Keep keep = Keep::World);
  Node& Child(size_t index) const { return *_children[index]; }
  // Calls the action for each child. Children may not be added, moved or removed meanwhile.
  template <class F>
  void ForEachChild(F&& action) const {
    for (auto& child : _children) action(*child);
  }
  int SiblingIndex() const;
  // The node at a path below this one ("Header/Title"; ".." is the parent, "." or "" this one), or none.
  Node* Find(std::string_view path) const;
  // The first node of that name anywhere below this one, or none.
  Node* FindDeep(std::string_view name) const;
  bool IsBelow(const Node& ancestor) const;

  // Components. A new one is created at once when the node is active.
  template <class T>
  T& Add() {
    T* component = new T;
    Add(component, HooksOf<T>());
    if (_active) Awaken();
    return *component;
  }
  // The first component of the type (or derived from it) on this node, or none.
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
  // The first one on this node or below, inactive ones included when told.
  template <class T>
  T* GetBelow(bool includeInactive = false) const {
    if (!_active && !includeInactive) return nullptr;
    if (T* found = Get<T>()) return found;
    for (auto& child : _children)
      if (T* found = child->template GetBelow<T>(includeInactive)) return found;
    return nullptr;
  }
  // All of them on this node and below, parents first.
  template <class T>
  std::vector<T*> GetAllBelow(bool includeInactive = false) const {
    std::vector<T*> found;
    CollectBelow(found, includeInactive);
    return found;
  }
  // The first one on this node or the nearest ancestor that has it.
  template <class T>
  T* GetAbove() const {
    for (const Node* node = this; node; node = node->_parent)
      if (T* found = node->Get<T>()) return found;
    return nullptr;
  }
  std::span<const std::unique_ptr<Component>> Components() const { return _components; }

  // Removes the node with all below it at the end of the frame. Until then it stays as it is.
  void Destroy();
  bool Destroyed() const { return _destroyed; }
  // Removes one component at the end of the frame.
  static void Destroy(Component& component);

  // Ends this use of the node, all below it and their components, for pools: every Ref to them reads none.
  void RenewAll();

  // Keeps the node (a root, or made one) when the scene changes.
  void SurviveSceneChange();

  // Its name behind those of all above it: "Game/Board/Cell". For logs.
  std::string Path() const;
  // The tree as text, one node a line with its components: for tests and for looking at a running game.
  std::string Describe(int depth = 100) const;

 private:
  friend class Component;
  friend class Loop;
  friend class Template;
  friend struct TemplateReader;

  explicit Node(std::string name) : Name(std::move(name)) {}
  void Add(Component* component, uint8_t hooks);
  void Moved() {
    if (!_moved) MarkMoved();
  }
  void MarkMoved();
  const Matrix& UpdateWorld() const;
  void Attach(std::unique_ptr<Node> node, Node* parent);
  std::unique_ptr<Node> Detach();
  // Runs created, enabled and disabled hooks that the active flags call for, here and below.
  void Awaken();
  void Switch(bool active);
  void CollectAll(std::vector<Ref<Component>>& all) const;
  void DescribeTo(std::string& text, int indent, int depth) const;

  template <class T>
  void CollectBelow(std::vector<T*>& found, bool includeInactive) const {
    if (!_active && !includeInactive) return;
    for (auto& component : _components)
      if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    for (auto& child : _children) child->CollectBelow(found, includeInactive);
  }

  Node* _parent = nullptr;
  std::vector<std::unique_ptr<Node>> _children;
  std::vector<std::unique_ptr<Component>> _components;
  Vec3 _position{0, 0, 0};
  Vec3 _rotation{0, 0, 0};
  Vec3 _scale{1, 1, 1};
  mutable Matrix _world{1};
  mutable bool _moved = false;
  bool _activeSelf = true;
  bool _active = false;
  bool _destroyed = false;
  bool _survives = false;
};

}  // namespace engine
