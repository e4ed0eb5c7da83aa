/*
 * Checks content such as events, products and missions for references to things that don't exist
 * and for settings without effect. Visit walks through a content object with a passive Fields
 * implementation and hands the objects in it, with their paths, to a visitor. Check runs the table
 * of rules on each of them; a rule casts to its own class and ignores other objects. Problems
 * become findings, either faults or advice, through a Reporter that knows the path. HasAll uses a
 * few of the checks to tell whether the things an event refers to are there, and Report logs the
 * faults.
 */
#include "liveops/events/ContentReferences.h"

#include <cmath>
#include <filesystem>

#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/graphics/Sprite.h"
#include "engine/platform/DeviceInformation.h"
#include "engine/resources/Resources.h"
#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/profiles/ReadingFile.h"
#include "framework/resources/TextResources.h"
#include "framework/values/ListUtils.h"
#include "framework/values/TimeUtils.h"
#include "guidance/missions/Objectives.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/match3/powerups/Powerup.h"
#include "level/rules/board/KQCellElementFactory.h"
#include "level/rules/boss/BossProfile.h"
#include "level/rules/obstacles/LineClearCannon.h"
#include "liveops/events/BadgeViewData.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/EventReferences.h"
#include "liveops/events/KQLiveOpsManager.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/events/MissionLiveOps.h"
#include "liveops/events/PromptActions.h"
#include "liveops/events/ReferenceReporter.h"
#include "liveops/events/StoreLiveOps.h"
#include "liveops/store/StoreManager.h"
#include "meta/catalogue/KQMiniLevelProfile.h"
#include "meta/catalogue/UniverseProfile.h"
#include "meta/player/BoosterOptions.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/RewardIds.h"
#include "meta/rewards/TimedReward.h"
#include "meta/rewards/TimedRewardId.h"

