#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/resources/ObjectTemplate.h"
#include "presentation/scenes/BaseLoadedContent.h"
#include "presentation/scenes/DynamicPrefabLoader.h"

/// The panels of a tutorial, in order.
class TutorialContentPack : public BaseLoadedContent {
 public:
  static constexpr const char* ClassName = "TutorialContentPack";
  std::vector<std::shared_ptr<ObjectTemplate>> Prefabs;

  void Describe(Fields& fields) override;
};

/// Panels for tutorial popups. Loaded by `LoadTutorialContentForIds`.
class TutorialExplanationContent : public Component {
 public:
  using PanelList = std::vector<std::shared_ptr<ObjectTemplate>>;

  void Describe(Fields& fields) override;
  /// Prefix of tutorial ids in `RequiredState`.
  virtual std::string GetTutorialPrefix() const { return ""; }
  /// Templates of the tutorial's panels; empty if there is no content for it here.
  PanelList GetObjectSet(const std::string& key) const;
  void LoadTutorialContentForIds(const std::vector<std::string>& ids);

  DynamicPrefabLoader::PackList AvailableContent;

 protected:
  void OnCreate() override;
  void OnDestroy() override;
  /// Panels from one entry of a content pack. If empty, the search continues with the next pack.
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

/// For the popup with one animated panel.
class TutorialAnimatedContent : public TutorialExplanationContent {
 public:
  static constexpr const char* ClassName = "TutorialAnimatedContent";
  std::string GetTutorialPrefix() const override { return "tutorial_animated-panel_"; }

 protected:
  PanelList GetPanels(const DynamicPrefabLoader::Content& content) const override;
};
