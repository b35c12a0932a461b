// Objects that can be referred to across frames, and the two ways to refer to them.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <typeinfo>

namespace engine {

// Base of everything that a Ref can point to. Inherit it once and not virtually.
class Object {
 public:
  Object();
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  // Ends this use of the object: every Ref to it reads none from now on, every Link stays.
  void Renew();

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
  uint32_t Use = 1;   // grows when the object goes back to its pool, and when it is destroyed
  uint32_t Life = 1;  // grows when it is destroyed
};
// Slot 0 is never given out and reads none.
inline ObjectSlot* objectSlots = nullptr;

[[noreturn]] void EmptyReference(const std::type_info& to);

}  // namespace detail

// Thrown when an empty Ref is used; the guard at the edge of each callback reports it and goes on.
struct EmptyReferenceError : std::logic_error {
  using std::logic_error::logic_error;
};

// Refers to an object for one use of it: reads none once the object is destroyed or taken back into its pool.
// The one way to keep something across frames. Eight bytes, trivially copyable.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) {
    if (!object) return;
    _slot = static_cast<const Object*>(object)->_slot;
    _use = detail::objectSlots[_slot].Use;
  }
  Ref(T& object) : Ref(&object) {}
  template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
  Ref(const Ref<U>& other) : _slot(other._slot), _use(other._use) {}

  // The object, or none.
  T* Get() const {
    if (!_slot) return nullptr;
    const detail::ObjectSlot& slot = detail::objectSlots[_slot];
    return slot.Use == _use ? static_cast<T*>(slot.Target) : nullptr;
  }
  explicit operator bool() const { return _slot && detail::objectSlots[_slot].Use == _use; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* object = Get();
    if (!object) detail::EmptyReference(typeid(T));
    return *object;
  }
  // Two references are equal when they mean the same use of the same object; ended ones equal none.
  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

 private:
  template <class U>
  friend class Ref;
  friend struct std::hash<Ref>;
  uint32_t _slot = 0;
  uint32_t _use = 0;
};

// Refers to an object for as long as it exists, also while it waits in a pool. For the parts of one template.
template <class T>
class Link {
 public:
  Link() = default;
  Link(std::nullptr_t) {}
  Link(T* object) {
    if (!object) return;
    _slot = static_cast<const Object*>(object)->_slot;
    _life = detail::objectSlots[_slot].Life;
  }
  Link(T& object) : Link(&object) {}

  T* Get() const {
    if (!_slot) return nullptr;
    const detail::ObjectSlot& slot = detail::objectSlots[_slot];
    return slot.Life == _life ? static_cast<T*>(slot.Target) : nullptr;
  }
  explicit operator bool() const { return _slot && detail::objectSlots[_slot].Life == _life; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* object = Get();
    if (!object) detail::EmptyReference(typeid(T));
    return *object;
  }
  operator Ref<T>() const { return Ref<T>(Get()); }
  friend bool operator==(const Link& a, const Link& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Link& a, const T* b) { return a.Get() == b; }

 private:
  uint32_t _slot = 0;
  uint32_t _life = 0;
};

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
  size_t operator()(const engine::Ref<T>& ref) const {
    return std::hash<uint64_t>()(uint64_t{ref._slot} << 32 | ref._use);
  }
};