namespace {

const Logger logger("Content");

using Finding = ContentReferences::Finding;

/// Returns the ids of the boxes in effect, and of those that an event brings.
std::vector<std::string> ListCustomBoxes(const Describable& content) {
  const char* key = CustomRewardsMysteryBoxesProfile::ContentVariableKey;
  std::vector<std::shared_ptr<LiveOpsVariableProfile>> profiles = {
      Services::Need<LiveOpsVariableService>().Defaults().GetFallbackProfile(key)};
  const auto* event = dynamic_cast<const LiveOpsEventProfile*>(&content);
  // The event's default and its variants are all included, so a reference passes if at least one
  // of these profiles has the box. An id that the fallback and the event both define is listed
  // twice.
  if (const auto* own = event ? event->Variables.Find(key) : nullptr) {
    profiles.push_back(own->Default);
    std::ranges::copy(own->Variants.Values(), std::back_inserter(profiles));
  }
  std::vector<std::string> ids;
  for (const auto& profile : profiles) {
    // The cast gives null for an empty pointer as well as for a profile of another class, so both
    // add no ids.
    if (const auto* boxes = dynamic_cast<const CustomRewardsMysteryBoxesProfile*>(profile.get()))
      std::ranges::copy(boxes->MysteryBoxes.Keys(), std::back_inserter(ids));
  }
  return ids;
}

class Reporter : public ReferenceReporter {
 public:
  /// customBoxes must outlive the reporter.
  Reporter(std::vector<Finding>& findings, const std::string& place,
           const std::vector<std::string>& customBoxes)
      : ReferenceReporter(findings, place), CustomBoxes(customBoxes) {}
  // The rules below keep the result of At as a plain ReferenceReporter, which lacks these ids.
  // Checks of rewards therefore need the Reporter itself.
  const std::vector<std::string>& CustomBoxes;
};

/// Checks the id of an item that can be unlimited for some time.
void CheckUnlimited(const std::string& id, Reporter& report) {
  std::vector<std::string> valid = BoosterOptions::Available();
  valid.emplace_back(RewardIds::LivesUnrestricted);
  if (!ListUtils::Contains(valid, id)) report.Unknown("unlimited item", id, valid);
}

// Accepts timed rewards, known rewardables and custom boxes. A timed id must parse and have more
// than 0 minutes; then its base id is checked as an unlimited item, and the list of rewards isn't
// consulted.
void CheckReward(const std::string& id, Reporter& report) {
  if (TimedReward::IsTimed(id)) {
    const auto timed = TimedRewardId::Parse(id);
    if (timed && timed->Minutes > 0) return CheckUnlimited(timed->BaseRewardId, report);
    return report.Fault("the reward \"{}\" needs the form \"{}\"", id,
                        TimedReward::GenerateTimedRewardIdentifier(RewardIds::LivesUnrestricted, 30));
  }
  auto valid = Services::Need<RewardablesManager>().GetAllPossibleRewardables();
  // Only boxes with the prefix are suggested in the message. A box without it still passes the
  // test below, and CheckGivenReward reports it where players should receive it.
  std::ranges::copy_if(report.CustomBoxes, std::back_inserter(valid), [](const std::string& box) {
    return box.find(MysteryBoxModule::MysteryBoxPrefix) != std::string::npos;
  });
  if (!ListUtils::Contains(valid, id) && !ListUtils::Contains(report.CustomBoxes, id))
    report.Unknown("reward", id, valid);
}

// Stricter than CheckReward: a custom box whose id lacks the prefix exists and passes there, but
// is reported here, because it isn't handed out as a reward. HasAll uses the weaker check.
void CheckGivenReward(const std::string& id, Reporter& report) {
  CheckReward(id, report);
  if (ListUtils::Contains(report.CustomBoxes, id) && id.find(MysteryBoxModule::MysteryBoxPrefix) == id.npos)
    report.Fault("players don't get the box \"{}\" as a reward: its id lacks \"{}\"", id,
                 MysteryBoxModule::MysteryBoxPrefix);
}

/// Each grant of a mystery box or a timed reward gives only one.
void CheckAmount(const std::string& id, int amount, const char* repeated, Reporter& report) {
  const bool isBox = id.find(MysteryBoxModule::MysteryBoxPrefix) != id.npos;
  if (amount > 1 && (isBox || TimedReward::IsTimed(id)))
    report.Fault("players get \"{}\" once instead of {} times: repeat {}", id, amount, repeated);
}

void CheckGrant(const RewardGrant& reward, Reporter& report) {
  CheckGivenReward(reward.Id, report);
  CheckAmount(reward.Id, reward.Amount, "the reward", report);
  if (reward.Amount <= 0) report.Fault("the reward \"{}\" lacks its Amount", reward.Id);
}

void CheckLoot(const MysteryBoxLoot& loot, Reporter& report) {
  CheckGivenReward(loot.Id, report);
  CheckAmount(loot.Id, loot.Value, "its slot in ItemSlots", report);
  if (loot.Value <= 0) report.Fault("the reward \"{}\" lacks its Value", loot.Id);
  // A Weight of 0 is accepted.
  if (loot.Weight < 0) report.Fault("the reward \"{}\" has a negative Weight", loot.Id);
}

/// Returns the sources of a reward that players buy outside of the coin store.
std::vector<std::string> ListOtherPurchases(const std::string& rewardId) {
  using Places = SpendCoinEntryPointOptions;
  std::vector<std::string> sources = {LiveOpsMessageEntryPointOptions::MessagePurchase};
  if (ListUtils::Contains(BoosterOptions::Available(), rewardId)) {
    sources.insert(sources.end(),
                   {Places::PreLevel, Places::InLevel, Places::PostLevel, Places::InventoryDrawer});
  } else if (rewardId == RewardIds::LivesRegeneratable) {
    sources.insert(sources.end(), {Places::Map, Places::InLevel});
  }
  return sources;
}

// If an objective excludes purchases in the coin store, it should exclude those elsewhere, too.
// For a booster as the reward and StorePurchase as the only disallowed source, the advice lists
// MessagePurchase, PreLevel, InLevel, PostLevel and InventoryDrawer. A second booster adds
// nothing, since a source is listed once.
void CheckCollectedRewards(const CollectAnyRewardObjective& task, Reporter& report) {
  if (task.Rewards.empty()) report.Fault("the objective counts nothing: it lacks its Rewards");
  for (const std::string& id : task.Rewards) CheckGivenReward(id, report);
  // Objectives that count purchases in the coin store get no advice about the other places.
  if (!ListUtils::Contains(task.DisallowedSources, CollectionSourceOptions::StorePurchase)) return;
  std::vector<std::string> missing;
  for (const std::string& id : task.Rewards) {
    for (const std::string& source : ListOtherPurchases(id)) {
      if (!ListUtils::Contains(task.DisallowedSources, source) && !ListUtils::Contains(missing, source))
        missing.push_back(source);
    }
  }
  if (!missing.empty())
    report.Advice("DisallowedSources has purchases in the coin store, but not those in other places: {}",
                  fmt::join(missing, ", "));
}

void CheckUnlimitedItem(const UnlimitedTimeframeLiveOpsExtension& unlimited, Reporter& report) {
  CheckUnlimited(unlimited.Item, report);
}

void CheckLockedBoosters(const KQMiniLevelProfile& level, Reporter& report) {
  for (const auto& ids : {level.LockedPreBoosters, level.LockedMidBoosters}) {
    for (const std::string& id : ids) {
      if (!ListUtils::Contains(BoosterOptions::Available(), id))
        report.Unknown("booster", id, BoosterOptions::Available());
    }
  }
}

/// Contains the elements of all level modes.
const KQCellElementFactory& AllElements() {
  // Built on the first call and then kept, so that the checks share one set of elements.
  static const KQCellElementFactory factory(nullptr, GetAllPossibleMatchColors());
  return factory;
}

// Has one entry per element, so an id repeats if several elements share it. CheckPowerups filters
// such repeats from its own list.
const std::vector<std::string>& AllElementIds() {
  static const std::vector<std::string> ids = [] {
    std::vector<std::string> found;
    for (const CellElementPtr& element : AllElements().GetAllElements()) found.push_back(element->ElementId);
    return found;
  }();
  return ids;
}

/// Returns the variants of the option's element, or the ids of all elements if there is no such element.
std::vector<std::string> ListAlternatives(const ElementOption& option) {
  std::vector<std::string> keys;
  if (option.ElementPrefixId().empty()) return AllElementIds();
  for (const CellElementPtr& element :
       AllElements().GetAllElementsWithPrefixElementId(option.ElementPrefixId()))
    keys.push_back(ElementOption(*element).GetKey());
  return keys.empty() ? AllElementIds() : keys;
}

// Looks up each option of the key as a set of its own, so that a valid option can't hide a wrong
// one beside it. An option is known if it covers at least one element.
void CheckElementSet(const std::string& key, Reporter& report) {
  const ElementSet set = ElementSet::MakeFromKey(key);
  for (const ElementOption& option : set.Options()) {
    if (option.ElementPrefixId().empty() ||
        AllElements().GetAllElementsWithParentSet(ElementSet({option})).empty())
      report.Unknown("element", option.GetKey(), ListAlternatives(option));
  }
}

// An empty list is a fault, since nothing would count. In CheckPowerups an empty key means all
// powerups and only gets advice.
void CheckBrokenElements(const BreakElementsObjective& task, Reporter& report) {
  if (task.ElementSets.empty()) report.Fault("the objective counts nothing: it lacks its ElementSets");
  for (const std::string& key : task.ElementSets) CheckElementSet(key, report);
}

/// Players can only form and combine powerups.
void CheckPowerups(const std::string& key, Reporter& report) {
  if (key.empty()) return report.Advice("all powerups count: the objective lacks an ElementSetId");
  const auto isPowerup = [](const CellElementPtr& element) { return As<Powerup>(element.get()) != nullptr; };
  const auto elements = AllElements().GetAllElementsWithParentSet(ElementSet::MakeFromKey(key));
  if (std::ranges::any_of(elements, isPowerup)) return CheckElementSet(key, report);
  std::vector<std::string> valid;
  for (const CellElementPtr& element : AllElements().GetAllElements()) {
    if (isPowerup(element) && !ListUtils::Contains(valid, element->ElementId))
      valid.push_back(element->ElementId);
  }
  report.Unknown("powerup", key, valid);
}

void CheckPowerup(const FormPowerupsObjective& task, Reporter& report) {
  CheckPowerups(task.ElementSetId, report);
}

// Both sides are checked separately, so an objective without either id gets the advice for each
// side.
void CheckCombo(const FormCombosObjective& task, Reporter& report) {
  CheckPowerups(task.ElementSetId, report);
  CheckPowerups(task.ElementSetId2, report);
}

// The ClassId must be known first, because the valid variants are looked up by it. After that, the
// variant ids that the profile itself builds are compared with those of the element.
void CheckElement(const CellElementProfile& element, Reporter& report) {
  if (!ListUtils::Contains(AllElementIds(), element.ClassId))
    return report.Unknown("element", element.ClassId, AllElementIds());
  const auto valid = AllElements().GetAllPossibleVariantIdsForElementIdPrefix(element.ClassId);
  for (const std::string& variant : element.BuildVariantIds()) {
    if (!ListUtils::Contains(valid, variant)) report.Unknown("variant of " + element.ClassId, variant, valid);
  }
}

void CheckCannon(const LineClearCannonProfile& cannon, Reporter& report) {
  CheckElementSet(cannon.Components.RequiredSetKey, report);
  if (cannon.Components.RequiredAmount < 1) report.Fault("the cannon lacks its RequiredAmount");
}

void CheckWeaknesses(const BossProfile& boss, Reporter& report) {
  for (const std::string& key : boss.Weaknesses) CheckElementSet(key, report);
}

/// Languages whose texts are shipped.
std::vector<std::string> ListLanguages() {
  std::vector<std::string> languages;
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator(TextResources::PathOf("Localizations"), error))
    languages.push_back(entry.path().filename());
  // The order of a directory listing is unspecified. Sorting keeps the messages the same from run
  // to run.
  std::ranges::sort(languages);
  return languages;
}

