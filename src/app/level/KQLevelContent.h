#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/resources/ObjectTemplate.h"

/// Adds objects to the level scene without changes to the scene's file.
class KQLevelContent : public Component {
 public:
  static constexpr const char* ClassName = "KQLevelContent";
  std::vector<std::shared_ptr<ObjectTemplate>> PrefabsToLoad;

  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override;
};
