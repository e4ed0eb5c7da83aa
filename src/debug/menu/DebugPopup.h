#pragma once

#include "engine/resources/ObjectTemplate.h"
#include "presentation/popups/Popup.h"

/// Holds the developers' window. It leaves with the scene that it was opened in.
class DebugPopup : public Popup {
 public:
  static constexpr const char* ClassName = "DebugPopup";
  Handle<EngineObject> Container;
  std::shared_ptr<ObjectTemplate> WindowPrefab;

  void Describe(Fields& fields) override;
  void Initialize(const std::string& page);

  /// At the page of that key, or at the first one. Null without popups.
  static DebugPopup* OpenDebugPopup(const std::string& page = "");
  /// For what its rows open in its place.
  static void CloseAll();

 private:
  Subscription _sceneChanges;
};

/// Opens the developers' window from somewhere in the game. Only there while the tools are on.
class DebugPageButton : public Component {
 public:
  static constexpr const char* ClassName = "DebugPageButton";
  std::string Page;

  void Describe(Fields& fields) override { fields("Page", Page); }

 protected:
  void OnFirstFrame() override;
};
