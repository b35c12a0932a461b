#include "engine/component.h"

#include <map>
#include <typeindex>

#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "engine/routine.h"

namespace engine {
namespace {
std::map<std::string_view, const ComponentClass*>& Classes() {
  static auto* classes = new std::map<std::string_view, const ComponentClass*>;
  return *classes;
}
std::map<std::type_index, const ComponentClass*>& ClassesByType() {
  static auto* classes = new std::map<std::type_index, const ComponentClass*>;
  return *classes;
}
}  // namespace

ComponentClass::ComponentClass(std::string_view name, const std::type_info& type, Factory create,
                               uint8_t hooks)
    : Name(name), Create(create), HookMask(hooks) {
  if (!Classes().emplace(name, this).second)
    ReportFailure("Register", "two component classes have the same name");
  ClassesByType().emplace(type, this);
}

const ComponentClass* ComponentClass::Of(const Component& component) {
  auto found = ClassesByType().find(typeid(component));
  return found == ClassesByType().end() ? nullptr : found->second;
}

const ComponentClass* ComponentClass::Find(std::string_view name) {
  auto found = Classes().find(name);
  return found == Classes().end() ? nullptr : found->second;
}

void Component::SetEnabled(bool enabled) {
  if (_enabled == enabled) return;
  _enabled = enabled;
  if (_host && _created) RunPendingHooks();
}

// Calls the hooks that are due after a change of the component's state.
void Component::RunPendingHooks() {
  if (_removed) return;
  if (_host->Active() && !_created) {
    _created = true;
    Loop::Instance()->AddHooks(*this);
    RunGuarded("OnCreated", *this, [&] { OnCreated(); });
  }
  const bool isHostActive = _host->Active();  // asked again, because OnCreated may have deactivated the node
  const bool live = _enabled && isHostActive;
  if (!isHostActive) StopRoutines();
  if (live == _live || !_created) return;
  _live = live;
  if (live) {
    if (!_started) Loop::Instance()->ScheduleStart(*this);
    RunGuarded("OnEnabled", *this, [&] { OnEnabled(); });
  } else {
    RunGuarded("OnDisabled", *this, [&] { OnDisabled(); });
  }
}

RoutineHandle Component::StartRoutine(Routine routine) {
  return Loop::Instance()->Routines().Start(*this, std::move(routine));
}

void Component::StopRoutines() {
  if (_routineCount) Loop::Instance()->Routines().StopAll(*this);
}

}  // namespace engine
