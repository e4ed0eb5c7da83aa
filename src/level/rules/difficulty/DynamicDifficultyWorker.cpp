/*
 * Chooses the real pieces for the placeholders of a cascade and shifts the colour probabilities by
 * the strength of the level's curve. Run searches the board for positions that lack one piece for
 * a match, and Roll ties a new piece to a nearby one of these. The wanted changes are scaled by
 * the generator's expected fractions, turned into desired percentages and passed to the generator.
 * Results are tracked along the way and sent as one debugging package at the end of Run.
 * KQDynamicDifficultyWorker adds weights for the colours that customers have ordered.
 */
#include "level/rules/difficulty/DynamicDifficultyWorker.h"

#include <algorithm>

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/matching/MatchCommunicator.h"
#include "level/match3/stages/OrderModule.h"
#include "level/rules/session/KQLevelAdditions.h"

static constexpr float Nothing = 0.00001f;

/// By distance in steps, starting at 1.
static constexpr std::array Tiers = {0.004f, 0.0025f, 0.0015f, 0.001f, 0.0005f, 0.0005f};

DynamicDifficultyWorker::DynamicDifficultyWorker() {
  AddRequiredCommunicator<MatchCommunicator>();
  AddRequiredCommunicator<MatchThreeBoardCommunicator>();
  AddRequiredCommunicator<MoveLimitCommunicator>();
}

// Distances 1 to 6 have a tier; 0 and anything farther give 0, which means no influence.
float DynamicDifficultyWorker::GetTierList(int distance) {
  return distance >= 1 && distance <= static_cast<int>(Tiers.size())
             ? Tiers[static_cast<size_t>(distance) - 1]
             : 0.0f;
}

float DynamicDifficultyWorker::GetCurrentProgressionValue() const {
  const auto& moves = *GetCommunicator<MoveLimitCommunicator>();
  const auto all = static_cast<float>(moves.GetInitialNumberOfMoves());
  // With 20 initial moves and 15 left the progress is 0.25. A level without initial moves counts
  // as 0, which avoids a division by zero.
  return all == 0 ? 0 : (all - static_cast<float>(moves.GetMoves())) / all;
}

// Without difficulty settings for the level the value is 0, and Run then leaves the choice to the
// generators.
float DynamicDifficultyWorker::GetCurrentCurveValue() const {
  const auto* additions = dynamic_cast<const KQLevelAdditions*>(Accessor->GetAdditions().get());
  return additions && additions->DynamicDifficulty
             ? additions->DynamicDifficulty->GetCurve().GetCurveValueForProgressFraction(
                   GetCurrentProgressionValue())
             : 0;
}

// Groups the positions by their index along the match directions, so that Roll checks the nearer
// ones in all directions before it goes farther out.
std::vector<std::vector<CellPosition>> DynamicDifficultyWorker::GetAllValidSearchPositionsForCell(
    const Cell& cell, const ICellRelationships& board) {
  std::vector<std::vector<CellPosition>> groups;
  for (const int direction : board.GetAllMatchDirections()) {
    const std::vector<Cell*> line = board.GetAllHitCellsInDirection(cell, direction, true);
    if (groups.size() < line.size()) groups.resize(line.size());
    for (size_t step = 0; step < line.size(); ++step) {
      // A null entry is left out but still takes up its index, so the cells behind it stay in the
      // right group.
      if (line[step]) groups[step].push_back(line[step]->GetPosition());
    }
  }
  return groups;
}

OrderedMap<DynamicDifficultyWorker::BlankPtr, MatchThreeElementPtr> DynamicDifficultyWorker::Run(
    const std::vector<BlankPtr>& blanks, const GenerationInformation& info, LevelSequence& sequence) {
  const float curveValue = GetCurrentCurveValue();
  const bool isSteering = std::fabs(curveValue) >= Nothing;
  Needs identified;
  if (isSteering) {
    SearchOptions options;
    options.ShouldOutputAllOneOffFailedMatches = true;
    GetCommunicator<MatchCommunicator>()->SearchForMatches(
        GetCommunicator<MatchThreeBoardCommunicator>()->CellRelationships(), options);
    identified = std::move(options.PositionsToCompleteOneOffFailedMatchesWithMatchId);
  }
  // Roll removes needs from this copy as pieces take them on. The full set remains for looking up
  // a piece's own colours and for the debugging results.
  Needs available = identified;
  OrderedMap<BlankPtr, MatchThreeElementPtr> decided;
  for (const BlankPtr& blank : blanks) {
    MatchThreeElementPtr element;
    if (isSteering) element = Roll(*blank, info, curveValue, available, identified);
    // Used without steering and also when Roll finds nothing to adjust or can't create a piece.
    if (!element) element = blank->LinkedGenerator->GenerateElement(info);
    if (element) decided.Set(blank, std::move(element));
  }
  SendDebuggingInformation(sequence);
  return decided;
}

