/*
 * Presents a mystery box on the full screen, with a text and a background chosen by its type. The
 * popup connects the buttons, while MysteryBoxView plays the opening and claims the contents.
 * Initialize belongs between Make and Show, as it fills the view. If the popup can't be made, the
 * box is claimed at once, so the player still gets the contents.
 */
#include "ui/popups/rewards/MysteryBoxOpenPopup.h"

#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/popups/RewardPopups.h"

void MysteryBoxOpenPopup::Describe(Fields& fields) {
  FullScreenPopup::Describe(fields);
  fields("Box", Box, FieldRule::Required);
  fields("DefaultBackgroundContainer", DefaultBackgroundContainer);
  fields("CustomBackgroundContainer", CustomBackgroundContainer);
  fields("BackgroundPrefabs", BackgroundPrefabs);
  fields("DescriptionBoxContainer", DescriptionBoxContainer, FieldRule::Required);
  fields("DescriptionLbl", DescriptionLbl, FieldRule::Required);
}

void MysteryBoxOpenPopup::Initialize(MysteryBoxView::Box box, Action onClaimed) {
  DescriptionLbl->Text = LocalizationManager::Instance->Localize("boss_reward_lbl_" + box->Type);
  const auto background = BackgroundPrefabs.Get(box->Type);
  // The box's own background needs both a prefab for its type and a container to put it in. If
  // either is missing, the default is shown.
  const bool hasOwn = CustomBackgroundContainer && background;
  if (hasOwn) background->Instantiate(CustomBackgroundContainer.Get());
  if (CustomBackgroundContainer) CustomBackgroundContainer->SetActive(hasOwn);
  if (DefaultBackgroundContainer) DefaultBackgroundContainer->SetActive(!hasOwn);
  // Moves the box away, so the lines that read its type have to come first. They also require that
  // box isn't null.
  Box->Populate(std::move(box));
  _onClaimed = std::move(onClaimed);
}

void MysteryBoxOpenPopup::OnStart() {
  OnTap(Box->TouchMysteryBoxBtn, [this] { Open(); });
  OnAnswer(Box->CloseBtn, [this] { Close(); });
}

void MysteryBoxOpenPopup::Open() {
  DescriptionBoxContainer->SetActive(false);
  Box->Open();
}

void MysteryBoxOpenPopup::Close() {
  FullScreenPopup::Close();
  // Claim runs its callback even if the box is already claimed. Emptying the member first keeps a
  // second Close from running the caller's action again.
  Box->Claim(std::exchange(_onClaimed, nullptr));
}

void MysteryBoxOpenPopup::PrepareForTutorials() {
  Box->CloseBtn->IsInteractable = Box->TouchMysteryBoxBtn->IsInteractable = false;
}

void MysteryBoxOpenPopup::CleanupFromTutorials() {
  Box->CloseBtn->IsInteractable = Box->TouchMysteryBoxBtn->IsInteractable = true;
}

// Makes and fills the popup without showing it, which is left to the caller.
Popup* RewardPopups::GetMysteryBoxOpenPopup(MysteryBoxView::Box box, Action onClaimed) {
  auto* popup = Make<MysteryBoxOpenPopup>("MysteryBoxOpenPopup");
  if (!popup) {
    Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>()->Claim(box, std::move(onClaimed));
    return nullptr;
  }
  popup->Initialize(std::move(box), std::move(onClaimed));
  return popup;
}

Popup* RewardPopups::OpenMysteryBoxOpenPopup(MysteryBoxView::Box box, Action onClaimed) {
  return Show(GetMysteryBoxOpenPopup(std::move(box), std::move(onClaimed)));
}
