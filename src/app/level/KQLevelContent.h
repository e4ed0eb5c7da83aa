#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/resources/ObjectTemplate.h"

/// Creates an object from each of its templates when the level scene is loaded.
class KQLevelContent : public Component {
 public:
  static constexpr const char* ClassName = "KQLevelContent";
  std::vector<std::shared_ptr<ObjectTemplate>> PrefabsToLoad;

  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override;
};
