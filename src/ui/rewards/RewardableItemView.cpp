/*
 * Turns a reward grant into an icon, an amount and a description. The id decides the way: if
 * TimedRewardId::Parse accepts it, the view shows a duration and the base reward's icon; otherwise
 * GetDisplayedId supplies the id for icon and name. GetAmount and GetDescription are static and
 * use no view, so other classes can build the same texts.
 */
#include "ui/rewards/RewardableItemView.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "framework/values/NormalNumberFormatter.h"
#include "level/view/content/ContentAccessor.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/TimedReward.h"
#include "meta/rewards/TimedRewardId.h"
#include "presentation/views/RewardablesContent.h"

namespace {

// Matches anywhere in the text, not just at its start.
bool Holds(const std::string& text, const char* part) {
  return text.find(part) != std::string::npos;
}

/// Custom boxes have the name and the icon of their type.
std::string GetDisplayedId(const std::string& rewardId) {
  const std::vector<std::string> tiers = MysteryBoxModule::GetMysteryBoxTiers();
  // Ids without the box prefix, and ids that are themselves a tier, are returned unchanged. The
  // rest are custom boxes, whose type the module has to look up.
  if (!Holds(rewardId, MysteryBoxModule::MysteryBoxPrefix) || std::ranges::count(tiers, rewardId))
    return rewardId;
  return Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>()->GetBoxTypeForMysteryBoxID(
      rewardId);
}

}  // namespace

void RewardableItemView::Describe(Fields& fields) {
  fields("DisplayAnimator", DisplayAnimator);
  fields("Icon", Icon, FieldRule::Required);
  fields("InfinitySymbol", InfinitySymbol);
  fields("AmountLbl", AmountLbl);
  fields("DescriptionLbl", DescriptionLbl);
  fields("DisplayAmountInDescription", DisplayAmountInDescription);
}

void RewardableItemView::Populate(const RewardGrant& reward) {
  RewardId = reward.Id;
  const auto timed = TimedRewardId::Parse(RewardId);
  // Set for both outcomes, so a view reused for an ordinary reward loses the symbol.
  if (InfinitySymbol) InfinitySymbol->Object().SetActive(timed.has_value());
  if (AmountLbl) AmountLbl->Text = GetAmount(reward);
  if (DescriptionLbl) {
    DescriptionLbl->Text = GetDescription(RewardId, reward.Amount, DisplayAmountInDescription);
  }
  const ContentAccessor* accessor = ContentAccessor::Instance();
  const auto* content = accessor ? accessor->GetContent<RewardablesContent>() : nullptr;
  // Without content the icon is cleared, so a reused view doesn't keep the previous reward's
  // picture.
  Icon->Sprite = content
                     ? content->GetIconForRewardable(timed ? timed->BaseRewardId : GetDisplayedId(RewardId))
                     : nullptr;
}

std::string RewardableItemView::GetAmount(const RewardGrant& reward) {
  const auto timed = TimedRewardId::Parse(reward.Id);
  return timed ? timed->GetFormattedDuration() : SpaceNumberFormatter::DisplayInt(reward.Amount, "n0");
}

std::string RewardableItemView::GetDescription(const std::string& rewardId, int rewardAmount,
                                               bool displayAmountInDescription) {
  const auto name = RewardablesContent::GetRewardName;
  if (const auto timed = TimedRewardId::Parse(rewardId)) {
    // Ends with its own space, so leaving the duration out leaves no gap: a duration of "30m"
    // gives "30m Unlimited Scoops", otherwise the text is "Unlimited Scoops".
    const std::string duration = displayAmountInDescription ? timed->GetFormattedDuration() + " " : "";
    constexpr int plural = 2;  // "Unlimited Scoops"
    return duration + name(TimedReward::REWARD_ID_PREFIX, 1) + " " + name(timed->BaseRewardId, plural);
  }
  // The amount goes into the name lookup even if it isn't displayed, as the name can depend on it.
  const std::string displayed = name(GetDisplayedId(rewardId), rewardAmount);
  if (!displayAmountInDescription) return displayed;
  const std::string amount = SpaceNumberFormatter::DisplayInt(rewardAmount, "n0");
  // Ids containing "coin" get a plain space, as in "500 Coins"; others get a cross, as in "3 x
  // Scoops".
  return amount + (Holds(rewardId, "coin") ? " " : " x ") + displayed;
}

void RewardableItemView::PlayDisplayAnimation() {
  if (DisplayAnimator) DisplayAnimator->Play("ANIM_GateRewardGoodie_Float");
}
