/*
 * Turns rule objects into points and keeps the running score. AddScore forwards the object, has
 * CalculateScore choose the method for its type, then adds the points and sends the new score
 * followed by the stars. The amounts come from the rules profile, apart from objects that
 * calculate their own score with it.
 */
#include "level/rules/scoring/KQScoreModule.h"

#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/LevelSession.h"
#include "level/engine/session/ScorePackage.h"
#include "level/match3/board/ElementClear.h"
#include "level/match3/boosters/LineClearBooster.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/matching/MatchEvent.h"
#include "level/match3/powerups/Powerup.h"
#include "level/match3/stages/OrderQueueMechanic.h"
#include "level/rules/powerups/IComboMultiplierEffect.h"
#include "level/rules/scoring/IScoredObject.h"

void KQScoreModule::AddScore(const std::shared_ptr<RuleObject>& object, const std::string& packageReferenceId,
                             LevelMechanic* mechanic, LevelCommunicationAccessor&, LevelSequence* sequence) {
  // Sent even if the score is zero, since missions count these objects.
  sequence->Session()->GetExporter().SendDirectUpdate(object, sequence);
  const int points = CalculateScore(*object, mechanic);
  if (points < 1) return;
  // Must happen before the packages are filled, as the overall score reported below has to include
  // these points.
  CurrentScore += points;
  auto score = std::make_shared<ScorePackage>();
  score->Points = points;
  score->Overall = CurrentScore;
  sequence->SendPackage(std::move(score), packageReferenceId);
  auto stars = std::make_shared<StarPackage>();
  stars->Stars = GetCurrentStars();
  stars->PercentageWithinStarRange = GetPercentageCompleteWithinCurrentStar();
  sequence->SendPackage(std::move(stars), packageReferenceId);
}

// The first matching type decides, so the order matters: a board event never reaches the check for
// IScoredObject, even if it implemented that interface.
int KQScoreModule::CalculateScore(const RuleObject& object, const LevelMechanic* mechanic) const {
  if (const auto* event = As<BoardEvent>(&object)) return AddScoreForEvent(*event);
  if (const auto* clear = As<ElementClear>(&object)) {
    const bool isDelivery = As<OrderDeliveryMechanic>(mechanic);
    // A delivered element earns its delivery score on top of its normal clear score.
    return (isDelivery ? AddScoreForDelivery(*clear) : 0) + AddScoreForClear(*clear);
  }
  if (const auto* booster = As<Booster>(&object)) return AddScoreForBooster(*booster);
  // IScoredObject is not derived from RuleObject, hence the dynamic_cast across to it.
  if (const auto* scored = dynamic_cast<const IScoredObject*>(&object))
    return scored->CalculateScore(*_rules);
  return 0;
}

int KQScoreModule::AddScoreForEvent(const BoardEvent& event) const {
  if (const auto* match = As<MatchEvent>(&event)) return AddScoreForMatch(*match);
  if (const auto* combo = As<ComboSwapEvent>(&event)) return AddScoreForCombo(*combo);
  return 0;
}

int KQScoreModule::AddScoreForMatch(const MatchEvent& match) const {
  const int size = static_cast<int>(match.Elements.size());
  // The added 1 makes the starting size itself count. With the default start of 4, three pieces
  // give 0 further pieces, four give 1 and five give 2.
  const int further = std::max(0, size - _rules->WhenToStartAdditionalIncreasesInMatch + 1);
  // With the default rules, five pieces at combo number 3 score (50 + 2 * 50) * 3 = 450. From
  // combo number 12 on, the multiplier no longer grows.
  return (_rules->DefaultScoreForMatch + further * _rules->IncreasePerAdditionElementInMatch) *
         std::min(_rules->MaxComboMultiplier, match.MatchComboNumber);
}

int KQScoreModule::AddScoreForCombo(const ComboSwapEvent& combo) const {
  // Both powerups must have the marker interface, as WholeColorPowerup does; one alone earns the
  // basic combo score.
  const bool isFullClear = dynamic_cast<const IComboMultiplierEffect*>(combo.ControllingPowerup.get()) &&
                           dynamic_cast<const IComboMultiplierEffect*>(combo.SecondaryPowerup.get());
  return isFullClear ? _rules->ScoreForFullClearCombo : _rules->ScoreForBasicCombo;
}

int KQScoreModule::AddScoreForClear(const ElementClear& clear) const {
  // Follows the chain of causes from the clear to its hit, and from the hit to the match behind
  // it. Matchable pieces cleared by other hits still score.
  const auto* hit = As<HitEvent>(clear.OriginEvent.get());
  // The score of a match already includes its pieces.
  if (hit && hit->HitType == HitType::Through && clear.PreviousCellElement->HasTag<MatchableTag>() &&
      As<MatchEvent>(clear.OriginEvent->GetOriginEvent().get())) {
    return 0;
  }
  return _rules->GetClearScoreForElement(*clear.PreviousCellElement);
}

int KQScoreModule::AddScoreForDelivery(const ElementClear& clear) const {
  const CellElement& delivered = *clear.PreviousCellElement;
  // The callback is optional. Without it, or when it returns false, the score is looked up by
  // element.
  if (IsNormalDeliveryInSpecialMode && IsNormalDeliveryInSpecialMode(delivered)) {
    return _rules->ScoreForNormalDeliveriesInSpecialMode;
  }
  return _rules->GetDeliveryScoreForElement(delivered);
}

int KQScoreModule::AddScoreForBooster(const Booster& booster) const {
  // Other kinds of boosters earn nothing.
  return As<LineClearBooster>(&booster) || As<TilePopBooster>(&booster) ? _rules->ScorePerBooster : 0;
}