void CheckTranslations(const LocalizedText& text, Reporter& report) {
  // Bytes from 0x80 on belong to multi-byte characters in UTF-8, so Cyrillic or Japanese text
  // counts as letters, and so do emoji. Texts such as "+5" or "100%" have no letters and need no
  // translation.
  const auto isLetter = [](unsigned char c) { return std::isalpha(c) || c >= 0x80; };
  const bool needsTranslation = std::ranges::any_of(text.DefaultTitle, isLetter);
  // A text without letters is still examined if it has Localizations, because their language ids
  // can be wrong.
  if (!needsTranslation && text.Localizations.empty()) return;
  const std::vector<std::string> shipped = ListLanguages();
  for (const std::string& language : text.Localizations.Keys()) {
    // Accepts every language that a device can have, since translations may be added later.
    if (!DeviceInformation::IsLanguage(language)) report.Unknown("language", language, shipped);
  }
  // If de, en and fr are shipped and only de is translated, en and fr are left and lead to the
  // advice. With de and fr translated, only en is left, which is taken as the language of the
  // default text.
  std::vector<std::string> untranslated;
  for (const std::string& language : shipped) {
    if (!text.Localizations.Contains(language)) untranslated.push_back(language);
  }
  // The default text serves one language, so a single missing translation is allowed.
  if (needsTranslation && untranslated.size() > 1)
    report.Advice("\"{}\" is shown in {}: Localizations lacks a translation", text.DefaultTitle,
                  fmt::join(untranslated, " and "));
}

