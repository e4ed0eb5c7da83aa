#include "liveops/events/ContentReferences.h"

#include <filesystem>

#include "engine/core/Engine.h"
#include "engine/graphics/Sprite.h"
#include "engine/resources/Resources.h"
#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/profiles/ReadingFile.h"
#include "framework/values/ListUtils.h"
#include "guidance/missions/Objectives.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/rules/board/KQCellElementFactory.h"
#include "liveops/events/BadgeViewData.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/KQLiveOpsManager.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/events/MissionLiveOps.h"
#include "liveops/events/StoreLiveOps.h"
#include "liveops/store/StoreManager.h"
#include "meta/catalogue/KQMiniLevelProfile.h"
#include "meta/player/BoosterOptions.h"
#include "meta/rewards/MysteryBoxProfiles.h"
#include "meta/rewards/TimedRewardId.h"

namespace {

const Logger logger("Content");

using Finding = ContentReferences::Finding;

/// Collects the findings of the rules for one object.
class Reporter {
 public:
  Reporter(std::vector<Finding>& findings, std::string place)
      : _findings(findings), _place(std::move(place)) {}

  template <class... Values>
  void Fault(fmt::format_string<Values...> reason, Values&&... values) {
    Add(fmt::format(reason, std::forward<Values>(values)...), false);
  }
  void Advice(const std::string& reason) { Add(reason, true); }

 private:
  void Add(const std::string& reason, bool isAdvice) {
    _findings.push_back({fmt::format("{} at {}", reason, _place.empty() ? "/" : _place), isAdvice});
  }

