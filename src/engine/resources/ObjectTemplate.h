#pragma once

#include <memory>
#include <string>

#include "engine/resources/Resource.h"

class Engine;
class EngineObject;

/// A tree of objects with their components and settings, from which copies are made. Read from
/// "templates/<name>.json", or taken from a living object.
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
  const std::string& Name() const;

 private:
  ObjectTemplate(Engine& engine, std::unique_ptr<Node> root);
  EngineObject& Make(EngineObject* parent, bool isInPlace) const;

  Engine& _engine;
  std::unique_ptr<Node> _root;
};
