// The game loop. It defines what happens in a frame, and in which order.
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

// Number and length of game steps, whatever the display's refresh rate.
inline constexpr double StepsPerSecond = 60;
inline constexpr float StepSeconds = 1.0f / 60.0f;

// Runs a game: owns the scene, the routines and the tweens. Only one loop can exist at a time; tests create
// their own and step it.
class Loop {
 public:
  Loop();
  ~Loop();
  // The running loop, or null.
  static Loop* Instance();

  // Runs one game step, in this order:
  //   1. new frame number, BeforeFrame
  //   2. pending scene change, OnStart hooks
  //   3. OnFrame hooks
  //   4. routines
  //   5. tweens
  //   6. OnLateFrame hooks
  //   7. removal of destroyed nodes and components
  //   8. OnStart hooks of new components, so that these are complete when they are first drawn
  //   9. drawing, if `draw` is true
  //  10. routines that wait for the end of the frame
  void Step(bool draw = true);

  // Number of the current step, starting at 1, so that 0 can stand for "never". Some rules of the game depend
  // on this number.
  uint64_t FrameNumber() const { return _frame; }
  // Frame number of the running loop; 0 if there is none.
  static uint64_t CurrentFrame() { return _instance ? _instance->_frame : 0; }
  // Game time in seconds since the loop began.
  double Now() const { return double(_frame) / StepsPerSecond; }

  // Speed factor of game time, for developers: 1 is 60 steps per second.
  float TimeScale = 1;
  // Number of further steps for which game time stays paused; 0 ends the pause. Adverts set this to a time
  // limit when they open, and to 0 when they close. Paused steps only call BeforeFrame and draw.
  int PausedStepsLeft = 0;

  // BeforeFrame is raised at the beginning of each step, to handle touches and finished requests. Draw shows
  // the frame; the application sets it.
  Signal<> BeforeFrame;
  std::function<void()> Draw;

  // Runs an action on the main thread, at the beginning of the next step. Can be called from any thread.
  // Actions also run while game time is paused, but not while the game is in the background. If there is no
  // loop, the action is dropped.
  static void RunOnMainThread(std::function<void()> action);

  // Replaces the current scene with this template at the beginning of the next step. `onLoaded` is called
  // after the OnCreated hooks of the new scene and before its OnStart hooks. If the template is missing, the
  // old scene stays and `loaded` is false. Another call before that step cancels this one and its callback.
  void LoadScene(std::string name, std::function<void(bool loaded)> onLoaded = {});
  // Returns the name of the current scene's template; empty if there is no scene.
  const std::string& SceneName() const { return _sceneName; }
  bool IsLoadingScene() const { return !_nextScene.empty(); }
  // Removes the current scene at once and leaves an empty one. Must not be called from inside a step.
  void ClearScene();
  // Removes all nodes, even those that survive scene changes. Called when the game shuts down.
  void RemoveAll();

  // All root nodes: those of the scene, and those that survive scene changes.
  const std::vector<std::unique_ptr<Node>>& Roots() const { return _roots; }
  Node* FindRoot(std::string_view name) const;
  // Returns the first component of this type on any active node, or null. `includeInactive`: also searches
  // inactive nodes.
  template <class T>
  T* FindFirst(bool includeInactive = false) const {
    for (auto& root : _roots)
      if (T* found = root->GetInChildren<T>(includeInactive)) return found;
    return nullptr;
  }

  // Hosts for routines that belong to no component in particular. Routines of SceneHost end with the scene,
  // those of ApplicationHost with the program.
  Component& SceneHost();
  Component& ApplicationHost();

  // Call the OnPause and OnQuit hooks of all live components.
  void Pause(bool paused);
  void Quit();

  engine::Routines& Routines() { return _routines; }
  engine::Tweens& Tweens() { return *_tweens; }
  // Returns all nodes as text, in the format of Node::Describe.
  std::string Describe(int depth = 100) const;

 private:
  friend class Node;
  friend class Component;

  void AddHooks(Component& component);
  void ScheduleStart(Component& component);
  void RunStartHooks();
  void RunHooks(const std::vector<Component*>& hooks, void (Component::*hook)(), const char* name);
  void ChangeScene();
  void RemoveDestroyed();
  void RemoveTrees(std::span<const Link<Node>> nodes);
  void RunLastHooks(Component& component);
  void CleanHookLists();

  static Loop* _instance;
  uint64_t _frame = 0;
  std::vector<std::unique_ptr<Node>> _roots;
  std::vector<Component*> _pendingStarts, _frameHooks, _lateHooks, _pauseAndQuitHooks;
  std::vector<Link<Node>> _nodesToRemove;
  std::vector<Link<Component>> _componentsToRemove;
  std::string _sceneName, _nextScene;
  std::function<void(bool)> _onSceneLoaded;
  Link<Component> _sceneHost, _applicationHost;
  std::unique_ptr<engine::Tweens> _tweens;
  engine::Routines _routines;
};

// Lets a routine wait until the requested scene has been loaded. The routine continues before the scene's
// OnStart hooks run.
Wait UntilSceneLoaded();

}  // namespace engine