MatchThreeElementPtr DynamicDifficultyWorker::Roll(const BlankDynamicElement& blank,
                                                   const GenerationInformation& info, float curveValue,
                                                   Needs& available, const Needs& identified) {
  CascadingElementGenerator& generator = *blank.LinkedGenerator;
  const auto* generation = generator.GetExtension<ElementGeneratorExtension>();
  if (!generation) return nullptr;
  const ICellRelationships& board = GetCommunicator<MatchThreeBoardCommunicator>()->CellRelationships();
  const CellPosition place = blank.ParentCell->GetPosition();
  const std::vector<std::string> ownColors = identified.Get(place);
  const Choice choice{generator, info, place, generation->CalculateExpectedResults(nullptr), identified};
  // Doesn't depend on the influencing position, so it is computed once for the piece.
  const Weights additional = CalculateAdditionalManipulations(curveValue, ownColors, generator);

  for (const auto& group : GetAllValidSearchPositionsForCell(*blank.ParentCell, board)) {
    for (const CellPosition position : group) {
      if (!available.Contains(position)) continue;
      const int distance = std::abs(board.GetDistanceBetweenPositions(place, position));
      // A copy, because it gets shuffled and the entry may be removed from the map below.
      std::vector<std::string> colors = available.At(position);
      LevelSessionRandomManager::Shuffle(colors);
      for (const std::string& color : colors) {
        // Colours that would complete a match at the piece's own position don't become more likely.
        if (std::ranges::find(ownColors, color) != ownColors.end()) continue;
        const Weights wanted = CalculateMatchManipulations(distance, curveValue, color, generator);
        if (wanted.empty()) continue;
        const Weights adjusted =
            CalculatManipulationPercentages(choice.PreviousFractions, wanted, additional);
        // Empty if the generator isn't expected to produce the colour here, so the next colour or
        // position gets a chance.
        if (adjusted.empty()) continue;
        // One need influences one piece: later placeholders of this run have to look for another.
        available.Remove(position);
        return DoDynamicDifficulty(choice, adjusted, position);
      }
    }
  }
  // No need is within reach, so the additional weights alone decide. If they have no effect
  // either, Run falls back to the generator.
  const Weights adjusted = CalculatManipulationPercentages(choice.PreviousFractions, {}, additional);
  return adjusted.empty() ? nullptr : DoDynamicDifficulty(choice, adjusted, std::nullopt);
}

Weights DynamicDifficultyWorker::CalculateMatchManipulations(
    int distance, float curveValue, const std::string& color,
    const CascadingElementGenerator& generator) const {
  const float tier = GetTierList(distance);
  Weights manipulations;
  if (std::fabs(tier) < Nothing) return manipulations;
  for (const std::string& key : generator.GetAllGenerationKeysContainingVariantKey(color)) {
    // At distance 2 and a curve value of 25 this is 0.0025 * 25 = 0.0625. Each key gets the full
    // amount; CalculatManipulationPercentages shares it out.
    manipulations.Set(key, tier * curveValue);
  }
  return manipulations;
}

Weights DynamicDifficultyWorker::CalculatManipulationPercentages(const Weights& previousFractions,
                                                                 const Weights& matchManipulations,
                                                                 const Weights& additionalManipulations) {
  Weights combined = matchManipulations;
  for (const auto& [key, manipulation] : additionalManipulations) combined[key] += manipulation;
  float total = 0;
  for (const auto& [key, manipulation] : combined) total += previousFractions.Get(key);
  // Also covers an empty set of changes. Without this check the division below could be by zero.
  if (total < Nothing) return {};
  for (auto& [key, manipulation] : combined) manipulation *= previousFractions.Get(key) / total;
  return combined;
}

MatchThreeElementPtr DynamicDifficultyWorker::DoDynamicDifficulty(const Choice& choice,
                                                                  const Weights& adjusted,
                                                                  std::optional<CellPosition> influencer) {
  const Weights desired = choice.Generator.CalculateDesiredPercentages(adjusted);
  MatchThreeElementPtr element = choice.Generator.GenerateElement(choice.Info, desired);
  if (!element) return nullptr;
  const auto* matchable = element->GetTag<MatchableTag>();
  Weights manipulated;
  // Records the new fractions of the adjusted keys alone, to be compared with their previous ones.
  for (const auto& [key, adjustment] : adjusted) manipulated.Set(key, desired.Get(key));
  AddDebuggingResult(choice, manipulated, influencer, matchable ? matchable->MatchIdentifier : "OTHER");
  return element;
}