  std::vector<Finding>& _findings;
  const std::string _place;
};

bool IsKnownBox(const std::string& id) {
  const auto boxes = Services::Need<LiveOpsVariableService>().Defaults().GetFallbackProfile(
      CustomRewardsMysteryBoxesProfile::ContentVariableKey);
  const auto* custom = dynamic_cast<const CustomRewardsMysteryBoxesProfile*>(boxes.get());
  return custom && custom->MysteryBoxes.Contains(id);
}

void CheckReward(const std::string& id, Reporter& report) {
  const auto timed = TimedRewardId::Parse(id);
  const std::string& item = timed ? timed->BaseRewardId : id;
  const auto known = Services::Need<RewardablesManager>().GetAllPossibleRewardables();
  if (!ListUtils::Contains(known, item) && !IsKnownBox(item)) report.Fault("unknown reward \"{}\"", id);
}

void CheckGrant(const RewardGrant& reward, Reporter& report) {
  CheckReward(reward.Id, report);
  if (reward.Amount <= 0) report.Fault("the reward \"{}\" lacks its Amount", reward.Id);
}

void CheckLoot(const MysteryBoxLoot& loot, Reporter& report) {
  CheckReward(loot.Id, report);
}

void CheckCollectedRewards(const CollectAnyRewardObjective& task, Reporter& report) {
  for (const std::string& id : task.Rewards) CheckReward(id, report);
}

void CheckUnlimitedItem(const UnlimitedTimeframeLiveOpsExtension& unlimited, Reporter& report) {
  CheckReward(unlimited.Item, report);
}

void CheckLockedBoosters(const KQMiniLevelProfile& level, Reporter& report) {
  for (const auto& ids : {level.LockedPreBoosters, level.LockedMidBoosters}) {
    for (const std::string& id : ids) {
      if (!ListUtils::Contains(BoosterOptions::Available(), id)) report.Fault("unknown booster \"{}\"", id);
    }
  }
}

/// Contains the elements of all level modes.
const KQCellElementFactory& AllElements() {
  static const KQCellElementFactory factory(nullptr, GetAllPossibleMatchColors());
  return factory;
}

void CheckElementSet(const std::string& key, Reporter& report) {
  const ElementSet set = ElementSet::MakeFromKey(key);
  for (const ElementOption& option : set.Options()) {
    if (option.ElementPrefixId().empty() ||
        AllElements().GetAllElementsWithParentSet(ElementSet({option})).empty())
      report.Fault("unknown element \"{}\"", option.GetKey());
  }
}

void CheckBrokenElements(const BreakElementsObjective& task, Reporter& report) {
  for (const std::string& key : task.ElementSets) CheckElementSet(key, report);
}

void CheckPowerup(const FormPowerupsObjective& task, Reporter& report) {
  CheckElementSet(task.ElementSetId, report);
}

void CheckCombo(const FormCombosObjective& task, Reporter& report) {
  CheckElementSet(task.ElementSetId, report);
  CheckElementSet(task.ElementSetId2, report);
}

void CheckElement(const CellElementProfile& element, Reporter& report) {
  const auto known = AllElements().GetAllElements();
  if (std::ranges::find(known, element.ClassId, &CellElement::ElementId) == known.end())
    report.Fault("unknown element \"{}\"", element.ClassId);
}

void CheckText(const LocalizedText& text, Reporter& report) {
  LocalizationManager* texts = LocalizationManager::Instance;
  if (text.DefaultTitle.empty()) return;
  const std::string& language = texts->GetCurrentLanguage();
  const bool isThere = texts->GetTranslation(language, text.DefaultTitle).has_value();
  if (text.IsLocalizationKey && !isThere) {
    report.Fault("the text \"{}\" is missing in {}", text.DefaultTitle, language);
  } else if (!text.IsLocalizationKey && isThere) {
    report.Fault("the key \"{}\" is shown instead of its text: IsLocalizationKey isn't true",
                 text.DefaultTitle);
  }
}

void CheckPicture(const LiveOpsPromptImage& image, Reporter& report) {
  if (!image.HasImage()) return;
  const std::string path = KQLiveOpsManager::PathForImageName(image);
  const bool isThere = image.IsDownloadedImage
                           ? std::filesystem::exists(path)
                           : Engine::Current().GetResources().Find<Sprite>(path) != nullptr;
  if (!isThere) {
    report.Fault("there is no {} picture \"{}\"", image.IsDownloadedImage ? "downloaded" : "shipped",
                 image.ImageName);
  }
}

void CheckProduct(const Product& product, Reporter& report) {
  if (!product.HasPrice())
    report.Fault("the product \"{}\" costs coins, but lacks its CostAmount", product.UniqueId);
}

void CheckSoldProduct(const ProductLiveOpsExtension& sold, Reporter& report) {
  if (!sold.GetProduct()) report.Fault("unknown product \"{}\"", sold.ExternalProductId);
}

void CheckTimer(const TimedLiveOpsExtension& timer, Reporter& report) {
  const bool lasts = timer.Type == TimerType::Triggered || timer.Type == TimerType::InstallDate;
  if (lasts && timer.GetDurationInMilliseconds() <= 0)
    report.Fault("the event is over at once: it lacks its DurationMinutes");
}

void CheckBadge(const BadgeLiveOpsExtension& badge, Reporter& report) {
  const std::vector<std::string> places = {BadgeLocation::TopLeft, BadgeLocation::SubTopLeft,
                                           BadgeLocation::BottomLeft, BadgeLocation::BottomRight};
  if (!ListUtils::Contains(places, badge.Location))
    report.Fault("unknown Location \"{}\" of a badge", badge.Location);
}

/// Checks the references between the parts of an event for one variant.
void CheckVariant(const LiveOpsEventProfile& event, const std::string& variant, Reporter& report) {
  const LiveOpsEventIdentifier id("event", "", variant);
  const auto needPrompt = [&](const std::string& name, const char* user) {
    if (!event.PromptsById.Contains(name))
      report.Fault("{} names the prompt \"{}\", which isn't there", user, name);
  };
  const auto timer = event.GetExtension<TimedLiveOpsExtension>(id);
  const bool isTracked = timer && timer->IsPremiumTimer;
  const auto badge = event.GetExtension<BadgeLiveOpsExtension>(id);
  const auto product = event.GetExtension<ProductLiveOpsExtension>(id);
  const auto mission = event.GetExtension<MissionLiveOpsExtension>(id);
  const auto unlimited = event.GetExtension<UnlimitedTimeframeLiveOpsExtension>(id);
  if (badge) needPrompt(badge->BadgeDisplayPromptId, "the badge");
  if (product && !product->StoreDisplayPromptId.empty())
    needPrompt(product->StoreDisplayPromptId, "the product");
  if (mission) {
    for (const MissionEventTier& tier : mission->Tiers) needPrompt(tier.RewardMessagePromptId, "a tier");
    const bool isShown = std::ranges::any_of(event.PromptsById, [&](const auto& entry) {
      return dynamic_cast<MissionProgressLiveOpsPrompt*>(entry.second.Get(variant).get()) != nullptr;
    });
    if (!isShown) report.Fault("the mission needs a MissionProgressLiveOpsPrompt");
  }
  if ((mission || unlimited) && !isTracked)
    report.Fault("missions and unlimited items need a TimedLiveOpsExtension with IsPremiumTimer");
  if (product && product->IsOneTimePurchase && (mission || unlimited)) {
    report.Advice("the event ends when its product is bought, and so do its mission and its unlimited item");
  }
}

void CheckEvent(const LiveOpsEventProfile& event, Reporter& report) {
  std::vector<std::string> variants = {LiveOpsEventIdentifier::DefaultVariant};
  variants.insert(variants.end(), event.Variants.begin(), event.Variants.end());
  for (const std::string& variant : variants) CheckVariant(event, variant, report);
  for (const std::string& trigger : event.AllowedTriggers) {
    if (trigger != KQLiveOpsManager::Triggers::LevelReplay) report.Fault("unknown trigger \"{}\"", trigger);
  }
  const LiveOpsVariableMap known = Services::Need<LiveOpsVariableService>().Defaults().Profiles();
  for (const auto& [key, group] : event.Variables) {
    const auto* shipped = known.Find(key);
    if (!shipped) {
      report.Fault("unknown key \"{}\" in Variables", key);
    } else if (*shipped && group.Default && group.Default->ClassId != (*shipped)->ClassId) {
      report.Fault("the key \"{}\" in Variables needs a {}", key, (*shipped)->ClassId);
    }
  }
}

/// Checks an object if it is of the rule's class.
using Rule = void (*)(const Describable& object, Reporter& report);

template <class T, void (*Check)(const T&, Reporter&)>
void On(const Describable& object, Reporter& report) {
  if (const auto* typed = dynamic_cast<const T*>(&object)) Check(*typed, report);
}

constexpr Rule Rules[] = {
    On<LocalizedText, CheckText>,
    On<LiveOpsPromptImage, CheckPicture>,
    On<RewardGrant, CheckGrant>,
    On<MysteryBoxLoot, CheckLoot>,
    On<Product, CheckProduct>,
    On<ProductLiveOpsExtension, CheckSoldProduct>,
    On<UnlimitedTimeframeLiveOpsExtension, CheckUnlimitedItem>,
    On<TimedLiveOpsExtension, CheckTimer>,
    On<BadgeLiveOpsExtension, CheckBadge>,
    On<LiveOpsEventProfile, CheckEvent>,
    On<BreakElementsObjective, CheckBrokenElements>,
    On<FormPowerupsObjective, CheckPowerup>,
    On<FormCombosObjective, CheckCombo>,
    On<CollectAnyRewardObjective, CheckCollectedRewards>,
    On<KQMiniLevelProfile, CheckLockedBoosters>,
    On<CellElementProfile, CheckElement>,
};

/// Applies the rules to an object and all objects nested in it.
class ReferenceWalk : public Fields {
 public:
  std::vector<Finding> Findings;

