/*
 * Checks whether the parts of an event fit together, and passes contradictions to a
 * ReferenceReporter as faults or advice. EventReferences::Check runs a VariantCheck for the
 * default variant and for each listed one, because prompts and extensions can differ between them.
 * It then checks once what concerns the event as a whole: variant names, the presence of a
 * message, prompt ids, triggers and Variables. A VariantCheck looks up its extensions on
 * construction, and a null pointer then tells its checks that the variant lacks that part. The
 * event is only read.
 */
#include "liveops/events/EventReferences.h"

#include <cmath>

#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Services.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/KQLiveOpsManager.h"
#include "liveops/events/MissionLiveOps.h"
#include "liveops/events/PromptActions.h"
#include "liveops/events/ReferenceReporter.h"
#include "liveops/events/StoreLiveOps.h"
#include "meta/rewards/RewardIds.h"

namespace {

/// Width of a reward in relation to the progress bar: see `event-tier.json` and `event-mission.json`.
constexpr float RewardWidth = 72.f / 344;

// Collects the raw action pointers of a prompt's buttons. A button without an action adds null, so
// callers must test for it or use dynamic_cast, which turns null into null. The pointers belong to
// the prompt and are valid only as long as it is. The XButton is left out, since CheckCloseButton
// handles it.
std::vector<const LiveOpsPromptAction*> ListActions(const LiveOpsPrompt& prompt) {
  std::vector<const LiveOpsPromptAction*> actions;
  if (const auto* immediate = dynamic_cast<const EmptyLiveOpsPrompt*>(&prompt))
    actions.push_back(immediate->Action.get());
  if (const auto* promo = dynamic_cast<const PromoLiveOpsPrompt*>(&prompt))
    actions.push_back(promo->BuyButton.Action.get());
  if (const auto* simple = dynamic_cast<const SimpleLiveOpsPrompt*>(&prompt)) {
    for (const LiveOpsPromptButton& button : simple->Buttons) actions.push_back(button.Action.get());
  }
  return actions;
}

/// Returns whether the prompt may stay open after the action: videos and connecting need the internet, and
/// purchases also money or coins.
bool MayFail(const LiveOpsPromptAction& action) {
  return dynamic_cast<const V4VCLiveOpsPromptAction*>(&action) ||
         dynamic_cast<const InterstitialAdLiveOpsPromptAction*>(&action) ||
         dynamic_cast<const FacebookConnectLiveOpsPromptAction*>(&action) ||
         dynamic_cast<const PurchaseLiveOpsPromptAction*>(&action);
}

/// Checks the references between the parts of an event for one variant.
class VariantCheck {
 public:
  VariantCheck(const LiveOpsEventProfile& event, const std::string& variant, ReferenceReporter& report)
      : _event(event), _id("event", "", variant), _report(report) {}

  // The checks don't depend on each other's results, so their order determines just the order of
  // the findings. Prompts that this variant lacks are skipped.
  void Run() {
    for (const auto& [name, prompts] : _event.PromptsById) {
      if (const auto prompt = prompts.Get(_id.VariantId)) CheckPrompt(name, *prompt);
    }
    CheckPromptNames();
    CheckTimer();
    CheckConnecting();
    CheckRepeatedExtensions();
    if (_event.AllowSilencing && !_mission) _report.Advice("AllowSilencing has no effect without a mission");
    if (_mission && !Has<MissionProgressLiveOpsPrompt>())
      _report.Fault("the mission needs a MissionProgressLiveOpsPrompt");
    if (_reward && !_reward->Rewards.empty() && !HasButtonForRewards())
      _report.Fault(
          "players never get the Rewards: this needs {}a button with a RewardLiveOpsPromptAction or "
          "V4VCLiveOpsPromptAction",
          _mission ? "" : "a RewardLiveOpsPrompt, or ");
    if (_product && _product->IsOneTimePurchase && (_mission || _unlimited)) {
      _report.Advice(
          "the event ends when its product is bought, and so do its mission and its unlimited item");
    }
  }

 private:
  template <class T>
  std::shared_ptr<T> Get() const {
    return _event.GetExtension<T>(_id);
  }
  // Returns null both for an unknown name and for a prompt that this variant lacks.
  // CheckPromptNames reports the unknown name separately.
  std::shared_ptr<LiveOpsPrompt> FindPrompt(const std::string& name) const {
    const auto* prompts = _event.PromptsById.Find(name);
    return prompts ? prompts->Get(_id.VariantId) : nullptr;
  }
  template <class Prompt>
  bool Has() const {
    return std::ranges::any_of(_event.PromptsById, [&](const auto& entry) {
      return dynamic_cast<Prompt*>(entry.second.Get(_id.VariantId).get()) != nullptr;
    });
  }

