/*
 * Builds trees of engine objects from templates written as JSON, and captures existing trees as
 * templates. Text is parsed, `Resolve` merges in the templates named by "Use", and `ReadNode`
 * turns the result into a tree of `Node`; `Capture` fills the same kind of tree from live objects.
 * `Make` works in two passes: it creates the objects and components first and reads the settings
 * afterwards, because a setting can refer to an object anywhere in the tree. The Instantiate
 * methods call `RefreshActivity` last, when the settings are in place.
 */
#include "engine/resources/ObjectTemplate.h"

#include <map>

#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/core/Layers.h"
#include "engine/core/Scenes.h"
#include "engine/resources/ObjectLink.h"
#include "engine/resources/Resources.h"
#include "engine/resources/SettingsReader.h"
#include "engine/resources/SettingsWriter.h"
#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/resources/TextResources.h"

namespace {

const Logger logger("Templates");

/// Rectangle settings of a UI object.
struct RectSettings : Describable {
  Vec2 AnchorMin{0.5f, 0.5f}, AnchorMax{0.5f, 0.5f}, Pivot{0.5f, 0.5f}, Position, Size{100, 100};
  void Describe(Fields& fields) override {
    fields("AnchorMin", AnchorMin);
    fields("AnchorMax", AnchorMax);
    fields("Pivot", Pivot);
    fields("Position", Position);
    fields("Size", Size);
  }
};

/// A setting that is read separately, but must not be reported as unknown.
struct ReadByHand {};
// Naming the key in `Describe` is enough; `ReadNode` takes the value from the map itself.
void VisitField(Fields&, ReadByHand&) {}

/// Objects and resources that captured settings refer to, and templates defined within settings.
struct Outside {
  // The text "@2" in captured settings stands for the third entry here. Handles are used because
  // the objects may be destroyed while the template lives on.
  std::vector<Handle<EngineObject>> Objects;
  // Counted in the same way as `Objects`. The shared pointers keep the resources alive for as long
  // as the template exists.
  std::vector<std::shared_ptr<Resource>> Resources;
  /// Templates defined within a setting, by the address of their data.
  std::map<const AnyValue*, std::shared_ptr<ObjectTemplate>> Inner;
};

}  // namespace

// One object of a template with its components and children. `Make` reads the tree without
// changing its settings, so one template can be made into objects many times.
struct ObjectTemplate::Node : Describable {
  struct Part {
    const ComponentClass* Class;
    // Kept as data and read again for each component that `Make` creates.
    AnyValue Settings;
    bool IsEnabled = true;
  };
  std::string Name;
  bool IsActive = true;
  // Name of the layer. If empty, `Make` leaves the layer of the new object alone.
  std::string Layer;
  Vec3 Position;
  float Rotation = 0;
  Vec3 Scale{1, 1, 1};
  // Has a value only for UI objects; `Make` calls `MakeRect` for these.
  std::optional<RectSettings> Rect;
  std::vector<Part> Parts;
  std::vector<std::unique_ptr<Node>> Children;
  /// True for the root of a template that was included by "Use". Paths in that template start here.
  bool IsTop = false;
  // Stands in front of messages, and is handed on to templates defined within the settings.
  std::string File;
  // Only the root's is used. It is mutable because `TemplateReader` adds to `Inner` while the
  // objects are made from a const tree. The keys of `Inner` are addresses within the settings of
  // the parts, so these settings must not move or change after the first `Make`.
  mutable Outside Beyond;

  void Describe(Fields& fields) override {
    fields("Name", Name);
    fields("Active", IsActive);
    fields("Layer", Layer);
    fields("Position", Position);
    fields("Rotation", Rotation);
    fields("Scale", Scale);
    fields("Rect", Rect);
    ReadByHand rest;
    fields("Components", rest);
    fields("Children", rest);
  }
};

