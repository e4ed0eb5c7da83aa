#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/resources/Resource.h"

class Engine;
class EngineObject;

/// A tree of objects with their components and settings, from which copies are created. Read from JSON, such
/// as "templates/<name>.json", or captured from an existing object. Format (all keys are optional):
///
///   {"Use": "common/frame",            base template; the other keys override its values
///    "Name": "Title", "Active": true, "Layer": "Level_Cells",
///    "Position": [0, 0, 0], "Rotation": 0, "Scale": [1, 1, 1],
///    "Rect": {"AnchorMin": [0, 0], "AnchorMax": [1, 1], "Pivot": [0.5, 0.5],
///             "Position": [0, 0], "Size": [0, 0]},
///    "Components": {"Image": {...settings}, "Image#2": {...}},
///    "Children": [...]}                 overrides children with the same name, adds the others
///
/// With "Use": ".", a file in an extra data folder extends the file that it replaces. Together with "Use", a
/// key such as "Options+": [...] appends to the list "Options" of the base template.
class ObjectTemplate : public Resource {
 public:
  struct Node;
  ~ObjectTemplate() override;

  /// Returns null and logs an error if the text isn't valid JSON.
  static std::shared_ptr<ObjectTemplate> Parse(Engine& engine, const std::string& file,
                                               const std::string& text);
  /// Captures the object's current state. References to objects outside its tree are kept.
  static std::shared_ptr<ObjectTemplate> Capture(EngineObject& object);

  /// Creates an object under the parent, with local position 0 (anchored position 0), no rotation and unit
  /// scale. Without a parent it becomes a top-level object of the active scene.
  EngineObject& Instantiate(EngineObject* parent = nullptr) const;
  /// Like `Instantiate`, but with the template's position, rotation and scale.
  EngineObject& InstantiateInPlace(EngineObject* parent = nullptr) const;
  /// Creates only the children of the template's root, as top-level objects of the active scene. Used for
  /// loading scenes.
  void InstantiateChildren() const;
  const std::string& Name() const;
  /// Creates a template from parsed JSON.
  static std::shared_ptr<ObjectTemplate> FromValue(Engine& engine, const std::string& file, AnyValue value);

 private:
  ObjectTemplate(Engine& engine, std::shared_ptr<Node> root);
  /// Creates the objects and their components with all settings, but doesn't activate them.
  std::vector<EngineObject*> Make(EngineObject* parent, bool isWithTop) const;

  Engine& _engine;
  std::shared_ptr<Node> _root;
};