  /// `RewardLiveOpsPrompt` always has such a button, but gives the mission's rewards if there is one.
  bool HasButtonForRewards() const {
    // Also accepts the null that ListActions adds for a button without an action.
    const auto givesRewards = [](const LiveOpsPromptAction* action) {
      return dynamic_cast<const RewardLiveOpsPromptAction*>(action) != nullptr;
    };
    return (!_mission && Has<RewardLiveOpsPrompt>()) ||
           std::ranges::any_of(_event.PromptsById, [&](const auto& entry) {
             // Keeps the prompt alive while the raw pointers from ListActions are in use.
             const auto prompt = entry.second.Get(_id.VariantId);
             return prompt && std::ranges::any_of(ListActions(*prompt), givesRewards);
           });
  }

  /// Prompts without the part that they show don't open.
  void CheckPrompt(const std::string& name, const LiveOpsPrompt& prompt) {
    // Reports and goes on, so one prompt can get several faults.
    const auto need = [&](bool isThere, const char* part) {
      if (!isThere) _report.At("/PromptsById/" + name).Fault("the prompt needs {}", part);
    };
    const bool hasRewards = _reward && !_reward->Rewards.empty();
    // Stays null without a product extension, and may be null with one. Both cases make
    // sellsRewards false, so offers and purchase buttons are reported below.
    const auto product = _product ? _product->GetProduct() : nullptr;
    // Skips have no Rewards. Only the popups that sell them apply their effect.
    const bool sellsRewards = product && !product->Rewards.empty();
    // The first matching class decides, so the general SimpleLiveOpsPrompt has to stay last:
    // before the others, it would take the prompts derived from it away from their own checks.
    if (dynamic_cast<const RewardLiveOpsPrompt*>(&prompt)) {
      need(_mission || hasRewards, "a RewardLiveOpsExtension with Rewards");
    } else if (const auto* progress = dynamic_cast<const MissionProgressLiveOpsPrompt*>(&prompt)) {
      need(_mission != nullptr, "a MissionLiveOpsExtension");
      // CheckProgressBar reads the tiers without a test for null, so it needs this condition even
      // though the missing mission has just been reported.
      if (_mission) CheckProgressBar(*progress, name);
    } else if (const auto* promo = dynamic_cast<const PromoLiveOpsPrompt*>(&prompt)) {
      need(sellsRewards, "a ProductLiveOpsExtension whose product has Rewards");
      need(dynamic_cast<const PurchaseLiveOpsPromptAction*>(promo->BuyButton.Action.get()),
           "a BuyButton with a PurchaseLiveOpsPromptAction");
      if (!promo->BuyButton.Title.IsEmpty() || promo->BuyButton.OptionalPlacement)
        _report.At("/PromptsById/" + name)
            .Advice("the BuyButton shows the price, and ignores its Title and OptionalPlacement");
      if (!promo->Buttons.empty())
        _report.At("/PromptsById/" + name).Advice("only the BuyButton of an offer is shown, not its Buttons");
    } else if (const auto* immediate = dynamic_cast<const EmptyLiveOpsPrompt*>(&prompt)) {
      need(immediate->Action != nullptr, "an Action");
    } else if (const auto* simple = dynamic_cast<const SimpleLiveOpsPrompt*>(&prompt)) {
      // The cast also accepts classes derived from ArtworkLiveOpsPrompt. The advice about the
      // background therefore compares ClassId, which singles out that one class.
      const auto* artwork = dynamic_cast<const ArtworkLiveOpsPrompt*>(simple);
      // One of the three is enough. The picture counts only if the prompt is an artwork prompt.
      need(!simple->Title.Text.IsEmpty() || !simple->Description.Text.IsEmpty() ||
               (artwork && artwork->Image.HasImage()),
           "a Title, a Description or an Image");
      // Other prompts have a window around their picture.
      if (artwork && artwork->ClassId == ArtworkLiveOpsPrompt::CLASS_ID && !artwork->Image.HasImage())
        _report.At("/PromptsById/" + name).Advice("the text has no background: the prompt lacks its Image");
      // An XButton makes even a NonCloseableLiveOpsPrompt closeable.
      const bool isCloseable = simple->XButton || !dynamic_cast<const NonCloseableLiveOpsPrompt*>(simple);
      if (!isCloseable && simple->Buttons.empty())
        _report.At("/PromptsById/" + name)
            .Advice("players have to quit the game, since the message can't be closed and has no Buttons");
      // The test for empty Buttons is needed because all_of is true for an empty list, which would
      // repeat the advice above. Two buttons for a video and a purchase lead to this advice; a
      // third one without an action or with one that can't fail prevents it.
      if (!isCloseable && !simple->Buttons.empty() &&
          std::ranges::all_of(ListActions(*simple),
                              [](const auto* action) { return action && MayFail(*action); }))
        _report.At("/PromptsById/" + name)
            .Advice(
                "players may have to quit the game, since the message can't be closed, "
                "and all of its Buttons need the internet or coins");
    }
    CheckCloseButton(name, prompt);
    // Runs for every class of prompt, in addition to the rules above, since a reward or purchase
    // button needs its extension wherever it is placed.
    for (const LiveOpsPromptAction* action : ListActions(prompt)) {
      if (dynamic_cast<const RewardLiveOpsPromptAction*>(action))
        need(hasRewards, "a RewardLiveOpsExtension with Rewards for its button");
      if (dynamic_cast<const PurchaseLiveOpsPromptAction*>(action))
        need(sellsRewards, "a ProductLiveOpsExtension whose product has Rewards for its button");
      // The test for null must come first, since EndsEvent takes a reference.
      if (action && action->KeepOpenOnClick && EndsEvent(*action))
        _report.At("/PromptsById/" + name)
            .Advice("KeepOpenOnClick has no effect, since the {} ends the event", action->ClassId);
    }
  }

