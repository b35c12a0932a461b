// The one place that states what happens in a frame, and in which order.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/node.h"
#include "engine/routine.h"
#include "engine/signal.h"

namespace engine {

class Tweens;

// Game time: 60 steps a second, whatever the display does.
inline constexpr float StepSeconds = 1.0f / 60.0f;

// Runs a game: owns the scene, the routines and the tweens. One lives at a time; tests make their own and
// step it.
class Loop {
 public:
  Loop();
  ~Loop();
  // The running loop, or none.
  static Loop* Instance();

  // One game step:
  //   1 frame number and clocks, 2 a scene that is due, start hooks, 3 frame hooks, 4 routines, 5 tweens,
  //   6 late frame hooks, 7 removals, 8 drawing (unless told not to), 9 end-of-frame waits.
  void Step(bool draw = true);

  // Grows by one each step and starts at 1; 0 means never. Rules of the game depend on it.
  uint64_t FrameNumber() const { return _frame; }
  // That of the running loop; 0 without one.
  static uint64_t CurrentFrame() { return _instance ? _instance->_frame : 0; }
  // Game time in seconds since the loop began.
  double Now() const { return double(_frame) / 60.0; }

  // How fast game time passes, for developers: 1 is 60 steps a second.
  float TimeScale = 1;
  // So many more steps game time rests, as for an advert that lies over the game: these only call
  // BeforeFrame, and draw.
  int AtRest = 0;

  // What the application plugs in: called at the beginning of each step (touches, finished requests), and for
  // drawing.
  Signal<> BeforeFrame;
  std::function<void()> Draw;

  // The way back for libraries that call from threads of their own: the action runs on the main thread at the
  // beginning of the next step, also while game time rests. Any thread may call this at any time: while the
  // game is away the action waits for the player, and without a loop nothing happens.
  static void OnMainThread(std::function<void()> action);

  // Puts the scene of that template in place of the current one at the beginning of the next step: created
  // hooks, then routines that wait for the load and `finished`, then the start hooks. A missing scene reports
  // false and leaves the old one in place.
  void LoadScene(std::string name, std::function<void(bool loaded)> finished = {});
  // The template name of the current scene; empty before the first.
  const std::string& SceneName() const { return _sceneName; }
  bool LoadingScene() const { return !_nextScene.empty(); }
  // Removes the current scene at once and begins an empty one. Not to be called from inside a step.
  void ClearScene();
  // The same with all that survives changes of scenes; for the end of a run.
  void RemoveAll();

  // All roots: of the scene, and of what survives scene changes.
  const std::vector<std::unique_ptr<Node>>& Roots() const { return _roots; }
  Node* FindRoot(std::string_view name) const;
  // The first live component of a type in all loaded scenes, inactive ones included when told; or none.
  template <class T>
  T* FindFirst(bool includeInactive = false) const {
    for (auto& root : _roots)
      if (T* found = root->GetBelow<T>(includeInactive)) return found;
    return nullptr;
  }

  // Hosts for routines that belong to nobody in particular: they end with the scene, or with the program.
  Component& SceneHost();
  Component& ApplicationHost();

  // The player put the game away or came back; the program ends.
  void Pause(bool paused);
  void Quit();

  engine::Routines& Routines() { return _routines; }
  engine::Tweens& Tweens() { return *_tweens; }
  // All trees as text, as Node::Describe writes them.
  std::string Describe(int depth = 100) const;

 private:
  friend class Node;
  friend class Component;

  void Enlist(Component& component);
  void EnlistStart(Component& component);
  void RunStarts();
  void RunHooks(const std::vector<Component*>& hooks, void (Component::*hook)(), const char* name);
  void ChangeScene();
  void RemoveDestroyed();
  void RemoveNow(std::span<const Link<Node>> nodes);
  void End(Component& component);
  void ForgetRemoved();

  static Loop* _instance;
  uint64_t _frame = 0;
  std::vector<std::unique_ptr<Node>> _roots;
  std::vector<Component*> _starts, _frameHooks, _lateHooks, _otherHooks;
  std::vector<Link<Node>> _destroyed;
  std::vector<Link<Component>> _destroyedComponents;
  std::string _sceneName, _nextScene;
  std::function<void(bool)> _sceneFinished;
  Link<Component> _sceneHost, _applicationHost;
  std::unique_ptr<engine::Tweens> _tweens;
  engine::Routines _routines;
};

// For routines: goes on when the scene that was asked for is there, before its start hooks.
Wait SceneLoad();

}  // namespace engine