/// Texts in content files get no arguments, so the player would see their placeholders.
void CheckPlaceholders(const std::string& text, Reporter& report) {
  // Matches a brace directly before a digit: "{0} moves" is reported, "{name}" isn't. `next` is
  // unsigned, because isdigit has undefined behaviour for negative values, which a plain char can
  // have in UTF-8 text.
  const auto isPlaceholder = [](char c, unsigned char next) { return c == '{' && std::isdigit(next); };
  if (std::ranges::adjacent_find(text, isPlaceholder) != text.end())
    report.Fault("the placeholder in \"{}\" isn't replaced here", text);
}

// Looks up DefaultTitle to tell keys from literal texts. A flagged title that is found is in
// order, and one that isn't found is reported as missing, unless it is empty. A title that is
// found without the flag would be shown as a raw key. If it is neither flagged nor found, it is
// literal text, and its own translations are checked.
void CheckText(const LocalizedText& text, Reporter& report) {
  LocalizationManager* texts = LocalizationManager::Instance;
  const std::string& language = texts->GetCurrentLanguage();
  const auto found = texts->GetTranslation(language, text.DefaultTitle);
  // Examines the translation if the title is a known key, else the title itself.
  CheckPlaceholders(found.value_or(text.DefaultTitle), report);
  for (const std::string& translation : text.Localizations.Values()) CheckPlaceholders(translation, report);
  if (text.IsLocalizationKey) {
    if (!found && !text.DefaultTitle.empty())
      report.Fault("the text \"{}\" is missing in {}", text.DefaultTitle, language);
    if (!text.DefaultTitle.empty() && !text.Localizations.empty())
      report.Advice("the Localizations are ignored, since \"{}\" is a key", text.DefaultTitle);
  } else if (found) {
    report.Fault("the key \"{}\" is shown instead of its text: IsLocalizationKey isn't true",
                 text.DefaultTitle);
  } else {
    CheckTranslations(text, report);
  }
}

/// The world list names the worlds of the main universe by their number.
void CheckWorldNames(const UniverseProfile& universe, Reporter& report) {
  if (universe.Id != KQConstants::MAIN_UNIVERSE_KEY) return;
  const LocalizationManager* texts = LocalizationManager::Instance;
  const std::string& language = texts->GetCurrentLanguage();
  for (size_t i = 0; i < universe.WorldUniqueIds.size(); ++i) {
    // The numbers start at 1: the world at index 0 needs the text "saga_world_name_1".
    const std::string key = "saga_world_name_" + std::to_string(i + 1);
    if (!texts->GetTranslation(language, key))
      report.Fault("the world {} has no name: the text \"{}\" is missing in {}", universe.WorldUniqueIds[i],
                   key, language);
  }
}

// An image without a name passes, as it may be optional; CheckBadge reports it for badges.
// Downloaded pictures are looked up as files, shipped ones as sprites in the app's resources.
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