  /// Messages close with their event.
  bool EndsEvent(const LiveOpsPromptAction& action) const {
    // Connecting ends the event whatever else it contains, while a purchase does so only if the
    // product can be bought once. After other purchases the event continues, and KeepOpenOnClick
    // matters.
    return dynamic_cast<const FacebookConnectLiveOpsPromptAction*>(&action) ||
           (dynamic_cast<const PurchaseLiveOpsPromptAction*>(&action) && _product &&
            _product->IsOneTimePurchase);
  }

  void CheckCloseButton(const std::string& name, const LiveOpsPrompt& prompt) {
    const auto* simple = dynamic_cast<const SimpleLiveOpsPrompt*>(&prompt);
    // Null if the prompt has no XButton or the button has no action. Both are fine, as is an
    // EmptyLiveOpsPromptAction.
    const auto* action = simple && simple->XButton ? simple->XButton->Action.get() : nullptr;
    if (action && !dynamic_cast<const EmptyLiveOpsPromptAction*>(action))
      _report.At("/PromptsById/" + name)
          .Advice("the XButton only closes the message: its {} is ignored", action->ClassId);
  }

  // Compares the distance of neighboring tiers with the width of their rewards, both in units of
  // progress. The full bar stands for the last tier's ProgressRequired. With tiers at 10, 15 and
  // 100 and scales of 1, a reward takes 72 / 344 * 100, or about 20.9. The first two are 5 apart,
  // so the advice asks for 21; the last two are 85 apart and fit.
  void CheckProgressBar(const MissionProgressLiveOpsPrompt& prompt, const std::string& name) {
    const auto& tiers = _mission->Tiers;
    // Starts at the second tier, so a mission with fewer than two tiers has nothing to compare,
    // and back() isn't called on an empty list.
    for (size_t i = 1; i < tiers.size(); ++i) {
      const int before = tiers[i - 1].ProgressRequired, now = tiers[i].ProgressRequired;
      // Half the width of each of the two rewards lies between their centers, hence the mean of
      // both scales.
      const float scale =
          (prompt.GetRewardScale(i - 1, tiers.size()) + prompt.GetRewardScale(i, tiers.size())) / 2;
      const float needed = RewardWidth * scale * static_cast<float>(tiers.back().ProgressRequired);
      if (static_cast<float>(now - before) >= needed) continue;
      _report.At("/PromptsById/" + name)
          .Advice("the rewards for {} and {} overlap on the progress bar: they need a distance of {}", before,
                  now, static_cast<int>(std::ceil(needed)));
    }
  }

