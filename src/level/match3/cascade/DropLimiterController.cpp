/*
 * Keeps the number of certain elements within limits by changing the shares with which a generator
 * picks its options. `CheckLimit` classifies each configured element set from the board and from
 * the number generated so far. `DetermineOverridingCalculationsOnGenerator` then removes options
 * that are over a limit and raises those below their minimum. The counts behind `AbsoluteMax` grow
 * only through `ReportGenerationOfElement`, so generated elements have to be reported for that
 * limit to work.
 */
#include "level/match3/cascade/DropLimiterController.h"

#include <algorithm>

void DropElementConfiguration::Describe(Fields& fields) {
  fields("ScreenMin", ScreenMin);
  fields("ScreenMax", ScreenMax);
  fields("AbsoluteMax", AbsoluteMax);
  fields("OverridePercentageWhenUnderScreenMin", OverridePercentageWhenUnderScreenMin);
}

void DropElementProfile::Describe(Fields& fields) {
  fields("ElementSetKey", ElementSetKey);
  fields("Configuration", Configuration);
}

void DropLimiterControllerProfile::Describe(Fields& fields) {
  BoardElementProfile::Describe(fields);
  fields("Profiles", Profiles);
}

std::shared_ptr<BoardElement> DropLimiterController::Copy() const {
  std::shared_ptr<BoardElement> copy = BoardElement::Copy();
  // Only the configuration is carried over here, not the numbers generated so far.
  static_cast<DropLimiterController&>(*copy).Elements = Elements;
  return copy;
}

void DropLimiterController::ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) {
  BoardElement::ImportProfile(profile, creator);
  if (const auto* stored = As<DropLimiterControllerProfile>(&profile)) {
    // Without this, importing a second profile would add to the earlier limits instead of
    // replacing them.
    Elements.clear();
    for (const DropElementProfile& element : stored->Profiles) {
      Elements.push_back({ElementSet::MakeFromKey(element.ElementSetKey), element.Configuration});
    }
  }
}

std::shared_ptr<BoardElementProfile> DropLimiterController::ExportProfile() const {
  std::shared_ptr<BoardElementProfile> profile = BoardElement::ExportProfile();
  for (const DropElement& element : Elements) {
    DropElementProfile stored;
    stored.ElementSetKey = element.ElementSet.GetKey();
    stored.Configuration = element.Configuration;
    static_cast<DropLimiterControllerProfile&>(*profile).Profiles.push_back(std::move(stored));
  }
  return profile;
}

DropLimiterController::Limit DropLimiterController::CheckLimit(const BoardCommunicator& board,
                                                               size_t index) const {
  const DropElementConfiguration& limits = Elements[index].Configuration;
  // The counters have no entries before the first report, which counts as zero generated.
  const int generated =
      _generationNumbersPerElement.size() == Elements.size() ? _generationNumbersPerElement[index] : 0;
  // Checked first, so it beats the screen minimum: with a maximum of 3, the set is over after
  // three reports even if none of its elements is left on the board.
  if (limits.AbsoluteMax > 0 && generated >= limits.AbsoluteMax) return Limit::Over;
  // A minimum has an effect only together with a positive override percentage.
  const bool hasFloor = limits.ScreenMin > 0 && limits.OverridePercentageWhenUnderScreenMin > 0;
  // Skips the walk over the whole board when no screen limit applies.
  if (!hasFloor && limits.ScreenMax < 1) return Limit::Kept;
  const int count = GetCountOnBoard(board, Elements[index].ElementSet);
  // With a minimum of 2 and a maximum of 5, a count of 1 is under, 2 to 4 are kept, and 5 is
  // already over.
  if (hasFloor && count < limits.ScreenMin) return Limit::UnderScreenMin;
  return limits.ScreenMax > 0 && count >= limits.ScreenMax ? Limit::Over : Limit::Kept;
}

