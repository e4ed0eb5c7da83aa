/*
 * Launches an effect on the whole board in one of two ways. Both first determine the controlling
 * powerup and its partner from the origin event. The plain variant then hits every cell, while the
 * mega match repaints the matchable pieces, hits them and finally hits what lies beside them.
 */
#include "level/rules/powerups/DestroyAllEffect.h"

#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/rules/powerups/ColorChangerPowerup.h"
#include "level/rules/powerups/EffectReport.h"

namespace {

/// Rainbow changers and colour clears have no colour; the changer can choose one.
std::string ChooseColor(Powerup& powerup, CellElement& secondary) {
  // The powerup's own colour comes first, then its partner's, and then the choice of a changer.
  // The empty argument lets a rainbow changer draw a colour itself.
  std::string color = GetColor(&powerup);
  if (color.empty()) color = GetColor(&secondary);
  for (CellElement* element : {static_cast<CellElement*>(&powerup), &secondary}) {
    auto* changer = As<ColorChangerPowerup>(element);
    if (color.empty() && changer) color = changer->GetColorToSpread("");
  }
  return color;
}

}  // namespace

std::pair<Powerup*, CellElement*> DestroyAllEffect::GetControllingElements(const BoardEvent* originEvent,
                                                                           CellElement* callingElement) {
  if (const auto* combo = As<ComboSwapEvent>(originEvent)) {
    return {combo->ControllingPowerup.get(), combo->SecondaryPowerup.get()};
  }
  if (const auto* swap = As<PowerSwapEvent>(originEvent)) {
    CellElement* touched = swap->TouchedElement ? swap->TouchedElement->Element : nullptr;
    CellElement* other = swap->SecondaryElement ? swap->SecondaryElement->Element : nullptr;
    // If both swapped pieces are powerups, the touched one takes control. If neither is, the pair
    // is null and the launch does nothing.
    if (auto* powerup = As<Powerup>(touched)) return {powerup, other};
    if (auto* powerup = As<Powerup>(other)) return {powerup, touched};
    return {};
  }
  return {As<Powerup>(callingElement), nullptr};
}

void DestroyAllEffect::DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                                      LevelCommunicationAccessor& comm, CellElement* callingElement) {
  const auto [powerup, secondary] = GetControllingElements(launchInfo.OriginEvent.get(), callingElement);
  // The mega match needs a partner, as its colour may come from there; the plain variant works
  // without one.
  if (!powerup || (_shouldDoMegaMatch && !secondary)) return;
  EffectReport report(launchInfo, *seq, comm, powerup, secondary);
  if (_shouldDoMegaMatch) return DoMegaMatchEffect(report, *powerup, *secondary);

  const std::vector<Cell*>& cells = report.Board.Layout().GetAllCells();
  for (const Cell* cell : cells) {
    auto* other = As<Powerup>(cell->GetElementOnLayer<MainLayer>());
    // Cuts a powerup with several launches, such as a double burst with 2, down to 1. One under a
    // blocker such as a lock keeps its count. The loop ends before the first hit, so no powerup is
    // hit with its old count.
    if (other && !cell->IsBlockingTagForElement<ClearableTag>(*other)) other->NumberOfLaunchesLeft = 1;
  }
  report.SendLaunch(std::make_shared<LightningEffectPackage>(), &cells);
  const CellElementPtr hitBy = powerup->shared_from_this();
  for (Cell* cell : cells) {
    // Each cell gets its own plain event, so the hits neither share an origin nor pass on the one
    // that started the launch.
    report.Origin = std::make_shared<BoardEvent>();
    report.Hit(*cell, hitBy, report.SendCell(*cell));
  }
}

void DestroyAllEffect::DoMegaMatchEffect(EffectReport& report, Powerup& powerup, CellElement& secondary) {
  const std::string color = ChooseColor(powerup, secondary);
  // The list is complete before the first repaint or hit, so changes made by the effect don't
  // alter which pieces it covers.
  std::vector<Cell*> repainted;
  for (Cell* cell : report.Board.Layout().GetAllCells()) {
    if (cell->HasActiveTag<MatchableTag>()) repainted.push_back(cell);
  }
  auto package = std::make_shared<SplatEffectPackage>();
  package->Color = color;
  report.SendLaunch(std::move(package), repainted.empty() ? nullptr : &repainted);

  const CellElementPtr hitBy = powerup.shared_from_this();
  std::string lastId = report.LaunchId();
  for (Cell* cell : repainted) {
    CellElement& element = *cell->GetActiveTag<MatchableTag>()->Element;
    if (auto* other = As<Powerup>(&element)) other->NumberOfLaunchesLeft = 1;
    Repaint(element, color);
    // Each hit refers to the transform package of its own cell. After the loop, lastId names the
    // last of these, and the hits on the neighbours are attached to it.
    lastId = report.Send(std::make_shared<GlowingTransformElement>(element, element, cell->GetPosition()),
                         report.SendCell(*cell, color));
    report.Hit(*cell, hitBy, lastId);
  }
  std::vector<Cell*> alreadyHit;
  report.HitBeside(repainted, hitBy, lastId, alreadyHit);
}
