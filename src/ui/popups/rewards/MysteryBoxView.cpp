/*
 * Takes a box from closed to open to claimed. Populate sets the contents and resets the view, Open
 * starts the animation and the delays that follow it, and Claim passes the contents to
 * MysteryBoxModule. _isOpen tells OnEnable whether to show the closed box or the final state, and
 * _box is emptied on claiming, so the contents are claimed once.
 */
#include "ui/popups/rewards/MysteryBoxView.h"

#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/audio/BaseAudioManager.h"

namespace {

/// Combines equal rewards, since the slots of a box are drawn independently.
std::vector<RewardGrant> InHeaps(const std::vector<RewardGrant>& rewards) {
  // For example, 2 of A, 1 of B and 3 of A become 5 of A and 1 of B, in the order in which they
  // first appear.
  std::vector<RewardGrant> heaps;
  for (const RewardGrant& reward : rewards) {
    const auto heap = std::ranges::find(heaps, reward.Id, &RewardGrant::Id);
    if (heap == heaps.end()) {
      heaps.push_back(reward);
    } else {
      heap->Amount += reward.Amount;
    }
  }
  return heaps;
}

}  // namespace

void MysteryBoxView::Describe(Fields& fields) {
  fields("TimeUntilRewardsDisplayed", TimeUntilRewardsDisplayed);
  fields("TimeUntilBoxHidden", TimeUntilBoxHidden);
  fields("TimeUntilCloseButtonAppears", TimeUntilCloseButtonAppears);
  fields("TouchMysteryBoxBtn", TouchMysteryBoxBtn, FieldRule::Required);
  fields("CloseBtn", CloseBtn, FieldRule::Required);
  fields("MysteryBoxes", MysteryBoxes);
  fields("Rewards", Rewards, FieldRule::Required);
}

void MysteryBoxView::Populate(Box box) {
  _box = std::move(box);
  _type = _box ? _box->Type : "";
  _isOpen = false;
  Object().SetActive(_box != nullptr);
  if (!_box) return;
  // The popup of the diamond shards only has a diamond box, but remote content may give any box there.
  if (!MysteryBoxes.Contains(_type) && !MysteryBoxes.empty()) _type = MysteryBoxes.Keys().front();
  for (const auto& [type, view] : MysteryBoxes) view->SetActive(type == _type);
  // Equal rewards are combined just for display. Claim passes on the box as it was drawn.
  Rewards->Populate(InHeaps(_box->Rewards), false, false);
  CloseBtn->Object().SetActive(false);
  TouchMysteryBoxBtn->Object().SetActive(true);
}

void MysteryBoxView::OnEnable() {
  if (!_isOpen) return Animate("ANIM_MysteryBox_Idle");
  // The delays started by Open may have been cancelled while the view was hidden, so this goes
  // straight to the state they lead to.
  TouchMysteryBoxBtn->Object().SetActive(false);
  CloseBtn->Object().SetActive(true);
  Rewards->DisplayRewards();
}

bool MysteryBoxView::Open() {
  // The exchange marks the box as open on the first tap, because the tap button stays active until
  // TimeUntilBoxHidden. Without a box, the check stops before the mark is set.
  if (!_box || std::exchange(_isOpen, true)) return false;
  BaseAudioManager::PlayAudio("sfx_mysterybox_open");
  Animate("ANIM_MysteryBox_Open");
  Delay([this] { Rewards->DisplayRewards(); }, TimeUntilRewardsDisplayed);
  Delay([this] { TouchMysteryBoxBtn->Object().SetActive(false); }, TimeUntilBoxHidden);
  Delay([this] { CloseBtn->Object().SetActive(true); }, TimeUntilCloseButtonAppears);
  return true;
}

void MysteryBoxView::Animate(const char* state) {
  const Handle<EngineObject> view = MysteryBoxes.Get(_type);
  if (auto* animator = view ? view->GetComponent<Animator>() : nullptr) animator->Play(state);
}

void MysteryBoxView::Claim(Action onClaimed) {
  // Emptied before the module is called, so that the later call from OnDestroy finds nothing left
  // to claim.
  const Box box = std::exchange(_box, nullptr);
  if (!box) return SafeInvoke(onClaimed);
  Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>()->Claim(box, std::move(onClaimed));
}