ZeroBasedWeightCalculationResults DropLimiterController::DetermineOverridingCalculationsOnGenerator(
    const BoardCommunicator& board, const ElementGenerationRules& rules) const {
  std::vector<Limit> limits;
  bool doesAnyMatter = false;
  for (size_t i = 0; i < Elements.size(); ++i) {
    limits.push_back(CheckLimit(board, i));
    doesAnyMatter |= limits.back() != Limit::Kept;
  }
  // An empty result means that the generator's own weights stay in force.
  if (!doesAnyMatter) return {};

  struct Floor {
    const CellElement* Example;
    float Share;
  };
  std::vector<const CellElement*> over;
  std::vector<Floor> under;
  // Translates limits on element sets into limits on this generator's options, by testing the
  // example of each option. One option can match several sets.
  for (const auto& [key, set] : rules) {
    for (size_t i = 0; i < Elements.size(); ++i) {
      if (limits[i] == Limit::Kept || !set.Example || !Elements[i].ElementSet.ContainsElement(*set.Example))
        continue;
      if (limits[i] == Limit::Over) {
        over.push_back(set.Example.get());
      } else {
        under.push_back({set.Example.get(), Elements[i].Configuration.OverridePercentageWhenUnderScreenMin});
      }
    }
  }
  if (over.empty() && under.empty()) return {};

  const auto isLike = [](const CellElement& element) {
    return [&element](const CellElement* other) { return other->IsEqualivantElementVariant(element); };
  };
  Weights left;
  // Drops each option whose example is equivalent to one over its limit, even under another key.
  // Options without an example cannot be matched and stay.
  for (const auto& [key, set] : rules) {
    if (!set.Example || std::none_of(over.begin(), over.end(), isLike(*set.Example)))
      left.Set(key, set.Weight);
  }
  // Removed options give up their share to the rest: weights 3, 1 and 4 with the last one removed
  // become three quarters and one quarter.
  const auto percentages = ZeroBasedWeightCalculationResults::ConvertToPercentages(left);
  Weights adjustments;
  for (const Floor& floor : under) {
    // If several options create the same element, only the first one is adjusted.
    for (const auto& [key, share] : percentages) {
      const CellElementPtr& example = rules.At(key).Example;
      if (!example || !example->IsEqualivantElementVariant(*floor.Example)) continue;
      // A floor only raises a share. If 40 is wanted and the option has 25, the adjustment is 15;
      // if it already has 50, there is none.
      if (floor.Share - share > 0) adjustments.Set(key, floor.Share - share);
      break;
    }
  }
  return percentages.CalculateDesiredPercentages(adjustments);
}

void DropLimiterController::ReportGenerationOfElement(const CellElement& element) {
  // Sizes the counters on the first report, and starts them again from zero if the number of sets
  // has changed.
  if (_generationNumbersPerElement.size() != Elements.size())
    _generationNumbersPerElement.assign(Elements.size(), 0);
  for (size_t i = 0; i < Elements.size(); ++i) {
    // An element that belongs to several sets counts towards each of them.
    if (Elements[i].ElementSet.ContainsElement(element)) ++_generationNumbersPerElement[i];
  }
}

int DropLimiterController::GetCountOnBoard(const BoardCommunicator& board, const ElementSet& set) {
  int count = 0;
  for (const Cell* cell : board.Layout().GetAllCells()) {
    for (const CellElement* element : cell->GetElements()) {
      // Elements held inside another count too. A container with one matching element adds 1, and
      // another 1 if the container itself matches.
      for (const CellElement* contained : element->GetContainedElements())
        count += set.ContainsElement(*contained);
      count += set.ContainsElement(*element);
    }
  }
  return count;
}

const std::string& DropLimiterController::GetDefaultKey() {
  // Built once, on the first call, from a temporary controller; later calls return the same
  // string.
  static const std::string key = [] {
    DropLimiterController controller;
    controller.BuildUniqueId();
    return controller.UniqueId;
  }();
  return key;
}
