/*
 * Shows a gate's levels as a row with a truck at the player's position. `OnCreate` builds the row,
 * and `PopulateWithLevel` must supply the gate before the first frame, which reads the progress.
 * That frame either shows the current state or, if the session asks for it, starts a chain of
 * callbacks: the finished level is marked, the truck drives on, the next level unlocks and the row
 * is refreshed. Tutorials can take the skip button out of this flow.
 */
#include "ui/popups/gates/EnterGatePopup.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "engine/widgets/Layout.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/catalogue/WorldProfile.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/MapPopups.h"
#include "presentation/popups/PopupOpenings.h"
#include "presentation/views/ThemePicture.h"
#include "ui/map/MainPathNodeButton.h"
#include "ui/popups/road/DebugLevelView.h"

void EnterGatePopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("SkipButton", SkipButton, FieldRule::Required);
  fields("EnterLevelButtonContainer", EnterLevelButtonContainer, FieldRule::Required);
  fields("EnterLevelButton", EnterLevelButton, FieldRule::Required);
  fields("LevelSelectContainer", LevelSelectContainer, FieldRule::Required);
  fields("ExampleLevelSelectView", ExampleLevelSelectView, FieldRule::Required);
  fields("ExampleLineView", ExampleLineView, FieldRule::Required);
  fields("Truck", Truck, FieldRule::Required);
  fields("DebugView", DebugView);
}

void EnterGatePopup::OnCreate() {
  const auto add = [this](EngineObject& example) -> EngineObject& {
    EngineObject& made = GetEngine().Clone(example, LevelSelectContainer.Get());
    // Clones are activated here, so the examples themselves can stay inactive in the prefab.
    made.SetActive(true);
    return made;
  };
  // Lines go only between levels: a maximum of 3 would give level, line, level, line, level. Only
  // the levels enter `GateLevelViews`, so its indices are level numbers starting at 0.
  for (int i = 0; i < GateProgressProfile::MaxNumberLevels; ++i) {
    if (i > 0) add(*ExampleLineView);
    GateLevelViews.push_back(add(ExampleLevelSelectView->Object()).GetComponent<GateLevelSelectView>());
  }
}

void EnterGatePopup::PopulateWithLevel(std::shared_ptr<::GateNodeProfile> nodeProfile,
                                       std::shared_ptr<::WorldProfile> world,
                                       Handle<::GateNodeButton> button) {
  GateNodeProfile = std::move(nodeProfile);
  WorldProfile = std::move(world);
  GateNodeButton = button;
  // Has to follow the assignments above, since the theme is looked up from the stored gate.
  ThemePicture::ShowAll(Object(),
                        Services::Need<UniverseAccessor>().GetManager().GetThemeOf(GateNodeProfile.get()));
  if (DebugView) DebugView->PopulateWithLevel(GateNodeProfile, WorldProfile.get());
}

void EnterGatePopup::OnStart() {
  OnAnswer(EnterLevelButton, [this] { EnterNextLevel(); });
  OnTap(SkipButton, [this] { RespondToSkip(); });
}

void EnterGatePopup::OnFrame() {
  // `exchange` returns the old value, so only the first frame gets past this line.
  if (std::exchange(_hasAppeared, true)) return;
  // Reads and clears the request in one step, so the drive isn't repeated the next time the popup
  // opens.
  if (std::exchange(Services::Need<ClientSessionData>().NeedToAnimateGateTruckMovingToNextLevel, false)) {
    return AnimateTruckToLevel();
  }
  const int last = static_cast<int>(GateLevelViews.size()) - 1;
  // The truck stops at the last level while the count isn't limited: with 3 views and 3 defeated
  // levels it stands at index 2, and the views still receive 3.
  RefreshGates(std::min(last, GetDefeatedLevels()), GetDefeatedLevels());
}

// Position and count are separate because they differ once all levels are defeated. During
// tutorials the skip button is left alone.
void EnterGatePopup::RefreshGates(int truckPosition, int numberDefeated) {
  for (int i = 0; i < std::ssize(GateLevelViews); ++i) GateLevelViews[i]->Populate(i, numberDefeated);
  Truck->RefreshPosition(PositionOf(truckPosition));
  if (IsSkipButtonSpeciallyDisabled) return;
  SkipButton->Object().SetActive(IsAllowedToSkip(numberDefeated));
  SkipButton->IsInteractable = true;
}

Vec2 EnterGatePopup::PositionOf(int index) const {
  // In the first visible frame the row hasn't been laid out yet.
  if (auto* layout = LevelSelectContainer->GetComponent<Layout>()) layout->Arrange();
  const GateLevelSelectView* view = GetGateLevelView(index);
  // An index outside the row gives the origin.
  return view ? view->GetRect()->AnchoredPosition() : Vec2();
}

