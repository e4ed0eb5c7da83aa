#pragma once

#include <memory>
#include <string>

#include "engine/resources/ObjectTemplate.h"
#include "presentation/popups/PopupController.h"

class LocalizationManager;

/// The game's very first scene: asks for consent where the law wants that, before anything else begins.
/// Everywhere else it goes on to the next scene at once. It uses no service of the game.
class GDPRConsentSceneController : public Component {
 public:
  static constexpr const char* ClassName = "GDPRConsentSceneController";
  static constexpr const char* SceneName = "ConsentScene";

  Handle<PopupController> ConstentPopupController;
  std::shared_ptr<ObjectTemplate> SoftSellPopup, HardSellPopup;
  /// The game's sound, which stays from here on.
  std::shared_ptr<ObjectTemplate> Audio;
  std::string SceneToLoadNext;

  void Describe(Fields& fields) override;
  void ShowSoftSellPopup();
  void ShowHardSellPopup();
  void Consent();
  /// There is a saved game.
  bool IsExistingUser() const;

 protected:
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  template <class T>
  T* Make(const ObjectTemplate& popup);

  std::shared_ptr<LocalizationManager> _texts;
  bool _isMusicDue = false;
};
