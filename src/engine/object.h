// Objects that can be referred to across frames, and the two kinds of references to them.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <typeinfo>

namespace engine {

// Base class of everything that a Ref can point to. Inherit from it only once, and not virtually.
class Object {
 public:
  Object();
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  // Makes every Ref to this object null, for example when it returns to its pool. Every Link stays valid.
  void InvalidateRefs();

 private:
  template <class T>
  friend class Ref;
  template <class T>
  friend class Link;
  uint32_t _slot;
};

namespace detail {

struct ObjectSlot {
  Object* Target = nullptr;
  uint32_t RefGeneration = 1;   // incremented when the object returns to its pool or is destroyed
  uint32_t LinkGeneration = 1;  // incremented when the object is destroyed
};
// Slots of all objects. Slot 0 is never used: it stands for null.
inline ObjectSlot* objectSlots = nullptr;

[[noreturn]] void ThrowEmptyReference(const std::type_info& to);

}  // namespace detail

// Thrown when an empty Ref is used. The guard around each callback reports it, and the game continues.
struct EmptyReferenceError : std::logic_error {
  using std::logic_error::logic_error;
};

// Weak reference that becomes null when the object is destroyed or returned to its pool. Use this type for
// everything that is kept across frames. It has eight bytes and is trivially copyable.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) {
    if (!object) return;
    _slot = static_cast<const Object*>(object)->_slot;
    _generation = detail::objectSlots[_slot].RefGeneration;
  }
  Ref(T& object) : Ref(&object) {}
  template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
  Ref(const Ref<U>& other) : _slot(other._slot), _generation(other._generation) {}

  // Returns null if the object has been destroyed or returned to its pool.
  T* Get() const {
    if (!_slot) return nullptr;
    const detail::ObjectSlot& slot = detail::objectSlots[_slot];
    return slot.RefGeneration == _generation ? static_cast<T*>(slot.Target) : nullptr;
  }
  explicit operator bool() const { return _slot && detail::objectSlots[_slot].RefGeneration == _generation; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* object = Get();
    if (!object) detail::ThrowEmptyReference(typeid(T));
    return *object;
  }
  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

 private:
  template <class U>
  friend class Ref;
  friend struct std::hash<Ref>;
  uint32_t _slot = 0;
  uint32_t _generation = 0;
};

// Weak reference that becomes null only when the object is destroyed, not when it returns to its pool. For
// references between the parts of one template.
template <class T>
class Link {
 public:
  Link() = default;
  Link(std::nullptr_t) {}
  Link(T* object) {
    if (!object) return;
    _slot = static_cast<const Object*>(object)->_slot;
    _generation = detail::objectSlots[_slot].LinkGeneration;
  }
  Link(T& object) : Link(&object) {}

  T* Get() const {
    if (!_slot) return nullptr;
    const detail::ObjectSlot& slot = detail::objectSlots[_slot];
    return slot.LinkGeneration == _generation ? static_cast<T*>(slot.Target) : nullptr;
  }
  explicit operator bool() const { return _slot && detail::objectSlots[_slot].LinkGeneration == _generation; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* object = Get();
    if (!object) detail::ThrowEmptyReference(typeid(T));
    return *object;
  }
  operator Ref<T>() const { return Ref<T>(Get()); }
  friend bool operator==(const Link& a, const Link& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Link& a, const T* b) { return a.Get() == b; }

 private:
  uint32_t _slot = 0;
  uint32_t _generation = 0;
};

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
  size_t operator()(const engine::Ref<T>& ref) const {
    return std::hash<uint64_t>()(uint64_t{ref._slot} << 32 | ref._generation);
  }
};