void CheckButtons(const SimpleLiveOpsPrompt& prompt, Reporter& report) {
  if (prompt.XButton && (!prompt.XButton->Title.IsEmpty() || prompt.XButton->OptionalPlacement))
    report.At("/XButton").Advice("the close button has no text and can't be moved");
  if (dynamic_cast<const RewardLiveOpsPrompt*>(&prompt) && !prompt.Buttons.empty())
    return report.At("/Buttons")
        .Advice("the Buttons aren't shown, since players have to collect the rewards");
  // `EventReferences` reports that these aren't shown.
  if (dynamic_cast<const PromoLiveOpsPrompt*>(&prompt)) return;
  for (size_t i = 0; i < prompt.Buttons.size(); ++i) {
    const LiveOpsPromptButton& button = prompt.Buttons[i];
    const auto* action = button.Action.get();
    // For a button without an action both casts give null, so it counts as one that needs a Title.
    const bool hasOwnText = dynamic_cast<const PurchaseLiveOpsPromptAction*>(action) ||
                            dynamic_cast<const FacebookConnectLiveOpsPromptAction*>(action);
    // Equal values are the two correct cases: an empty Title beside the action's own text, or a
    // filled Title without one. What remains is either a Title that is ignored or a button without
    // text.
    if (button.Title.IsEmpty() == hasOwnText) continue;
    ReferenceReporter at = report.At("/Buttons/" + std::to_string(i));
    if (hasOwnText) {
      at.Advice("the Title is ignored, since buttons with a {} have their own text", action->ClassId);
    } else {
      at.Advice("the button is empty: it lacks its Title");
    }
  }
}

void CheckProduct(const Product& product, Reporter& report) {
  using Rows = Product::DisplayOptions;
  const std::vector<std::string> rows = {Rows::Tall, Rows::Promo};
  // Normal passes, but isn't among the values that the message suggests.
  if (product.DisplayType != Rows::Normal && !ListUtils::Contains(rows, product.DisplayType))
    report.Unknown("DisplayType", product.DisplayType, rows);
  if (!product.HasBadge() && !product.OptionalBadgeText.Localizations.empty())
    report.Advice("the product \"{}\" has no badge, since its OptionalBadgeText lacks a DefaultTitle",
                  product.UniqueId);
  if (product.OriginalProduct && product.CostType == CostType::InGameCoins)
    report.Advice("the product \"{}\" costs coins, so the price of its OriginalProduct isn't shown",
                  product.UniqueId);
  // The order matters, as only the first problem of the price is reported. Real money needs a
  // known Sku. Other products need a price before GetCost is examined: a cost of 2.5 is a fault
  // because it isn't whole, while a cost of 0 only gets the advice that the product is free.
  if (product.CostType == CostType::RealCurrency) {
    if (!GetListPrices().Contains(product.Sku))
      report.Fault("the product \"{}\" costs money, but its Sku \"{}\" is unknown (valid: {})",
                   product.UniqueId, product.Sku, fmt::join(GetListPrices().Keys(), ", "));
  } else if (!product.HasPrice()) {
    report.Fault("the product \"{}\" costs coins, but lacks its CostAmount", product.UniqueId);
  } else if (product.GetCost() != std::floor(product.GetCost())) {
    report.Fault("the product \"{}\" costs {} coins, which is no whole number", product.UniqueId,
                 product.GetCost());
  } else if (product.GetCost() <= 0) {
    report.Advice("the product \"{}\" is free", product.UniqueId);
  }
}

void CheckLook(const ProductVisualOverrides& look, Reporter& report) {
  using Options = ProductVisualOverrideOptions;
  const std::vector<std::string> backgrounds = {Options::CellBackground_Default,
                                                Options::CellBackground_OrangeRays};
  for (const auto& [key, value] : look.VisualOverrides) {
    // The value can have any type. `background` is null if it isn't a string, and the message then
    // contains an empty name.
    const auto* background = value.As<std::string>();
    if (key != ProductVisualOverrideTypes::CellBackgroundImageKey)
      report.Unknown("visual override", key, {ProductVisualOverrideTypes::CellBackgroundImageKey});
    else if (!background || !ListUtils::Contains(backgrounds, *background))
      report.Unknown("background", background ? *background : "", backgrounds);
  }
}

void CheckExtraMoves(const DynamicExtraMovesStoreProfile& offers, Reporter& report) {
  if (offers.Products.empty()) report.Fault("players can't buy moves: there are no Products");
  const std::vector<std::string> schemes = offers.PricingSchemes.Keys();
  for (size_t i = 0; i < offers.Products.size(); ++i) {
    const std::string& scheme = offers.Products[i]->OptionalPricingSchemeId;
    // Places the findings at the single product instead of the whole store, for example at
    // /Products/1 for the second one.
    ReferenceReporter at = report.At("/Products/" + std::to_string(i));
    if (!scheme.empty() && !ListUtils::Contains(schemes, scheme))
      at.Unknown("pricing scheme", scheme, schemes);
    if (offers.Products[i]->CostType != CostType::InGameCoins)
      at.Fault("players can only buy moves for coins: CostType must be 0");
    if (offers.Products[i]->Rewards.size() > 1) at.Advice("players only see the first of the Rewards");
  }
}