  bool IsReading() const override { return false; }
  using Fields::Visit;
  void Visit(bool&) override {}
  void Visit(int32_t&) override {}
  void Visit(int64_t&) override {}
  void Visit(float&) override {}
  void Visit(double&) override {}
  void Visit(std::string&) override {}
  void Visit(AnyValue&) override {}
  void Visit(Describable& value) override {
    Reporter report(Findings, Place());
    for (const Rule rule : Rules) rule(value, report);
    value.Describe(*this);
  }

 protected:
  bool EnterField(std::string_view key, FieldRule, bool isNone) override {
    if (!isNone) _path.emplace_back(key);
    return !isNone;
  }
  void LeaveField() override { _path.pop_back(); }
  size_t BeginList(size_t count) override { return count; }
  void EnterItem(size_t index) override { _path.push_back(std::to_string(index)); }
  void LeaveItem() override { _path.pop_back(); }
  void EndList() override {}
  std::vector<std::string> BeginMap() override { return {}; }
  void EndMap() override {}
  bool IsNoneHere() const override { return false; }
  void WriteNone() override {}
  std::shared_ptr<Describable> ReadObject(const DeclaredClass&) override { return nullptr; }
  void VisitEnum(int32_t&, const char* const*, size_t) override {}

 private:
  std::string Place() const {
    std::string place;
    for (const std::string& step : _path) place += "/" + step;
    return place;
  }

  std::vector<std::string> _path;
};

}  // namespace

std::vector<Finding> ContentReferences::Check(const Describable& content) {
  ReferenceWalk walk;
  // `Describe` isn't const, because it is also used for reading.
  walk.Visit(const_cast<Describable&>(content));
  return std::move(walk.Findings);
}

void ContentReferences::Report(const Describable& content) {
  for (const Finding& finding : Check(content)) {
    if (!finding.IsAdvice) logger.Warn("{}: {}", ReadingFile::Name(), finding.Text);
  }
}