void DynamicDifficultyWorker::AddDebuggingResult(const Choice& choice, const Weights& manipulatedFractions,
                                                 std::optional<CellPosition> influencer,
                                                 const std::string& resultingColor) {
  // Roll has already checked that the generator has this extension before it built the Choice.
  const auto& generation = *choice.Generator.GetExtension<ElementGeneratorExtension>();
  OrderedMap<std::string, std::vector<std::string>> keysByVariant;
  for (const auto& [key, fraction] : manipulatedFractions) {
    const auto option = generation.GetElementOptionForKey(key);
    if (!option) continue;
    for (const std::string& variant : option->OptionalVariantIds()) {
      // Several keys can belong to one colour, and a key with several match variants is listed
      // under each of them.
      if (variant.find("match") != std::string::npos) keysByVariant[variant].push_back(key);
    }
  }
  ManipulationResult result;
  result.Location = choice.Place;
  result.ResultingMatchValue = resultingColor;
  result.OptInfluencerLocation = influencer;
  result.AllPossibleInfluencerLocations = choice.Identified.Keys();
  for (const auto& [variant, keys] : keysByVariant) {
    // Averages over the keys of a colour: 0.2 and 0.1 give 0.15. The list can't be empty, because
    // an entry is created together with its first key.
    const auto mean = [&keys = keys](const Weights& fractions) {
      float sum = 0;
      for (const std::string& key : keys) sum += fractions.Get(key);
      return sum / static_cast<float>(keys.size());
    };
    result.Attempts.push_back({mean(choice.PreviousFractions), mean(manipulatedFractions), variant});
  }
  if (!_trackedResults) _trackedResults.emplace();
  _trackedResults->push_back(std::move(result));
}

void DynamicDifficultyWorker::SendDebuggingInformation(LevelSequence& sequence) {
  // Without a value until AddDebuggingResult stores the first result, so nothing is sent before a
  // piece has been steered.
  if (!_trackedResults) return;
  auto package = std::make_shared<DebuggingUpdate>();
  package->ActiveCurveValue = GetCurrentCurveValue();
  package->ActiveProgressionValue = GetCurrentProgressionValue();
  // Reports the tiers as they take effect at the current strength, not the bare constants.
  for (const float tier : Tiers) package->ActiveTiers.push_back(tier * package->ActiveCurveValue);
  package->Results = std::exchange(*_trackedResults, {});
  sequence.SendPackage(std::move(package), "");
}

KQDynamicDifficultyWorker::KQDynamicDifficultyWorker() {
  AddRequiredCommunicator<StageCommunicator>();
}

// Makes ordered colours more likely, wherever the new piece lies. Colours that would complete a
// match at its own position are left out, as in Roll.
Weights KQDynamicDifficultyWorker::CalculateForOrderModule(float curveValue,
                                                           const std::vector<std::string>& ownColors,
                                                           const CascadingElementGenerator& generator,
                                                           const OrderModule& orders) const {
  std::vector<std::string> wanted;
  for (const auto& customer : orders.ActiveCustomers) {
    for (const ElementOption& option : customer->Order.ElementOrder.Options()) {
      for (const std::string& variant : option.OptionalVariantIds()) {
        // A colour ordered by several customers is listed once and so isn't favoured twice.
        const bool isKnown = std::ranges::find(wanted, variant) != wanted.end();
        if (!isKnown && variant.find("match") != std::string::npos) wanted.push_back(variant);
      }
    }
  }
  Weights manipulations;
  for (const std::string& variant : wanted) {
    // "match_RED" refers to the colour "RED".
    if (std::ranges::any_of(ownColors,
                            [&](const std::string& color) { return variant.ends_with("_" + color); })) {
      // The underscore in the comparison makes the whole colour name count: "RED" excludes
      // "match_RED" but not "match_DARKRED".
      continue;
    }
    const std::vector<std::string> keys = generator.GetAllGenerationKeysContainingVariantKey(variant);
    for (const std::string& key : keys) {
      // Splits the amount evenly, so a colour with four keys gives a quarter to each. A key that
      // fits several wanted variants adds up their parts. Without keys the loop doesn't run, so
      // there is no division by zero.
      manipulations[key] += OrderingTier * curveValue / static_cast<float>(keys.size());
    }
  }
  return manipulations;
}