  // Looks up names in the whole event rather than in the current variant. The badge and the tiers
  // must name a prompt, so their empty id is looked up like any other, while the product may leave
  // its id empty.
  void CheckPromptNames() {
    const auto need = [&](const std::string& name, const char* user) {
      if (!_event.PromptsById.Contains(name))
        _report.Fault("{} names the prompt \"{}\", which isn't there (valid: {})", user, name,
                      fmt::join(_event.PromptsById.Keys(), ", "));
    };
    if (_badge) need(_badge->BadgeDisplayPromptId, "the badge");
    if (_product && !_product->StoreDisplayPromptId.empty()) {
      need(_product->StoreDisplayPromptId, "the product");
      CheckBanner(_product->StoreDisplayPromptId);
    }
    if (!_mission) return;
    for (const MissionEventTier& tier : _mission->Tiers) {
      need(tier.RewardMessagePromptId, "a tier");
      // The class is tested only if the prompt was found, so a wrong name leads to one fault
      // instead of two.
      const auto prompt = FindPrompt(tier.RewardMessagePromptId);
      if (prompt && !std::dynamic_pointer_cast<RewardLiveOpsPrompt>(prompt))
        _report.Fault("the tier for {} needs a RewardLiveOpsPrompt instead of \"{}\"", tier.ProgressRequired,
                      tier.RewardMessagePromptId);
    }
  }

  // Gives advice rather than faults, since only the display in the coin store is affected. A
  // missing prompt has already been reported by the caller.
  void CheckBanner(const std::string& name) {
    const auto prompt = FindPrompt(name);
    const auto timer = Get<TimedLiveOpsExtension>();
    if (prompt && !std::dynamic_pointer_cast<PromoLiveOpsPrompt>(prompt))
      _report.Advice("the coin store doesn't show the offer, since \"{}\" isn't a PromoLiveOpsPrompt", name);
    if (!timer || !timer->IsPremiumTimer)
      _report.Advice(
          "the coin store doesn't show the offer without a TimedLiveOpsExtension with IsPremiumTimer");
  }

  void CheckTimer() {
    const auto timer = Get<TimedLiveOpsExtension>();
    // These parts depend on the record of the running event, which is stored only with
    // IsPremiumTimer.
    const bool needsTimer = _mission || _unlimited || _badge || !_event.Variables.empty();
    if (needsTimer && !(timer && timer->IsPremiumTimer)) {
      _report.Fault(
          "missions, badges, unlimited items and Variables need a TimedLiveOpsExtension with IsPremiumTimer");
    } else if (timer && !timer->IsPremiumTimer && timer->Type != TimerType::Endless) {
      _report.Advice("the TimedLiveOpsExtension has no effect: it needs IsPremiumTimer");
    }
    // Left out if needsTimer is set, because the fault above already asks for the same timer.
    if (!needsTimer && _reward && _reward->IsOneTimeReward && !_reward->Rewards.empty() &&
        !_event.IsPremiumEvent(_id))
      _report.Advice(
          "players get the Rewards again on each device: IsOneTimeReward needs a TimedLiveOpsExtension with "
          "IsPremiumTimer");
    // A missing timer doesn't count as endless here; with an unlimited item, it has been reported
    // above.
    const bool isEndless = timer && timer->Type == TimerType::Endless;
    if (isEndless && _unlimited && _unlimited->Item != RewardIds::LivesUnrestricted)
      _report.Advice("all ice-cream shops stay closed, since the booster {} is unlimited without end",
                     _unlimited->Item);
  }

  /// A button for connecting makes the whole event invalid once the player is connected.
  void CheckConnecting() {
    const auto connects = [](const LiveOpsPromptAction* action) {
      return dynamic_cast<const FacebookConnectLiveOpsPromptAction*>(action) != nullptr;
    };
    for (const auto& [name, prompts] : _event.PromptsById) {
      const auto prompt = prompts.Get(_id.VariantId);
      // An event without a mission, an unlimited item or rewards loses nothing of these when the
      // player connects, so it gets no advice. Several connecting buttons in one prompt lead to a
      // single finding.
      if (prompt && (_mission || _unlimited || _reward) &&
          std::ranges::any_of(ListActions(*prompt), connects))
        _report.At("/PromptsById/" + name)
            .Advice("connected players don't get the event, with its mission, rewards and unlimited item");
    }
  }

  // Compares the extensions that the current variant gets, so classes that repeat only across
  // variants don't matter. The index counts skipped entries too, which keeps the reported place
  // equal to the position in the list: badges at 0 and 2 give "/Extensions/2".
  void CheckRepeatedExtensions() {
    std::vector<std::string> known;
    for (size_t i = 0; i < _event.Extensions.size(); ++i) {
      const auto extension = _event.Extensions[i].Get(_id.VariantId);
      if (!extension) continue;
      if (std::ranges::find(known, extension->ClassId) != known.end())
        _report.At("/Extensions/" + std::to_string(i)).Fault("a second {} is ignored", extension->ClassId);
      known.push_back(extension->ClassId);
    }
  }