void CheckPrices(const PricingScheme& scheme, Reporter& report) {
  const char* progress = PricingConsiderations::AffectedByGoalProgress;
  if (scheme.AffectedBy != progress) report.Unknown("AffectedBy", scheme.AffectedBy, {progress});
  // The first price applies to all values below the second one.
  const auto isUnsorted = [&](const PricingScheme::Price& a, const PricingScheme::Price& b) {
    // Bounds of 0.5, 0.3 and 0.6 pass, because the first one is lowered to 0. Bounds of 0, 0.6 and
    // 0.3 fail, since 0.6 >= 0.3, and equal neighbours fail as well. The first price is recognised
    // by its address, so the parameters must stay references to the elements of the list; copies
    // would break the comparison.
    return (&a == &scheme.Prices.front() ? std::min(a.LowerBound, 0.0f) : a.LowerBound) >= b.LowerBound;
  };
  if (std::ranges::adjacent_find(scheme.Prices, isUnsorted) != scheme.Prices.end())
    report.Fault("some Prices are never used: the lowest LowerBound must come first");
  for (const PricingScheme::Price& price : scheme.Prices) {
    // The first price is left out, because it applies below the second bound whatever its own
    // LowerBound is. A bound of exactly 1 passes, as a reached goal has that value.
    if (price.LowerBound > 1 && &price != &scheme.Prices.front())
      report.Fault("the price from {} on is never used, since a reached goal is 1", price.LowerBound);
    // A price of 80 percent has the Multiplier 0.8. Writing 80 instead leads to this advice.
    if (price.Multiplier >= 10 || price.Multiplier <= 0.1f)
      report.Advice("the Multiplier {} is unusual, since 1 stands for the full price", price.Multiplier);
  }
}

void CheckSoldProduct(const ProductLiveOpsExtension& sold, Reporter& report) {
  if (!sold.GetProduct()) report.Fault("unknown product \"{}\"", sold.ExternalProductId);
}

void CheckDuration(const TimedLiveOpsExtension& timer, Reporter& report) {
  // Whole days, rounded down: 59 days and 23 hours pass, 60 days get the advice. A week that was
  // entered in seconds, 604800, is taken as minutes and gives 420 days.
  const int64_t days = timer.GetDurationInMilliseconds() / TimeUtils::MILLISECONDS_IN_A_DAY;
  if (timer.GetDurationInMilliseconds() <= 0) {
    report.Fault("the event is over at once: it lacks its DurationMinutes");
  } else if (days >= 60) {
    report.Advice("the event lasts {} days: DurationMinutes is in minutes", days);
  }
}

void CheckTimer(const TimedLiveOpsExtension& timer, Reporter& report) {
  if (timer.EndTime != 0 && timer.Type != TimerType::SpecificDate)
    report.Advice("the EndTime is ignored: it needs Type 3");
  if (timer.GetDurationInMilliseconds() != 0 &&
      (timer.Type == TimerType::Endless || timer.Type == TimerType::SpecificDate))
    report.Advice("the duration is ignored: it needs Type 1");
  // There is no default case on purpose of the fault below the switch: each known type returns, so
  // only a number without a constant gets there. A new timer type needs a case that returns, too.
  switch (timer.Type) {
    case TimerType::Endless:
      return;
    case TimerType::InstallDate:
      report.Advice(
          "Type 2 works like Type 1: the duration starts with the event, not with the installation");
      [[fallthrough]];
    case TimerType::Triggered:
      return CheckDuration(timer, report);
    // Read as seconds, the range starts in 2001 and ends after the year 5000. Smaller numbers,
    // including 0, aren't reported.
    case TimerType::SpecificDate:
      // As milliseconds, these numbers would be dates before 1974.
      if (timer.EndTime >= 1'000'000'000 && timer.EndTime < 100'000'000'000)
        report.Fault("the EndTime {} is in seconds, but must be in milliseconds", timer.EndTime);
      return;
  }
  report.Fault("unknown Type {} of a timer (valid: 0 without end, 1 for a duration, 3 until a date)",
               static_cast<int>(timer.Type));
}

// Reports an Image that isn't set. Whether a named picture exists is up to CheckPicture.
void CheckBadge(const BadgeLiveOpsExtension& badge, Reporter& report) {
  const std::vector<std::string> places = BadgeLocation::GetAllLocations();
  if (!ListUtils::Contains(places, badge.Location)) report.Unknown("Location", badge.Location, places);
  if (!badge.Image.HasImage()) report.Advice("the badge is an empty frame: it lacks its Image");
}

