// Templates for scenes, dialogs, board pieces and everything else that is described in assets/scenes and
// assets/templates.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"
#include "engine/node.h"

namespace engine {

// A parsed template that can be copied cheaply. assets/templates/README.md describes the format.
class Template {
 public:
  ~Template();

  // Returns the template at assets/templates/<name>.json (or assets/scenes/<name>.json), which is parsed once
  // per run. If the file is missing or invalid, logs an error and returns null.
  static const Template* Find(std::string_view name);
  // Parses a template from text. Throws a ValueError if it is invalid.
  static std::unique_ptr<Template> FromText(std::string name, std::string_view text);
  // The names of all templates and scenes ("Items/BombItem", "GamePlayScene").
  static std::vector<std::string> AllNames();
  // Frees all templates. Called when the game shuts down.
  static void ClearCache();

  const std::string& Name() const;
  // Creates a copy below the parent, or as a root of the current scene. References inside the template point
  // to the copy's own parts. If the template is inactive, the copy's hooks aren't called until it is
  // activated, so the caller can fill in its fields first.
  Node& Instantiate(Node* parent = nullptr) const;
  Node& Instantiate(Node* parent, Vec3 position) const;
  // Creates a copy and lists its errors: unknown fields, missing pictures, dangling references.
  std::vector<std::string> FindErrors() const;

 private:
  Template();
  struct Part;
  friend struct TemplateReader;
  Node& Build(Node* parent, Vec3 position, std::vector<std::string>& errors) const;
  std::string _name;
  std::unique_ptr<Part> _root;
};

}  // namespace engine
