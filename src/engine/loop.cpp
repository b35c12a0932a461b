#include "engine/loop.h"

#include <algorithm>
#include <mutex>

#include "engine/guard.h"
#include "engine/per_run.h"
#include "engine/template.h"
#include "engine/tween.h"

namespace engine {
namespace {
// Host for routines that belong to the scene or to the program.
class RoutineHost : public Component {};

// Actions that other threads have passed to RunOnMainThread. The mutex also protects _instance.
std::mutex actionsMutex;
std::vector<std::function<void()>> mainThreadActions;

void RunMainThreadActions() {
  std::unique_lock lock(actionsMutex);
  const auto actions = std::exchange(mainThreadActions, {});
  lock.unlock();
  for (const auto& action : actions) RunGuarded("OnMainThread", action);
}
}  // namespace

Loop* Loop::_instance = nullptr;

Loop::Loop() : _tweens(std::make_unique<engine::Tweens>()) {
  if (_instance) throw std::logic_error("a loop is already running");
  BeforeFrame.Subscribe(RunMainThreadActions);
  const std::lock_guard lock(actionsMutex);
  _instance = this;
}

Loop::~Loop() {
  RemoveAll();
  _tweens->KillAll();
  Template::ClearCache();
  ResetPerRun();
  std::vector<std::function<void()>> dropped;  // destroyed after the lock is released
  const std::lock_guard lock(actionsMutex);
  _instance = nullptr;
  dropped.swap(mainThreadActions);
}

Loop* Loop::Instance() { return _instance; }

void Loop::RunOnMainThread(std::function<void()> action) {
  const std::lock_guard lock(actionsMutex);
  if (_instance) mainThreadActions.push_back(std::move(action));
}

void Loop::Step(bool draw) {
  const auto show = [&] {
    if (draw && Draw) RunGuarded("Draw", Draw);
  };
  if (PausedStepsLeft > 0) {
    BeforeFrame.Raise();
    PausedStepsLeft = std::max(0, PausedStepsLeft - 1);  // BeforeFrame may have ended the pause
    return show();
  }
  ++_frame;
  BeforeFrame.Raise();
  if (!_nextScene.empty()) ChangeScene();
  RunStartHooks();
  RunHooks(_frameHooks, &Component::OnFrame, "OnFrame");
  _routines.Step();
  _tweens->Step(StepSeconds);
  RunHooks(_lateHooks, &Component::OnLateFrame, "OnLateFrame");
  RemoveDestroyed();
  RunStartHooks();
  show();
  _routines.ResumeWaiting(Wait::Kind::EndOfFrame);
}

void Loop::AddHooks(Component& component) {
  if (component._hooks & FrameHook) _frameHooks.push_back(&component);
  if (component._hooks & LateFrameHook) _lateHooks.push_back(&component);
  if (component._hooks & (PauseHook | QuitHook)) _pauseAndQuitHooks.push_back(&component);
}

void Loop::ScheduleStart(Component& component) {
  if (component._isStartScheduled) return;
  component._isStartScheduled = true;
  _pendingStarts.push_back(&component);
}

// Calls the OnStart hooks that are due. Components created by one of these hooks start with the next call.
void Loop::RunStartHooks() {
  const size_t count = _pendingStarts.size();
  for (size_t i = 0; i < count; ++i) {
    Component& component = *_pendingStarts[i];
    component._isStartScheduled = false;
    if (!component._live) continue;  // added to _pendingStarts again when it becomes live
    component._started = true;
    if (component._hooks & StartHook) RunGuarded("OnStart", component, [&] { component.OnStart(); });
  }
  _pendingStarts.erase(_pendingStarts.begin(), _pendingStarts.begin() + std::ptrdiff_t(count));
}

void Loop::RunHooks(const std::vector<Component*>& hooks, void (Component::*hook)(), const char* name) {
  const size_t count = hooks.size();
  for (size_t i = 0; i < count; ++i) {
    Component& component = *hooks[i];
    if (component._live && component._started) RunGuarded(name, component, [&] { (component.*hook)(); });
  }
}

void Loop::LoadScene(std::string name, std::function<void(bool)> onLoaded) {
  _nextScene = std::move(name);
  _onSceneLoaded = std::move(onLoaded);
}

void Loop::ChangeScene() {
  const std::string name = std::exchange(_nextScene, {});
  const auto onLoaded = std::exchange(_onSceneLoaded, {});
  const Template* scene = Template::Find(name);
  if (scene) {
    ClearScene();
    _sceneName = name;
    scene->Instantiate();
  }
  _routines.ResumeWaiting(Wait::Kind::SceneLoaded);
  if (onLoaded) RunGuarded("LoadScene", [&] { onLoaded(scene != nullptr); });
}

void Loop::ClearScene() {
  std::vector<Link<Node>> old;
  for (auto& root : _roots)
    if (!root->_survives) old.emplace_back(root.get());
  RemoveTrees(old);
  _sceneName.clear();
}

void Loop::RemoveAll() {
  std::vector<Link<Node>> all;
  for (auto& root : _roots) all.emplace_back(root.get());
  RemoveTrees(all);
}

void Loop::RemoveDestroyed() {
  while (!_nodesToRemove.empty()) {
    const std::vector<Link<Node>> nodes = std::exchange(_nodesToRemove, {});
    RemoveTrees(nodes);
  }
  if (_componentsToRemove.empty()) return;
  // Components that are destroyed at the end, because the hook lists still point to them.
  std::vector<std::unique_ptr<Component>> removed;
  for (const Link<Component>& link : std::exchange(_componentsToRemove, {})) {
    Component* component = link.Get();
    if (!component || component->_removed) continue;
    RunLastHooks(*component);
    auto& all = component->Host()._components;
    auto own = std::find_if(all.begin(), all.end(), [&](auto& c) { return c.get() == component; });
    removed.push_back(std::move(*own));
    all.erase(own);
  }
  CleanHookLists();
}

// Calls the last hooks of a component. The object itself is destroyed later, when the hooks of all other
// components that are removed with it have been called.
void Loop::RunLastHooks(Component& component) {
  component._removed = true;
  component.StopRoutines();
  if (std::exchange(component._live, false))
    RunGuarded("OnDisabled", component, [&] { component.OnDisabled(); });
  if (component._created) RunGuarded("OnDestroyed", component, [&] { component.OnDestroyed(); });
}

void Loop::RemoveTrees(std::span<const Link<Node>> nodes) {
  // The hooks may move nodes out of the removed trees, or other nodes into them. So search again until all
  // hooks have been called.
  for (bool foundMore = true; foundMore;) {
    foundMore = false;
    std::vector<Ref<Component>> components;
    for (const Link<Node>& node : nodes)
      if (node) node->CollectAll(components);
    for (const Ref<Component>& component : components) {
      if (!component || component->_removed) continue;
      RunLastHooks(*component);
      foundMore = true;
    }
  }
  CleanHookLists();
  for (const Link<Node>& node : nodes)
    if (node) node->Detach();
}

void Loop::CleanHookLists() {
  for (auto* list : {&_pendingStarts, &_frameHooks, &_lateHooks, &_pauseAndQuitHooks})
    std::erase_if(*list, [](Component* component) { return component->_removed; });
}

Node* Loop::FindRoot(std::string_view name) const {
  for (auto& root : _roots)
    if (root->Name == name) return root.get();
  return nullptr;
}

Component& Loop::SceneHost() {
  if (!_sceneHost) _sceneHost = Node::Make("TaskManager").Add<RoutineHost>();
  return *_sceneHost;
}

Component& Loop::ApplicationHost() {
  if (!_applicationHost) {
    Node& node = Node::Make("ZombieTaskManager");
    node.SurviveSceneChange();
    _applicationHost = node.Add<RoutineHost>();
  }
  return *_applicationHost;
}

void Loop::Pause(bool paused) {
  const std::vector<Component*> hooks = _pauseAndQuitHooks;
  for (Component* component : hooks)
    if (component->_live) RunGuarded("OnPause", component, [&] { component->OnPause(paused); });
}

void Loop::Quit() {
  const std::vector<Component*> hooks = _pauseAndQuitHooks;
  for (Component* component : hooks)
    if (component->_live) RunGuarded("OnQuit", component, [&] { component->OnQuit(); });
}

std::string Loop::Describe(int depth) const {
  std::string text;
  for (auto& root : _roots) text += root->Describe(depth);
  return text;
}

Wait UntilSceneLoaded() {
  return {Wait::Kind::SceneLoaded, 0, [] { return !Loop::Instance()->IsLoadingScene(); }};
}

}  // namespace engine
