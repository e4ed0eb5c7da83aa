#pragma once

#include "engine/resources/ObjectTemplate.h"
#include "presentation/popups/Popup.h"

/// Popup with the debug window. Closes when its scene is left.
class DebugPopup : public Popup {
 public:
  static constexpr const char* ClassName = "DebugPopup";
  Handle<EngineObject> Container;
  std::shared_ptr<ObjectTemplate> WindowPrefab;

  void Describe(Fields& fields) override;
  void Initialize(const std::string& page);

  /// Opens the page with this key, or the default page if the key is empty. Returns null if the popup can't
  /// be opened.
  static DebugPopup* OpenDebugPopup(const std::string& page = "");
  /// Closes the menu, for rows that open something else.
  static void CloseAll();

 private:
  Subscription _sceneChanges;
};

/// A button in the game that opens the debug window. Hidden if the debug tools are off when it appears.
class DebugPageButton : public Component {
 public:
  static constexpr const char* ClassName = "DebugPageButton";
  std::string Page;

  void Describe(Fields& fields) override { fields("Page", Page); }

 protected:
  void OnFirstFrame() override;
};