namespace {

// Marks the root of an included template within the data, where it survives `Merge`. `Resolve`
// sets it, and `ReadNode` removes it before the settings are read.
constexpr const char* IsTopKey = "IsTemplateTop";

using Map = AnyValue::Map;
using List = AnyValue::List;

std::string NodeName(AnyValue& node) {
  Map* map = std::get_if<Map>(&node.Value);
  const std::string* name = map ? FindIn<std::string>(*map, "Name") : nullptr;
  // An empty result also stands for a value that is no map. `Merge` never matches children by an
  // empty name.
  return name ? *name : "";
}

// Merges objects member by member and children by name; replaces all other values. Null removes a value, and
// "Names+" appends to the list "Names", which may be missing.
void Merge(Map& base, Map& over) {
  // Values are moved out of `over`, so it must not be used afterwards.
  for (auto& [key, value] : over) {
    if (List* more = std::get_if<List>(&value.Value); more && key.ends_with('+')) {
      // "Names+" with ["c"] turns the list "Names" from ["a", "b"] into ["a", "b", "c"].
      const std::string name = key.substr(0, key.size() - 1);
      if (List* list = FindIn<List>(base, name)) {
        std::ranges::move(*more, std::back_inserter(*list));
      } else {
        base.Set(name, std::move(value));
      }
      continue;
    }
    List* children = key == "Children" ? FindIn<List>(base, key) : nullptr;
    List* added = std::get_if<List>(&value.Value);
    Map* outer = std::get_if<Map>(&value.Value);
    // Comes before the merging cases, so null removes whole lists and maps too, such as
    // "Children".
    if (value.IsNone()) {
      base.Remove(key);
    } else if (children && added) {
      for (AnyValue& child : *added) {
        const std::string name = NodeName(child);
        // Children "Title" and "Icon" merged with "Title" and "Badge" give "Title", "Icon",
        // "Badge": a match is changed in place, while others are appended. Children without a name
        // are appended as well.
        const auto same = std::find_if(children->begin(), children->end(),
                                       [&](AnyValue& one) { return !name.empty() && NodeName(one) == name; });
        if (same == children->end()) {
          children->push_back(std::move(child));
        } else {
          // Both have the same name, and `NodeName` finds names only in maps, so `std::get` can't
          // throw here.
          Merge(std::get<Map>(same->Value), std::get<Map>(child.Value));
        }
      }
    } else if (Map* inner = FindIn<Map>(base, key); inner && outer) {
      Merge(*inner, *outer);
    } else {
      // Lists other than "Children" also end up here and replace the earlier list as a whole.
      base.Set(key, std::move(value));
    }
  }
}

std::optional<AnyValue> ParseFile(const std::string& file, const std::string& text) {
  try {
    return ParseJson(text);
  } catch (const JsonError& error) {
    logger.Error("{}: {}", file, error.what());
    return std::nullopt;
  }
}

/// Returns the text of the file, skipping the first `number` data folders that contain it. Extra data folders
/// come first.
std::optional<std::string> LoadCovered(const Engine& engine, const std::string& file, size_t number) {
  std::vector<std::string> folders = engine.Options().ExtraDataFolders;
  folders.push_back(engine.Options().DataFolder);
  for (const std::string& folder : folders) {
    auto text = TextResources::LoadFrom({folder}, file);
    // Only folders that contain the file are counted. If the first and third folder have it,
    // number 0 gives the text of the first and number 1 that of the third.
    if (text && number-- == 0) return text;
  }
  return std::nullopt;
}

/// Replaces each "Use" by the template that it refers to.
void Resolve(Engine& engine, const std::string& file, AnyValue& value,
             const std::vector<std::string>& within) {
  Map* node = std::get_if<Map>(&value.Value);
  if (!node) return;
  // Children come first, while they still belong to this file alone. After the merge they would be
  // mixed with those of the used template, and "." would no longer be clear.
  if (List* children = FindIn<List>(*node, "Children")) {
    for (AnyValue& child : *children) Resolve(engine, file, child, within);
  }
  const std::string* use = FindIn<std::string>(*node, "Use");
  if (!use) return;
  // "." means the same file in the next data folder that has it, so an extra folder can change a
  // template without repeating it.
  const bool isCovered = *use == ".";
  const std::string usedFile = isCovered ? file : "templates/" + *use;
  // Ends the life of the string behind `use`, which is why `usedFile` was built before. If the key
  // stayed, `Merge` would carry it into the result.
  node->Remove("Use");
  // `within` lists the files being resolved, from the outermost on, and starts with the file
  // itself. The first "." therefore counts 1 and skips the text just being read; a "." in the
  // covered text counts 2 and skips two.
  const auto times = static_cast<size_t>(std::count(within.begin(), within.end(), usedFile));
  if (!isCovered && times > 0) return logger.Error("{}: templates use each other in a circle", file);
  const auto text = isCovered ? LoadCovered(engine, file, times) : engine.GetResources().LoadText(usedFile);
  // After this and the other failures the object keeps its own settings, just without those of the
  // template.
  if (!text) return logger.Error("{}: there is no {}", file, usedFile);
  auto used = ParseFile(usedFile, *text);
  if (!used || !used->As<Map>()) return;
  std::vector<std::string> inner = within;
  inner.push_back(usedFile);
  // The used template is completed under its own file name before anything is laid over it.
  Resolve(engine, usedFile, *used, inner);
  Map& base = std::get<Map>(used->Value);
  base.Set(IsTopKey, true);
  // The node's own settings win over those of the template.
  Merge(base, *node);
  // `node` points into the old value and is invalid from here on.
  value = std::move(*used);
}

// Takes the settings out of `value`, which is used up afterwards. `path` names the parent objects
// and serves only for messages.
std::unique_ptr<ObjectTemplate::Node> ReadNode(Engine& engine, const std::string& file,
                                               const std::string& path, AnyValue& value) {
  auto node = std::make_unique<ObjectTemplate::Node>();
  node->File = file;
  const std::string name = NodeName(value);
  const std::string place = path.empty() ? name : path + "/" + name;
  Map* map = std::get_if<Map>(&value.Value);
  if (!map) {
    logger.Error("{}: {}: an object is written as {{...}}", file, path);
    // The empty node keeps its place among the children, so an object without settings is still
    // made for it.
    return node;
  }
  // Must happen before the reader below sees the map, since the marker is no member of `Node`.
  node->IsTop = map->Remove(IsTopKey);
  SettingsReader(value, file + ": " + place).Read(*node);

  if (Map* components = FindIn<Map>(*map, "Components")) {
    for (auto& [key, settings] : *components) {
      // "Image#2" is a second component of class Image.
      const std::string className = key.substr(0, key.find('#'));
      const ComponentClass* found = engine.GetClasses().Find(className);
      if (!found) {
        logger.Error("{}: {}: there is no component class {}", file, place, className);
        // Skips just this component; the object and its other components are still made.
        continue;
      }
      bool isEnabled = true;
      if (Map* members = std::get_if<Map>(&settings.Value)) {
        // "Enabled" belongs to the component as such and not to the members of its class, so it is
        // taken out before the settings are stored.
        if (const bool* enabled = FindIn<bool>(*members, "Enabled")) {
          isEnabled = *enabled;
          members->Remove("Enabled");
        }
      }
      node->Parts.push_back({found, std::move(settings), isEnabled});
    }
  }
  if (List* children = FindIn<List>(*map, "Children")) {
    for (AnyValue& child : *children) node->Children.push_back(ReadNode(engine, file, place, child));
  }
  return node;
}

/// Collects the components and path scopes of a new object tree. Settings are read after all objects exist,
/// since they can refer to any of them.
class Builder {
 public:
  // A component that waits for its settings. `From` and `Node` point into the template's tree,
  // which `Make` keeps alive.
  struct Made {
    Component* What;
    const ObjectTemplate::Node::Part* From;
    const ObjectTemplate::Node* Node;
    size_t Scope;
  };
  /// Root objects at which the paths of a template file start, and the index of the enclosing file's scope.
  struct Scope {
    // A scene can have several, a template file has one. For scope 0 the list is empty until the
    // objects are made.
    std::vector<EngineObject*> Tops;
    bool IsScene;
    // An index rather than a pointer, since `Scopes` grows while the objects are made. It is lower
    // than the scope's own index, except for scope 0.
    size_t Outer;
  };