  // The order of these members matters: they are initialized from top to bottom, and Get reads
  // _event and _id. Moved above those two, the extensions would be looked up through uninitialized
  // members. The event and the reporter are references and must outlive the check.
  const LiveOpsEventProfile& _event;
  const LiveOpsEventIdentifier _id;
  ReferenceReporter& _report;
  const std::shared_ptr<BadgeLiveOpsExtension> _badge = Get<BadgeLiveOpsExtension>();
  const std::shared_ptr<ProductLiveOpsExtension> _product = Get<ProductLiveOpsExtension>();
  const std::shared_ptr<MissionLiveOpsExtension> _mission = Get<MissionLiveOpsExtension>();
  const std::shared_ptr<RewardLiveOpsExtension> _reward = Get<RewardLiveOpsExtension>();
  const std::shared_ptr<UnlimitedTimeframeLiveOpsExtension> _unlimited =
      Get<UnlimitedTimeframeLiveOpsExtension>();
};

// Finds content for variants that the event doesn't list. With Variants A and B, a prompt for C
// gets advice. This runs once per event, since it looks at all variants of each set anyway.
void CheckVariantNames(const LiveOpsEventProfile& event, ReferenceReporter& report) {
  const auto check = [&](const std::string& place, const auto& set) {
    for (const std::string& variant : set.Variants.Keys()) {
      if (std::ranges::find(event.Variants, variant) == event.Variants.end())
        report.At(place).Advice("the variant \"{}\" isn't in the event's Variants ({})", variant,
                                fmt::join(event.Variants, ", "));
    }
  };
  for (const auto& [name, prompts] : event.PromptsById) check("/PromptsById/" + name, prompts);
  for (const auto& [key, content] : event.Variables) check("/Variables/" + key, content);
  for (size_t i = 0; i < event.Extensions.size(); ++i)
    check("/Extensions/" + std::to_string(i), event.Extensions[i]);
}

void CheckVariables(const LiveOpsEventProfile& event, ReferenceReporter& report) {
  // Has to live as long as the loop, since shipped points to its entries.
  const LiveOpsVariableMap known = Services::Need<LiveOpsVariableService>().Defaults().Profiles();
  for (const auto& [key, group] : event.Variables) {
    const auto* shipped = known.Find(key);
    if (!shipped) report.At("/Variables").Unknown("key", key, known.Keys());
    // A known key can have an empty default. There is no class to compare with then, so its
    // contents aren't checked further.
    if (!shipped || !*shipped) continue;
    if (!group.Default && group.Variants.empty())
      report.Fault("the key \"{}\" in Variables needs a DefaultVariable", key);
    auto contents = group.Variants.Values();
    // Adds the default to the variants, so that one test covers both. Either may be null, which
    // isOther ignores.
    contents.push_back(group.Default);
    // The game would use its built-in values, such as a store without products.
    const auto isOther = [&](const auto& content) {
      return content && content->ClassId != (*shipped)->ClassId;
    };
    if (std::ranges::any_of(contents, isOther))
      report.Fault("the key \"{}\" in Variables needs a {}", key, (*shipped)->ClassId);
  }
}

}  // namespace

void EventReferences::Check(const LiveOpsEventProfile& event, ReferenceReporter& report) {
  // The default variant isn't part of event.Variants, so it is added here. A problem that several
  // variants share is passed to the reporter once for each of them.
  std::vector<std::string> variants = {LiveOpsEventIdentifier::DefaultVariant};
  variants.insert(variants.end(), event.Variants.begin(), event.Variants.end());
  for (const std::string& variant : variants) VariantCheck(event, variant, report).Run();
  CheckVariantNames(event, report);
  // Events that only change content or bring an unlimited item may start unnoticed.
  if (event.PromptsById.empty() && event.Variables.empty() &&
      !event.GetExtension<UnlimitedTimeframeLiveOpsExtension>(LiveOpsEventIdentifier("")))
    report.Fault("the event has no message: there is no prompt in PromptsById");
  for (const std::string& name : event.PromptsById.Keys()) {
    // For example, "big_offer" is reported and "bigOffer" isn't.
    if (name.empty() || name.find(LiveOpsEventIdentifier::IdSeparator) != std::string::npos)
      report.At("/PromptsById/" + name)
          .Fault("messages can't name a prompt whose id is empty or has an underscore");
  }
  // A trigger that isn't in this list is reported as unknown, so a new one has to be added here
  // too.
  const std::vector<std::string> triggers = {KQLiveOpsManager::Triggers::LevelReplay};
  for (const std::string& trigger : event.AllowedTriggers) {
    if (std::ranges::find(triggers, trigger) == triggers.end()) report.Unknown("trigger", trigger, triggers);
  }
  CheckVariables(event, report);
}
