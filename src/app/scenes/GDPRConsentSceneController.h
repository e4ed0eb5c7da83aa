#pragma once

#include <memory>
#include <string>

#include "engine/resources/ObjectTemplate.h"
#include "presentation/popups/PopupController.h"

class LocalizationManager;

/// The first scene of the game. Asks for consent where the law requires it, before anything else starts;
/// otherwise continues with the next scene immediately. Doesn't use any services.
class GDPRConsentSceneController : public Component {
 public:
  static constexpr const char* ClassName = "GDPRConsentSceneController";
  static constexpr const char* SceneName = "ConsentScene";

  Handle<PopupController> ConstentPopupController;
  std::shared_ptr<ObjectTemplate> SoftSellPopup, HardSellPopup;
  /// The persistent object for the game's sound.
  std::shared_ptr<ObjectTemplate> Audio;
  std::string SceneToLoadNext;

  void Describe(Fields& fields) override;
  void ShowSoftSellPopup();
  void ShowHardSellPopup();
  void Consent();
  /// A save file exists.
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