  Builder(Engine& engine, const ObjectTemplate::Node& root) : _engine(engine), _root(root) {}

  std::vector<Made> Parts;
  std::vector<Scope> Scopes;

  EngineObject* Resolve(const std::string& path, EngineObject& from, size_t scope) const;

  Engine& _engine;
  const ObjectTemplate::Node& _root;
};

// "1/0" leads to the second child and from there to its first child; an empty path gives the
// object itself. The order of children must be that of the capture. An index out of range gives
// null.
EngineObject* ByIndices(EngineObject* object, std::string_view path) {
  while (object && !path.empty()) {
    const size_t index = std::strtoul(std::string(path).c_str(), nullptr, 10);
    object = index < object->Children().size() ? object->Children()[index] : nullptr;
    const size_t slash = path.find('/');
    path = slash == path.npos ? "" : path.substr(slash + 1);
  }
  return object;
}

// Finds the object that a path refers to, or null. The path must not be empty. "@" and "#" come
// from captured settings: an object outside the captured tree, and a position below its root. The
// other forms are written by hand in template files.
EngineObject* Builder::Resolve(const std::string& path, EngineObject& from, size_t scope) const {
  if (path[0] == '@') {
    const size_t index = std::strtoul(path.c_str() + 1, nullptr, 10);
    return index < _root.Beyond.Objects.size() ? _root.Beyond.Objects[index].Get() : nullptr;
  }
  if (path[0] == '#') return ByIndices(Scopes[0].Tops[0], std::string_view(path).substr(1));
  // The root of the template file that the component belongs to. A scene has no single root.
  if (path == "/") return Scopes[scope].IsScene ? nullptr : Scopes[scope].Tops[0];
  if (path[0] == '.') {
    EngineObject* object = &from;
    std::string_view rest = path;
    // For "../../Title" the loop goes up twice and leaves "Title" for `Find`. For "." nothing is
    // left, which stands for the object itself.
    while (object && rest.starts_with('.')) {
      if (rest.starts_with("..")) object = object->Parent();
      const size_t slash = rest.find('/');
      rest = slash == rest.npos ? "" : rest.substr(slash + 1);
    }
    return object ? object->Find(rest) : nullptr;
  }
  // Searches the component's own template file first, then the files around it. So settings that
  // an including file has merged into a used template can still name objects of the including
  // file.
  while (true) {
    const Scope& here = Scopes[scope];
    for (EngineObject* top : here.Tops) {
      if (!here.IsScene) {
        if (EngineObject* found = top->Find(path)) return found;
        continue;
      }
      const size_t slash = path.find('/');
      // In a scene the first name is that of a top object: "Frame/Title" looks for "Title" below
      // the top object "Frame". If several have this name, the search goes on until one of them
      // contains the rest.
      if (top->Name != std::string_view(path).substr(0, slash)) continue;
      EngineObject* found = slash == path.npos ? top : top->Find(std::string_view(path).substr(slash + 1));
      if (found) return found;
    }
    if (scope == 0) return nullptr;
    scope = here.Outer;
  }
}

// Reads the settings of one component and turns texts that stand for objects and resources into
// the links themselves. Holds references to the builder and its entry, so it must not outlive
// them.
class TemplateReader : public SettingsReader {
 public:
  TemplateReader(const Builder& builder, const Builder::Made& made)
      : SettingsReader(made.From->Settings, fmt::format("{}: {} ({})", made.Node->File,
                                                        made.What->Object().Path(), made.From->Class->Name)),
        _builder(builder),
        _made(made) {}