/// Reports fields that only have an effect in other missions, or with other objectives.
void CheckUnusedFields(const Mission& mission, Reporter& report) {
  const Objective* objective = mission.Objective.get();
  if (!mission.UnlockRequirements.empty())
    report.Advice("UnlockRequirements have no effect in events: all players get the mission");
  if (mission.OnceOnly)
    report.Advice(
        "OnceOnly has no effect in events: TimedLiveOpsExtension has OnlyAllowPremiumTimerToBeSeenOnce");
  if (mission.OptionalRewards)
    report.Advice("OptionalRewards have no effect in events: players get the rewards of the Tiers");
  const auto* categorized = dynamic_cast<const CategorizedMission*>(&mission);
  if (categorized && !categorized->RewardOverrideID.empty())
    report.Advice("the RewardOverrideID has no effect in events: players get the rewards of the Tiers");
  if (categorized && categorized->CooldownTimeSeconds > 0)
    report.Advice("CooldownTimeSeconds has no effect in events: the mission doesn't start again");
  if (objective && !objective->RequiresProgressCounters() && !objective->ProgressPrereqs.empty())
    report.Advice("ProgressPrereqs have no effect, since the objective counts no progress");
}

void CheckMission(const MissionLiveOpsExtension& mission, Reporter& report) {
  // The mission and its objective can both be absent, so `objective` may be null from here on. The
  // cast to StateBasedObjective then gives null, too, and the tiers are still checked for their
  // order and rewards.
  const Objective* objective = mission.EventMission ? mission.EventMission->Objective.get() : nullptr;
  if (mission.EventMission) {
    CheckUnusedFields(*mission.EventMission, report);
    if (mission.EventMission->DisplayText.IsEmpty())
      report.Advice("players don't see which mission is complete: it lacks its DisplayText");
  }
  const auto* state = dynamic_cast<const StateBasedObjective*>(objective);
  if (state && state->CompletionPrereqs.empty())
    report.Advice("players get all rewards at once: the objective lacks its CompletionPrereqs");
  // Each tier is compared with the one directly before it. For 10, 30, 20 and 25, the tier for 20
  // is reported because it follows 30; 25 passes, since `before` also takes the value of a wrong
  // tier. Equal values pass. As the comparison starts at 0, a negative first tier is reported.
  int before = 0;
  for (const MissionEventTier& tier : mission.Tiers) {
    if (tier.ProgressRequired < before)
      report.Fault("the tier for {} comes after the tier for {}: the lowest must come first",
                   tier.ProgressRequired, before);
    // Progress isn't counted beyond the objective's `ProgressRequired`.
    if (objective && objective->RequiresProgressCounters() &&
        tier.ProgressRequired > objective->ProgressRequired)
      report.Fault("the tier for {} is never reached: the mission ends at {}", tier.ProgressRequired,
                   objective->ProgressRequired);
    if (tier.Reward && tier.Reward->Rewards.empty())
      report.Fault("the tier for {} has no Rewards", tier.ProgressRequired);
    before = tier.ProgressRequired;
  }
}

void CheckLink(const ExternalLinkLiveOpsPromptAction& action, Reporter& report) {
  if (action.GetAddress().empty())
    report.Fault("the Link \"{}\" isn't opened: it must start with https:// or http://", action.Link);
}

void CheckVideo(const V4VCLiveOpsPromptAction& action, Reporter& report) {
  const char* source = LiveOpsMessageEntryPointOptions::MessageV4VC;
  if (action.OverrideSource != source && !action.OverrideSource.empty())
    report.Advice("the OverrideSource is ignored: rewards for videos have the source \"{}\"", source);
}

/// Checks an object if it is of the rule's class.
using Rule = void (*)(const Describable& object, Reporter& report);

// Gives a check for one class the common signature of a Rule. Since the check is a template
// argument, each pair becomes a plain function whose pointer fits into the table. The cast also
// accepts subclasses, so several rules can apply to one object.
template <class T, auto Check>
void On(const Describable& object, Reporter& report) {
  if (const auto* typed = dynamic_cast<const T*>(&object)) Check(*typed, report);
}

// A check takes effect in Check once it is listed here. No entry stops the ones after it; their
// order is just the order of the findings for one object.
constexpr Rule Rules[] = {
    On<LocalizedText, CheckText>,
    On<LiveOpsPromptImage, CheckPicture>,
    On<SimpleLiveOpsPrompt, CheckButtons>,
    On<RewardGrant, CheckGrant>,
    On<MysteryBoxLoot, CheckLoot>,
    On<Product, CheckProduct>,
    On<ProductVisualOverrides, CheckLook>,
    On<DynamicExtraMovesStoreProfile, CheckExtraMoves>,
    On<PricingScheme, CheckPrices>,
    On<ProductLiveOpsExtension, CheckSoldProduct>,
    On<UnlimitedTimeframeLiveOpsExtension, CheckUnlimitedItem>,
    On<TimedLiveOpsExtension, CheckTimer>,
    On<BadgeLiveOpsExtension, CheckBadge>,
    On<MissionLiveOpsExtension, CheckMission>,
    On<ExternalLinkLiveOpsPromptAction, CheckLink>,
    On<V4VCLiveOpsPromptAction, CheckVideo>,
    On<LiveOpsEventProfile, EventReferences::Check>,
    On<BreakElementsObjective, CheckBrokenElements>,
    On<FormPowerupsObjective, CheckPowerup>,
    On<FormCombosObjective, CheckCombo>,
    On<CollectAnyRewardObjective, CheckCollectedRewards>,
    On<UniverseProfile, CheckWorldNames>,
    On<KQMiniLevelProfile, CheckLockedBoosters>,
    On<CellElementProfile, CheckElement>,
    On<LineClearCannonProfile, CheckCannon>,
    On<BossProfile, CheckWeaknesses>,
};

