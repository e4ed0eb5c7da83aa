#pragma once

#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"
#include "meta/catalogue/WorldProfile.h"
#include "presentation/popups/Popup.h"
#include "presentation/views/StateViewSwitcher.h"
#include "ui/tutorials/PopupTutorialInterfaces.h"

class BoosterWheelPopupComponentView;
class DebugLevelView;
class LevelProgressProfile;
class SocialWheelPopupComponentView;
class StarsAchievedPopupComponentView;

/// Shown before a level that isn't in a shop: its goal, and the boosters to take along.
class EnterLevelPopup : public Popup, public IPopupButtonTutorial {
 public:
  static constexpr const char* ClassName = "EnterLevelPopup";
  static constexpr const char* NormalStateKey = "Normal";
  static constexpr const char* HardModeStateKey = "Hard";

  /// By the id of the level's setup.
  SerializedSpriteDictionary ModeSprites;
  Handle<UiImage> ModeImageView;
  Handle<Label> ModeText, LevelNumberText;
  Handle<StarsAchievedPopupComponentView> StarsAchieved;
  Handle<BoosterWheelPopupComponentView> BoosterWheel;
  Handle<Button> EnterLevelButton;
  /// Optional.
  Handle<SocialWheelPopupComponentView> SocialWheel;
  Handle<StateViewSwitcher> HardModeViewSwitcher;
  /// Only in debug builds.
  Handle<DebugLevelView> DebugView;

  void Describe(Fields& fields) override;
  Button* GetButtonForTutorial() const override { return EnterLevelButton.Get(); }
  void OnStart() override;
  /// Also selects the level.
  void Initialize(std::shared_ptr<KQMiniLevelProfile> level, std::shared_ptr<NodeProfile> node,
                  std::shared_ptr<KQWorldProfile> world);
  void Close() override;
  /// Starts the level if the player has chosen to play. Otherwise returns to the map, if another scene is
  /// active.
  void DidClose() override;
  void Clean() override;
  void PrepareForTutorials() override;
  void CleanupFromTutorials() override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void EnterLevel();
  void ShowMode();
  void ShowFriends();
  bool IsBossLevel() const;
  std::shared_ptr<LevelProgressProfile> GetRecord() const;
  void SetButtonsUsable(bool isUsable);

  std::shared_ptr<KQMiniLevelProfile> _level;
  std::shared_ptr<NodeProfile> _node;
  bool _shouldGoToLevel = false;
  Subscription _connections;
};