  using SettingsReader::Visit;
  void VisitLink(FieldLink& link) override {
    if (auto* object = dynamic_cast<ObjectLink*>(&link)) {
      VisitObject(*object);
    } else if (auto* resource = dynamic_cast<ResourceLink*>(&link)) {
      VisitResource(*resource);
    } else {
      // Links of other kinds know themselves how they are written.
      link.VisitAsData(*this);
    }
  }

 private:
  void VisitObject(ObjectLink& link) {
    std::string path;
    Visit(path);
    if (path.empty()) {
      link.Set(nullptr);
      return;
    }
    EngineObject* target = _builder.Resolve(path, _made.What->Object(), _made.Scope);
    // The target of a copied reference may have been destroyed since, which isn't an error in the data.
    if (!target && path[0] == '@') return;
    if (!target) return ReportHere(fmt::format("there is no object '{}'", path));
    // The object exists, but lacks the component that the member refers to.
    if (!link.Set(target))
      ReportHere(fmt::format("'{}' has no component of the class that belongs here", path));
  }

  void VisitResource(ResourceLink& link) {
    Resources& resources = _builder._engine.GetResources();
    if (link.Kind() == typeid(ObjectTemplate) && Here().As<Map>()) {
      // The address of the data serves as key, so the template within this setting is built once
      // and then shared by all objects made from the outer template.
      auto& inner = _builder._root.Beyond.Inner[&Here()];
      if (!inner) inner = ObjectTemplate::FromValue(_builder._engine, _made.Node->File, Here());
      link.Set(inner);
      return;
    }
    std::string name;
    Visit(name);
    if (name.empty()) {
      link.Set(nullptr);
    } else if (const size_t held = IndexOfHeld(name); held < _builder._root.Beyond.Resources.size()) {
      link.Set(_builder._root.Beyond.Resources[held]);
    } else if (auto resource = resources.Load(link.Kind(), name, false)) {
      link.Set(resource);
    } else {
      ReportHere(fmt::format("there is no {} '{}'", resources.KindLabel(link.Kind()), name));
    }
  }

