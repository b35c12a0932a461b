#include "engine/template.h"

#include <algorithm>
#include <map>
#include <optional>

#include "engine/assets.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/value.h"

namespace engine {

// One node of a template, ready to be copied.
struct Template::Part {
  struct ComponentData {
    const ComponentClass* Class;
    Value Values;
  };
  std::string Name, Tag;
  Vec3 At{0, 0, 0}, Turn{0, 0, 0}, Scale{1, 1, 1};
  bool Active = true;
  std::optional<engine::Layer> Layer;
  std::optional<int> Order;
  int FileIndex = 0;  // position in the file; later nodes are in front
  std::vector<ComponentData> Components;
  std::vector<Part> Children;
};

namespace {

struct Cache {
  std::map<std::string, std::unique_ptr<Template>, std::less<>> Ready;  // null for missing and invalid ones
  std::map<std::string, Value, std::less<>> Sources;                    // with every "use" resolved
  std::vector<std::string> BeingRead;  // names of the templates that are being read now
};
Cache cache;

// Marks a template as being read while this object exists, to detect one that uses itself.
struct BeingReadMark {
  explicit BeingReadMark(const std::string& name) { cache.BeingRead.push_back(name); }
  ~BeingReadMark() { cache.BeingRead.pop_back(); }
};

// A ValueError whose message begins with the name of the template's file.
struct TemplateError : ValueError {
  using ValueError::ValueError;
};

// Calls a function that reads a template, and adds the template's name to its errors. Errors from a template
// that this one uses already have a name.
template <class F>
auto ReadWithName(const std::string& name, const F& read) {
  try {
    return read();
  } catch (const TemplateError&) {
    throw;
  } catch (const ValueError& error) {
    throw TemplateError(name + ".json: " + error.what());
  }
}

const Value& Source(const std::string& name);

// Returns the node at a path below this one ("Header/Title"), or null.
Value* DescendantAt(Value& node, std::string_view path) {
  const size_t slash = path.find('/');
  const std::string_view step = path.substr(0, slash);
  for (const Value& child : node["children"].Items()) {
    if (child["name"].AsString() != step) continue;
    Value& found = const_cast<Value&>(child);  // allowed, because `node` isn't constant
    return slash == path.npos ? &found : DescendantAt(found, path.substr(slash + 1));
  }
  return nullptr;
}

Value ResolveUses(Value node);

// Returns the children of a node, followed by those that are added to it.
Value JoinChildren(const Value& node, const Value& added) {
  Value children = node["children"].IsList() ? node["children"] : Value::List();
  for (const Value& child : added["children"].Items()) children.Push(ResolveUses(child));
  return children;
}

// Merges `change` into an inner node, which keeps its own children before the new ones.
void ChangeNode(Value& node, const Value& change) {
  Value children = JoinChildren(node, change);
  Value members = change;
  members.Set("children", Value::List());
  node.Merge(ResolveUses(std::move(members)));
  node.Set("children", std::move(children));
}

// Resolves the "use" of a node by merging the node into the template that it uses. The node's own members
// win, its children come after those of the template, and "set" changes inner nodes by their path.
Value ResolveUses(Value node) {
  if (!node.IsObject()) throw ValueError("a node must be an object: " + node.Text().substr(0, 60));
  Value result = Value::Object();
  if (const Value* use = node.Find("use")) result = Source(use->AsString());
  Value children = JoinChildren(result, node);
  for (const auto& [name, value] : node.Members()) {
    if (name == "use" || name == "set" || name == "children") continue;
    Value merged = result[name];
    merged.Merge(value);
    result.Set(name, std::move(merged));
  }
  result.Set("children", std::move(children));
  for (const auto& [path, change] : node["set"].Members()) {
    Value* inner = DescendantAt(result, path);
    if (!inner) throw ValueError("\"set\" cannot find the node \"" + path + "\"");
    ChangeNode(*inner, change);
  }
  return result;
}

// Returns the node that a template consists of, with every "use" resolved. Each file is read only once.
const Value& Source(const std::string& name) {
  if (auto known = cache.Sources.find(name); known != cache.Sources.end()) return known->second;
  if (std::ranges::count(cache.BeingRead, name)) throw ValueError("\"" + name + "\" uses itself");
  std::optional<std::string> text = ReadAsset("templates/" + name + ".json");
  if (!text) text = ReadAsset("scenes/" + name + ".json");
  if (!text) throw ValueError("no template \"" + name + "\"");
  const BeingReadMark mark(name);
  Value source = ReadWithName(name, [&] {
    Value own = Value::Parse(*text);
    const bool hasOwnName = own.Find("name");
    Value resolved = ResolveUses(std::move(own));
    // Names the node after the file, not after the template that it uses.
    if (!hasOwnName) resolved.Set("name", name.substr(name.rfind('/') + 1));
    return resolved;
  });
  return cache.Sources.emplace(name, std::move(source)).first->second;
}

}  // namespace

struct TemplateReader {
  using Part = Template::Part;
  int NodeCount = 0;

  // Reads a node with its components and children. `parentPath`: path of the parent node, for error messages.
  Part Read(const Value& node, const std::string& parentPath) {
    Part part;
    part.FileIndex = NodeCount++;
    part.Name = node["name"].AsString();
    const std::string path = parentPath.empty() ? part.Name : parentPath + "/" + part.Name;
    for (const auto& [name, value] : node.Members())
      if (!ReadMember(part, name, value, path))
        throw ValueError(path + ": \"" + name + "\" has an invalid value: " + value.Text());
    for (const Value& child : node["children"].Items()) part.Children.push_back(Read(child, path));
    return part;
  }

