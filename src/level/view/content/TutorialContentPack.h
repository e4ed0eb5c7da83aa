#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/resources/ObjectTemplate.h"
#include "presentation/scenes/BaseLoadedContent.h"
#include "presentation/scenes/DynamicPrefabLoader.h"

/// The panels of one tutorial, in their order.
class TutorialContentPack : public BaseLoadedContent {
 public:
  static constexpr const char* ClassName = "TutorialContentPack";
  std::vector<std::shared_ptr<ObjectTemplate>> Prefabs;

  void Describe(Fields& fields) override;
};

/// The panels that tutorial popups show. Nothing is loaded before a level asks for its tutorials.
class TutorialExplanationContent : public Component {
 public:
  using PanelList = std::vector<std::shared_ptr<ObjectTemplate>>;

  void Describe(Fields& fields) override;
  /// With a tutorial's id behind it, the required state of that tutorial's content.
  virtual std::string GetTutorialPrefix() const { return ""; }
  /// The templates of the tutorial's panels; empty when it has no content here.
  PanelList GetObjectSet(const std::string& key) const;
  void LoadTutorialContentForIds(const std::vector<std::string>& ids);

  DynamicPrefabLoader::PackList AvailableContent;

 protected:
  void OnCreate() override;
  void OnDestroy() override;
  /// What the content shows; empty goes on with the next pack.
  virtual PanelList GetPanels(const DynamicPrefabLoader::Content& content) const;

 private:
  std::unique_ptr<DynamicPrefabLoader> _loader;
};

/// For the popup with three panels side by side.
class TutorialImageContent : public TutorialExplanationContent {
 public:
  static constexpr const char* ClassName = "TutorialImageContent";
  std::string GetTutorialPrefix() const override { return "tutorial_static-3-panel_"; }
};

/// For the popup with one moving panel.
class TutorialAnimatedContent : public TutorialExplanationContent {
 public:
  static constexpr const char* ClassName = "TutorialAnimatedContent";
  std::string GetTutorialPrefix() const override { return "tutorial_animated-panel_"; }

 protected:
  PanelList GetPanels(const DynamicPrefabLoader::Content& content) const override;
};