// Uses the Describe methods of the content as if to write it, but ignores plain values and passes
// on objects only. `_path` grows when a field or an item is entered and shrinks when it is left,
// so Place gives the position of the current object, such as /Buttons/1.
class ReferenceWalk : public Fields {
 public:
  explicit ReferenceWalk(const ContentReferences::Visitor& visitor) : _visitor(visitor) {}

  bool IsReading() const override { return false; }
  using Fields::Visit;
  void Visit(bool&) override {}
  void Visit(int32_t&) override {}
  void Visit(int64_t&) override {}
  void Visit(float&) override {}
  void Visit(double&) override {}
  void Visit(std::string&) override {}
  void Visit(AnyValue&) override {}
  // The visitor gets the object before its contents, so the findings for a parent precede those
  // for its children. Describe leads back here for nested objects. The outermost object has an
  // empty place.
  void Visit(Describable& value) override {
    _visitor(value, Place());
    value.Describe(*this);
  }

 protected:
  // A field without a value is skipped and adds no step. LeaveField removes a step without a
  // check, so the path stays right only if it isn't called after a false result.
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

  // Only a reference, so the visitor must outlive the walk. Visit meets this by using the walk as
  // a temporary.
  const ContentReferences::Visitor& _visitor;
  std::vector<std::string> _path;
};

}  // namespace

// The walk is over when this returns, so a visitor may capture local variables by reference, as
// Check does. The const_cast relies on ReferenceWalk staying passive: a Visit that assigned to its
// argument would change the caller's constant content.
void ContentReferences::Visit(const Describable& content, const Visitor& visitor) {
  // `Describe` isn't const, because it is also used for reading.
  ReferenceWalk(visitor).Visit(const_cast<Describable&>(content));
}

// The box ids are collected once and outlive the reporters that refer to them. The services that
// the rules use and LocalizationManager::Instance must be set up before the call, since they are
// used without a check.
std::vector<Finding> ContentReferences::Check(const Describable& content) {
  const std::vector<std::string> boxes = ListCustomBoxes(content);
  std::vector<Finding> findings;
  Visit(content, [&](const Describable& object, const std::string& place) {
    Reporter report(findings, place, boxes);
    for (const Rule rule : Rules) rule(object, report);
  });
  return findings;
}

// Tells whether the products, unlimited items, rewards, shipped pictures and keyed texts of an
// event can be found. Mistakes that leave the event usable, such as an unsorted tier or a
// superfluous field, don't count.
bool ContentReferences::HasAll(const Describable& event) {
  const std::vector<std::string> boxes = ListCustomBoxes(event);
  std::vector<Finding> missing;
  Visit(event, [&](const Describable& object, const std::string& place) {
    Reporter report(missing, place, boxes);
    On<ProductLiveOpsExtension, CheckSoldProduct>(object, report);
    On<UnlimitedTimeframeLiveOpsExtension, CheckUnlimitedItem>(object, report);
    // Checks just the id. CheckGrant would also report a wrong amount, and the event would then
    // count as incomplete.
    if (const auto* reward = dynamic_cast<const RewardGrant*>(&object)) CheckReward(reward->Id, report);
    const auto* image = dynamic_cast<const LiveOpsPromptImage*>(&object);
    // A downloaded picture that isn't there doesn't make the event incomplete.
    if (image && !image->IsDownloadedImage) CheckPicture(*image, report);
    const auto* text = dynamic_cast<const LocalizedText*>(&object);
    if (text && text->IsLocalizationKey && !text->DefaultTitle.empty() &&
        !LocalizationManager::Instance->FindText(text->DefaultTitle))
      report.Fault("there is no text \"{}\"", text->DefaultTitle);
  });
  // Every finding counts, even advice, so a check that gives advice doesn't belong in this method.
  return missing.empty();
}

// Runs the full Check, but logs only the faults. Callers that want the advice, too, have to use
// Check.
void ContentReferences::Report(const Describable& content) {
  for (const Finding& finding : Check(content)) {
    if (!finding.IsAdvice) logger.Warn("{}: {}", ReadingFile::Name(), finding.Text);
  }
}