  /// Returns the index in `Outside::Resources` from a text such as "@3", or npos for a resource name.
  static size_t IndexOfHeld(const std::string& name) {
    return name[0] == '@' ? std::strtoul(name.c_str() + 1, nullptr, 10) : std::string::npos;
  }

  const Builder& _builder;
  const Builder::Made& _made;
};

/// Captures the settings of existing components. Objects within the tree are written as indices, since names
/// may not be unique.
class CaptureWriter : public SettingsWriter {
 public:
  CaptureWriter(AnyValue& into, EngineObject& top, Outside& outside)
      : SettingsWriter(into), _top(top), _outside(outside) {}

  using SettingsWriter::Visit;
  void VisitLink(FieldLink& link) override {
    if (auto* object = dynamic_cast<ObjectLink*>(&link)) {
      Here() = ObjectText(object->Get());
    } else if (auto* resource = dynamic_cast<ResourceLink*>(&link)) {
      // The empty text is what `TemplateReader` reads as no resource.
      Here() = "";
      if (auto held = resource->Get()) {
        // The size before the addition is the index of the new entry, so the first resource
        // becomes "@0".
        Here() = fmt::format("@{}", _outside.Resources.size());
        _outside.Resources.push_back(held);
      }
    } else {
      link.VisitAsData(*this);
    }
  }

 private:
  std::string ObjectText(EngineObject* target) {
    if (!target) return "";
    std::string path;
    // Climbs from the target to the captured root and puts each index in front. The second child
    // of the root's first child gives "1", then "0/1", and finally "#0/1"; the root itself gives
    // "#".
    for (EngineObject* at = target; at; at = at->Parent()) {
      if (at == &_top) return "#" + path;
      path = std::to_string(at->SiblingIndex()) + (path.empty() ? "" : "/" + path);
    }
    // The climb never met the captured root, so the target lies outside and is kept by handle.
    _outside.Objects.push_back(target);
    return fmt::format("@{}", _outside.Objects.size() - 1);
  }
  EngineObject& _top;
  Outside& _outside;
};

}  // namespace

ObjectTemplate::ObjectTemplate(Engine& engine, std::shared_ptr<Node> root)
    : _engine(engine), _root(std::move(root)) {}
ObjectTemplate::~ObjectTemplate() = default;
const std::string& ObjectTemplate::Name() const {
  return _root->Name;
}

std::shared_ptr<ObjectTemplate> ObjectTemplate::Parse(Engine& engine, const std::string& file,
                                                      const std::string& text) {
  auto value = ParseFile(file, text);
  // Null if the text can't be parsed, which `ParseFile` has already logged.
  return value ? FromValue(engine, file, std::move(*value)) : nullptr;
}

// The list for `Resolve` starts with the file itself, so a template that uses itself by name is
// found to be a circle.
std::shared_ptr<ObjectTemplate> ObjectTemplate::FromValue(Engine& engine, const std::string& file,
                                                          AnyValue value) {
  ::Resolve(engine, file, value, {file});
  return std::shared_ptr<ObjectTemplate>(new ObjectTemplate(engine, ReadNode(engine, file, "", value)));
}

std::shared_ptr<ObjectTemplate> ObjectTemplate::Capture(EngineObject& object) {
  auto root = std::make_shared<Node>();
  // A lambda can't name itself, so it gets itself as the first argument to call itself for the
  // children.
  const auto capture = [&](const auto& self, EngineObject& from, Node& node) -> void {
    const Transform& transform = from.GetTransform();
    node.Name = from.Name;
    // The object's own switch, not whether its parents are active too; those aren't part of the
    // copy.
    node.IsActive = from.IsSelfActive();
    node.Layer = Layers::Name(from.Layer);
    node.Position = transform.LocalPosition();
    node.Rotation = transform.LocalRotation();
    node.Scale = transform.LocalScale();
    if (const RectTransform* rect = from.GetRect()) {
      node.Rect.emplace();
      node.Rect->AnchorMin = rect->AnchorMin();
      node.Rect->AnchorMax = rect->AnchorMax();
      node.Rect->Pivot = rect->Pivot();
      node.Rect->Position = rect->AnchoredPosition();
      node.Rect->Size = rect->SizeDelta();
    }
    for (const auto& component : from.Components()) {
      auto& part = node.Parts.emplace_back(Node::Part{component->_class, {}, component->IsEnabled()});
      // Passes the captured root and its `Beyond` at every depth, since `Builder` resolves "#" and
      // "@" from the root alone.
      CaptureWriter(part.Settings, object, root->Beyond).Write(*component);
    }
    for (EngineObject* child : from.Children()) {
      self(self, *child, *node.Children.emplace_back(std::make_unique<Node>()));
    }
  };
  capture(capture, object, *root);
  root->File = "a copy of " + object.Path();
  return std::shared_ptr<ObjectTemplate>(new ObjectTemplate(object.GetEngine(), root));
}

