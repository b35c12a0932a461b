// Base class of components that survive scene changes.
#pragma once

#include "engine/component.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "engine/per_run.h"

namespace game {

// Base class of components whose node is kept when the scene changes. Each class has only one instance: when
// a new one is created, the node of the old one is destroyed.
template <class T>
class PersistentSingleton : public engine::Component, public engine::SingleInstance<T> {
 public:
  void OnCreated() override {
    Host().SurviveSceneChange();
    for (const auto& root : engine::Loop::Instance()->Roots())
      if (T* other = root->template Get<T>(); other && other != this) root->Destroy();
  }
};

}  // namespace game
