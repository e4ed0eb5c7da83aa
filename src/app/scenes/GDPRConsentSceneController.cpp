/*
 * Decides at the start whether consent is needed and either loads the next scene or shows popups
 * until Consent() is called. The soft and the hard popup lead to each other, each made anew from
 * its template, and consenting in the soft one leaves the scene. Texts and, for new players, sound
 * are set up here, with the music started from OnFrame() once it has loaded.
 */
#include "app/scenes/GDPRConsentSceneController.h"

#include <filesystem>

#include "app/start/LocalizationLoader.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/resources/TextResources.h"
#include "meta/account/KQDataStore.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/AudioManager.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "services/consent/GDPRManager.h"
#include "ui/popups/privacy/GDPRSoftSellConsentPopup.h"

void GDPRConsentSceneController::Describe(Fields& fields) {
  fields("ConstentPopupController", ConstentPopupController, FieldRule::Required);
  fields("SoftSellPopup", SoftSellPopup, FieldRule::Required);
  fields("HardSellPopup", HardSellPopup, FieldRule::Required);
  fields("Audio", Audio, FieldRule::Required);
  fields("SceneToLoadNext", SceneToLoadNext, FieldRule::Required);
}

void GDPRConsentSceneController::OnFirstFrame() {
  if (!GDPRManager::ShouldShowGDPRScreen()) {
    GetEngine().GetScenes().Load(SceneToLoadNext);
    return;
  }
  const EngineOptions& options = GetEngine().Options();
  // The folders have to be set before the texts are loaded, and the texts before a popup shows
  // them.
  TextResources::SetFolder(options.DataFolder, options.ExtraDataFolders);
  _texts = LocalizationLoader::LoadLocalizations();
  ShowSoftSellPopup();
  // Settings aren't loaded yet: stay silent, since a returning player may have muted the sound.
  if (IsExistingUser()) return;
  Audio->Instantiate();
  AudioManager::EnsureSoundFxAlignWithSetting();
  AudioManager::EnsureMusicAlignsWithSetting();
  _isMusicDue = true;
}

void GDPRConsentSceneController::OnFrame() {
  if (!_isMusicDue) return;
  const auto& sounds = AudioManager::Instance()->Loader;
  if (sounds && sounds->CheckIsFinishedLoading()) {
    // PlayAudio() reports whether the music started. Until it did, the flag stays set and the next
    // frame tries again.
    _isMusicDue = !AudioManager::PlayAudio(AudioConstants::MUSIC_SPLASH);
  }
}

template <class T>
T* GDPRConsentSceneController::Make(const ObjectTemplate& popup) {
  // Created under the popup controller and then deactivated, so that it stays hidden until
  // ShowPopup().
  EngineObject& made = HelperEngine::MakeFromPrefab(popup, &ConstentPopupController->Object(), true);
  made.SetActive(false);
  T* component = made.GetComponent<T>();
  ConstentPopupController->CleanCompletions(component);
  return component;
}

void GDPRConsentSceneController::ShowSoftSellPopup() {
  auto* popup = Make<GDPRSoftSellConsentPopup>(*SoftSellPopup);
  // The first action closes this popup and asks again with the hard one; the second consents.
  popup->Populate({[this, popup] {
                     popup->Close();
                     ShowHardSellPopup();
                   },
                   [this] { Consent(); }});
  ConstentPopupController->ShowPopup(popup, true);
}

void GDPRConsentSceneController::ShowHardSellPopup() {
  auto* popup = Make<MultiActionPopup>(*HardSellPopup);
  LocalizedRichUiText::Show(popup->Body,
                            IsExistingUser() ? "GDPR_Consent_HardSell_1" : "GDPR_Consent_HardSell_2");
  popup->Populate({[] {},
                   [this, popup] {
                     popup->Close();
                     ShowSoftSellPopup();
                   }});
  ConstentPopupController->ShowPopup(popup, true);
}

void GDPRConsentSceneController::Consent() {
  // Stored first, so that the consent is in place when the next scene starts.
  GDPRManager::SetConsentGranted(true);
  // The intro video has its own music.
  AudioManager::StopAllMusic();
  GetEngine().GetScenes().Load(SceneToLoadNext);
}

bool GDPRConsentSceneController::IsExistingUser() const {
  // Only tests for the file and doesn't read it, so this works before the player's data is loaded.
  return std::filesystem::exists(KQDataStore::GetFilePath(GetEngine().Options().PersistentFolder));
}