void EnterGatePopup::AnimateTruckToLevel() {
  // Starts from the state before the latest win. With 2 defeated levels the row first shows 1,
  // with the truck at index 1; `UnlockLevel` later refreshes it to 2.
  const int finished = std::max(0, GetDefeatedLevels() - 1);
  RefreshGates(finished, finished);
  // Takes its place before the truck arrives, because the play button beside it would move under the finger.
  SkipButton->Object().SetActive(!IsSkipButtonSpeciallyDisabled && IsAllowedToSkip(GetDefeatedLevels()));
  // Visible but not yet usable; the `RefreshGates` call at the end of the drive enables it.
  SkipButton->IsInteractable = false;
  BaseAudioManager::PlayAudio("sfx_bossgate_coinflip-sparkle");
  if (GateLevelSelectView* mark = GetGateLevelView(finished)) {
    mark->Play(GateLevelSelectView::StateComplete, false, [this, finished] { DriveFrom(finished); });
  }
}

void EnterGatePopup::DriveFrom(int finished) {
  BaseAudioManager::PlayAudio("sfx_bossgate_coinflip");
  const int next = finished + 1;
  // `PositionOf` would return the origin for a missing level, so the truck only drives if there is
  // a next one.
  if (GetGateLevelView(next)) Truck->MoveToPosition(PositionOf(next), [this, next] { UnlockLevel(next); });
}

void EnterGatePopup::UnlockLevel(int index) {
  // The level without a successor is the boss: in a row of 3 that is index 2.
  const bool isLast = !GetGateLevelView(index + 1);
  const int state = isLast ? GateLevelSelectView::StateBossUnlocked : GateLevelSelectView::StateUnlocked;
  GetGateLevelView(index)->Play(state, false, [this, index] {
    RefreshGates(index, index);
    // The action is taken out before it runs, so it runs once and can itself set a new one.
    SafeInvoke(std::exchange(OnAnimationEndAction, nullptr));
  });
}

void EnterGatePopup::EnterNextLevel() {
  Close();
  const MiniLevelList levels = GateNodeProfile->GetConnectedLevelIds();
  if (levels.empty()) return;
  // The number of defeated levels is also the index of the next one: 2 defeated opens `levels[2]`.
  // With all 3 of 3 defeated, the limit repeats the last. The empty check above matters, because
  // `size() - 1` would wrap around.
  const size_t index = std::min(levels.size() - 1, static_cast<size_t>(GetDefeatedLevels()));
  const auto level = std::dynamic_pointer_cast<KQMiniLevelProfile>(levels[index]);
  const auto world = std::dynamic_pointer_cast<KQWorldProfile>(WorldProfile);
  // A level of another profile type opens nothing.
  if (level) PopupOpenings::Show(MapPopups::GetLevelEnterPopup(level, GateNodeProfile, world));
}

void EnterGatePopup::RespondToSkip() {
  MapPopups::OpenGateSkipPopup(GateNodeProfile, GateNodeButton.Get());
}

int EnterGatePopup::GetDefeatedLevels() const {
  const auto progress =
      Services::Need<PlayerManager>().UniverseProgressModule.GetGateProgress(GateNodeProfile.get());
  // A gate without recorded progress counts as not started.
  return progress ? progress->NumberOfDefeatedLevels : 0;
}

// Only looks at the request without clearing it, so it is true only until the first frame consumes
// it.
bool EnterGatePopup::WillAnimateTruck() {
  return Services::Need<ClientSessionData>().NeedToAnimateGateTruckMovingToNextLevel;
}

GateLevelSelectView* EnterGatePopup::GetGateLevelView(int index) const {
  return index >= 0 && index < std::ssize(GateLevelViews) ? GateLevelViews[index].Get() : nullptr;
}

void EnterGatePopup::Clean() {
  Popup::Clean();
  GateNodeProfile = nullptr;
  if (DebugView) DebugView->Clean();
  // A pending action is dropped, not called, so it can't run for the next gate.
  OnAnimationEndAction = nullptr;
}

void EnterGatePopup::PrepareForTutorials() {
  if (CloseButton) CloseButton->IsInteractable = false;
  EnterLevelButtonContainer->SetActive(false);
  SkipButton->IsInteractable = false;
  SkipButton->Object().SetActive(false);
  // Keeps `RefreshGates` and `AnimateTruckToLevel` from showing the skip button again until
  // `CleanupFromTutorials` runs.
  IsSkipButtonSpeciallyDisabled = true;
}

void EnterGatePopup::CleanupFromTutorials() {
  if (CloseButton) CloseButton->IsInteractable = true;
  EnterLevelButtonContainer->SetActive(true);
  EnterLevelButton->IsInteractable = SkipButton->IsInteractable = true;
  // From now on, `RefreshGates` updates the skip button again.
  IsSkipButtonSpeciallyDisabled = false;
}

Popup* MapPopups::GetGateEnterPopup(std::shared_ptr<GateNodeProfile> gate,
                                    std::shared_ptr<KQWorldProfile> world, BaseNodeButton* button) {
  // A null button or one of another kind becomes null here, and the popup then has no gate button
  // to hand to the skip popup.
  return Make<EnterGatePopup>("GateEnterPopup", &EnterGatePopup::PopulateWithLevel, gate, world,
                              dynamic_cast<GateNodeButton*>(button));
}