std::vector<EngineObject*> ObjectTemplate::Make(EngineObject* parent, bool isWithTop) const {
  // Keeps the tree alive until all settings are read.
  const std::shared_ptr<Node> root = _root;
  Engine& engine = _engine;
  Builder builder(engine, *root);
  // Scope 0 covers the whole tree. Without the top object it is a scene, whose paths start with
  // the names of the top objects.
  builder.Scopes.push_back({{}, !isWithTop, 0});

  const auto make = [&](const auto& self, const Node& node, EngineObject* under,
                        size_t scope) -> EngineObject* {
    EngineObject& object = engine.MakeObject(node.Name, under);
    // The root is left out, as scope 0 already stands for it.
    if (node.IsTop && &node != root.get()) {
      builder.Scopes.push_back({{&object}, false, scope});
      // Changes only this call's copy, so the object and those below it use the new scope while
      // its siblings keep the enclosing one.
      scope = builder.Scopes.size() - 1;
    }
    // Only stores the flag. The Instantiate methods call `RefreshActivity` once the settings have
    // been read.
    object._isActive = node.IsActive;
    if (!node.Layer.empty()) object.Layer = Layers::Number(node.Layer);
    Transform& transform = object.GetTransform();
    if (node.Rect) {
      RectTransform& rect = object.MakeRect();
      rect.SetAnchors(node.Rect->AnchorMin, node.Rect->AnchorMax);
      rect.SetPivot(node.Rect->Pivot);
      rect.SetSizeDelta(node.Rect->Size);
      transform.SetLocalPosition(node.Position);
      // Set after the local position, so that the rectangle has the last word where both place the
      // object.
      rect.SetAnchoredPosition(node.Rect->Position);
    } else {
      transform.SetLocalPosition(node.Position);
    }
    transform.SetLocalRotation(node.Rotation);
    transform.SetLocalScale(node.Scale);
    for (const Node::Part& part : node.Parts) {
      Component& component = object.Attach(*part.Class);
      component._isEnabled = part.IsEnabled;
      // The settings wait until the whole tree exists, because they may name objects that are made
      // later.
      builder.Parts.push_back({&component, &part, &node, scope});
    }
    for (const auto& child : node.Children) self(self, *child, &object, scope);
    return &object;
  };

  std::vector<EngineObject*> made;
  if (isWithTop) {
    made.push_back(make(make, *root, parent, 0));
  } else {
    for (const auto& child : root->Children) made.push_back(make(make, *child, parent, 0));
  }
  // Must be filled before the settings are read, since `Resolve` looks up paths from here.
  builder.Scopes[0].Tops = made;
  for (const Builder::Made& part : builder.Parts) TemplateReader(builder, part).Read(*part.What);
  return made;
}

// Makes the tree at the origin of its parent: position, rotation and scale of the template's root
// are dropped, while those of its children stay. The reset comes before `RefreshActivity`.
EngineObject& ObjectTemplate::Instantiate(EngineObject* parent) const {
  EngineObject& made = *Make(parent, true)[0];
  made.GetTransform().SetLocalPosition({});
  if (RectTransform* rect = made.GetRect()) rect->SetAnchoredPosition({});
  made.GetTransform().SetLocalRotation(0);
  made.GetTransform().SetLocalScale(1);
  made.RefreshActivity();
  return made;
}

// Like `Instantiate`, but the root keeps the position, rotation and scale from the template.
EngineObject& ObjectTemplate::InstantiateInPlace(EngineObject* parent) const {
  EngineObject& made = *Make(parent, true)[0];
  made.RefreshActivity();
  return made;
}

// Makes the children of the root as top objects without the root itself, as for a scene.
void ObjectTemplate::InstantiateChildren() const {
  const std::vector<EngineObject*> made = Make(nullptr, false);
  for (EngineObject* top : made) {
    // An object may already be destroyed when its turn comes, for example as a result of
    // refreshing an earlier one.
    if (!top->IsDestroyed()) top->RefreshActivity();
  }
}
