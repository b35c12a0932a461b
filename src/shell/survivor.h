// What begins with the opening scene and goes on until the game ends.
#pragma once

#include "engine/component.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "engine/per_run.h"

namespace game {

// Keeps its node through all changes of scenes. There is one of each class: a newer one removes the older
// one.
template <class T>
class Survivor : public engine::Component, public engine::SingleInstance<T> {
 public:
  void OnCreated() override {
    Host().SurviveSceneChange();
    for (const auto& root : engine::Loop::Instance()->Roots())
      if (T* other = root->template Get<T>(); other && other != this) root->Destroy();
  }
};

}  // namespace game
