#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/resources/Resource.h"

class Engine;
class EngineObject;

/// A tree of objects with their components and settings, from which copies are made. Read from
/// "templates/<name>.json", or taken from a living object. A file holds, all of it optional:
///
///   {"Use": "common/frame",            another template to stand on; what follows overrides it
///    "Name": "Title", "Active": true, "Layer": "Level_Cells",
///    "Position": [0, 0, 0], "Rotation": 0, "Scale": [1, 1, 1],
///    "Rect": {"AnchorMin": [0, 0], "AnchorMax": [1, 1], "Pivot": [0.5, 0.5],
///             "Position": [0, 0], "Size": [0, 0]},
///    "Components": {"Image": {...settings}, "Image#2": {...}},
///    "Children": [...]}                 children of the same name are overridden, others added
///
/// A file of an extra data folder may stand on the one that it covers, with "Use": ".". What follows a "Use"
/// can add to a list among the settings: "Options+": [...].
class ObjectTemplate : public Resource {
 public:
  struct Node;
  ~ObjectTemplate() override;

  /// Null, and a logged line with file and place, when the text can't be read at all.
  static std::shared_ptr<ObjectTemplate> Parse(Engine& engine, const std::string& file,
                                               const std::string& text);
  /// As the object is now. References out of its tree stay as they are.
  static std::shared_ptr<ObjectTemplate> Capture(EngineObject& object);

  /// A new object under the parent: local position 0 (anchored position 0), no rotation, unit scale. Without
  /// a parent at the top of the active scene.
  EngineObject& Instantiate(EngineObject* parent = nullptr) const;
  /// The same, placed as the template says.
  EngineObject& InstantiateInPlace(EngineObject* parent = nullptr) const;
  /// Only what stands below the template's top, at the top of the active scene: how scenes are made.
  void InstantiateChildren() const;
  const std::string& Name() const;
  /// From data that was read already.
  static std::shared_ptr<ObjectTemplate> FromValue(Engine& engine, const std::string& file, AnyValue value);

 private:
  ObjectTemplate(Engine& engine, std::shared_ptr<Node> root);
  /// The objects with their settings, not yet active.
  std::vector<EngineObject*> Make(EngineObject* parent, bool isWithTop) const;

  Engine& _engine;
  std::shared_ptr<Node> _root;
};
