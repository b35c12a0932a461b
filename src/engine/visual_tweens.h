// Tweens for the colour of everything that has a Color: sprites, labels, meshes.
#pragma once

#include "engine/sprite.h"
#include "engine/tween.h"

namespace engine {

template <class T>
concept Colored = std::is_base_of_v<Object, T> && requires(T visual, Color color) { visual.Color = color; };

template <Colored T>
Tween FadeTo(T& visual, float alpha, float seconds) {
  T* const v = &visual;
  return Animate(v, [v] { return v->Color.A; }, [v](float value) { v->Color.A = value; }, alpha, seconds);
}

template <Colored T>
Tween ColorTo(T& visual, Color color, float seconds) {
  T* const v = &visual;
  return Animate(v, [v] { return v->Color; }, [v](Color value) { v->Color = value; }, color, seconds);
}

}  // namespace engine
