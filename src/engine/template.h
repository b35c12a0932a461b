// Scenes, dialogs, board pieces: everything that is put together from text in assets/scenes and
// assets/templates.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"
#include "engine/node.h"

namespace engine {

// A parsed template, copied cheaply. Its format stands in assets/templates/README.md.
class Template {
 public:
  ~Template();

  // The template at assets/templates/<name>.json (or assets/scenes/<name>.json), parsed once and kept until
  // the program ends. None when it is missing or broken, which is reported.
  static const Template* Find(std::string_view name);
  // Parses a template from text, for tests; throws ValueError for what is wrong.
  static std::unique_ptr<Template> FromText(std::string name, std::string_view text);
  // The names of all templates and scenes ("Items/cube", "GamePlayScene").
  static std::vector<std::string> AllNames();
  // Forgets all templates; called when a run ends.
  static void ForgetAll();

  const std::string& Name() const;
  // Makes a copy below the parent, or as a root of the current scene. References inside point to the copy's
  // own parts. A copy made from an inactive template wakes at its first activation, so its opener can fill it
  // before.
  Node& Copy(Node* parent = nullptr) const;
  Node& Copy(Node* parent, Vec3 position) const;
  // Makes a copy and lists all that is wrong with it: unknown fields, missing pictures, dangling references.
  std::vector<std::string> Check() const;

 private:
  Template();
  struct Part;
  friend struct TemplateReader;
  Node& Build(Node* parent, const Vec3* position, std::vector<std::string>* errors) const;
  std::string _name;
  std::unique_ptr<Part> _root;
};

}  // namespace engine