  static bool ReadMember(Part& part, const std::string& name, const Value& value, const std::string& path) {
    if (name == "name" || name == "children") return true;
    if (name == "tag") return ReadField(value, part.Tag);
    if (name == "at") return ReadField(value, part.At);
    if (name == "turn") return value.IsNumber() ? ReadField(value, part.Turn.z) : ReadField(value, part.Turn);
    if (name == "scale") return ReadScale(value, part.Scale);
    if (name == "active") return ReadField(value, part.Active);
    if (name == "layer") return ReadField(value, part.Layer.emplace());
    if (name == "order") return ReadField(value, part.Order.emplace());
    if (name != "components") return AddComponent(part, name, value, path);
    for (const auto& [kind, values] : value.Members())
      if (!AddComponent(part, kind, values, path)) return false;
    return value.IsObject();
  }

  static bool ReadScale(const Value& value, Vec3& scale) {
    if (value.IsNumber()) {
      scale = Vec3(float(value.AsNumber()));
      return true;
    }
    if (!ReadField(value, scale)) return false;
    if (value.Size() == 2) scale.z = 1;
    return true;
  }

  static bool AddComponent(Part& part, const std::string& kind, const Value& values,
                           const std::string& path) {
    const ComponentClass* found = ComponentClass::Find(kind);
    if (!found) throw ValueError(path + ": unknown component \"" + kind + "\"");
    part.Components.push_back({found, values});
    return values.IsObject();
  }

  // Components whose fields are still to be filled. All nodes are created first, so that references can find
  // them.
  struct PendingComponent {
    Component* Target;
    const Part::ComponentData* Data;
  };
  std::vector<PendingComponent> PendingComponents;

  // Creates the nodes and components of a part. `order`, `layer`: those of the node, unless the template sets
  // others.
  std::unique_ptr<Node> Build(const Part& part, Node* parent, int order, Layer layer) {
    std::unique_ptr<Node> node(new Node(part.Name));
    node->Tag = part.Tag;
    node->Layer = part.Layer.value_or(layer);
    node->Order = part.Order.value_or(order);
    node->_position = part.At;
    node->_rotation = part.Turn;
    node->_scale = part.Scale;
    node->_isWorldOutdated = true;
    node->_activeSelf = part.Active;
    node->_parent = parent;
    for (const Part::ComponentData& data : part.Components) {
      Component* component = data.Class->Create();
      node->Add(component, data.Class->HookMask);
      PendingComponents.push_back({component, &data});
    }
    node->_children.reserve(part.Children.size());
    for (const Part& child : part.Children) {
      // By default, nodes are drawn in the order in which the file lists them.
      const int childOrder = node->Order + child.FileIndex - part.FileIndex;
      node->_children.push_back(Build(child, node.get(), childOrder, node->Layer));
    }
    return node;
  }

  void FillFields(std::vector<std::string>& errors) {
    for (const PendingComponent& pending : PendingComponents) {
      Fields fields(*pending.Target, pending.Data->Values, errors);
      pending.Target->Describe(fields);
      fields.ReportUnknownFields("");
    }
  }
};

Template::Template() = default;
Template::~Template() = default;
const std::string& Template::Name() const { return _name; }

const Template* Template::Find(std::string_view name) {
  if (auto known = cache.Ready.find(name); known != cache.Ready.end()) return known->second.get();
  std::unique_ptr<Template> found;
  RunGuarded("Template", [&] {
    std::unique_ptr<Template> read(new Template);
    read->_name = name;
    Part root = ReadWithName(read->_name, [&] { return TemplateReader().Read(Source(read->_name), ""); });
    read->_root = std::make_unique<Part>(std::move(root));
    found = std::move(read);
  });
  return cache.Ready.emplace(name, std::move(found)).first->second.get();
}

std::unique_ptr<Template> Template::FromText(std::string name, std::string_view text) {
  std::unique_ptr<Template> made(new Template);
  made->_name = std::move(name);
  made->_root = std::make_unique<Part>(TemplateReader().Read(ResolveUses(Value::Parse(text)), ""));
  return made;
}

std::vector<std::string> Template::AllNames() {
  std::vector<std::string> names = ListAssets("templates", ".json");
  std::vector<std::string> scenes = ListAssets("scenes", ".json");
  names.insert(names.end(), scenes.begin(), scenes.end());
  return names;
}

void Template::ClearCache() { cache = {}; }

Node& Template::Instantiate(Node* parent) const { return Instantiate(parent, _root->At); }

Node& Template::Instantiate(Node* parent, Vec3 position) const {
  std::vector<std::string> errors;
  Node& node = Build(parent, position, errors);
  for (const std::string& error : errors) ReportFailure(_name + ".json", error);
  if (_root->Active && (!parent || parent->_active)) node.ApplyActive(true);
  return node;
}

// Creates a copy and fills in its fields, but doesn't activate it yet.
Node& Template::Build(Node* parent, Vec3 position, std::vector<std::string>& errors) const {
  TemplateReader reader;
  std::unique_ptr<Node> owned =
      reader.Build(*_root, parent, parent ? parent->Order : 0, parent ? parent->Layer : Layer::Default);
  Node& node = *owned;
  node._position = position;
  node.Attach(std::move(owned), parent);
  reader.FillFields(errors);
  return node;
}

std::vector<std::string> Template::FindErrors() const {
  std::vector<std::string> errors;
  Node& copy = Build(nullptr, _root->At, errors);
  copy._activeSelf = false;
  copy.Destroy();
  return errors;
}

}  // namespace engine
