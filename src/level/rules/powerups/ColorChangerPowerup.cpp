/*
 * Recolours pieces instead of removing them: a launch picks the colour to spread and the colours
 * to replace, collects the matching cells and reports each change. The rainbow variant hands its
 * launch to DestroyAllEffect, which can ask back for a colour through GetColorToSpread. That
 * colour may be drawn from the generator rules, so Link has to fetch them before the launch.
 */
#include "level/rules/powerups/ColorChangerPowerup.h"

#include "framework/core/SharedKind.h"
#include "level/engine/board/BoardLayout.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/cascade/GeneratorController.h"
#include "level/rules/powerups/DestroyAllEffect.h"
#include "level/rules/powerups/EffectReport.h"

void ColorChangerPowerup::DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                                         LevelCommunicationAccessor& comm) {
  EffectReport report(launchInfo, *seq, comm, this);
  const std::string relevant = static_cast<AreaEvent&>(*launchInfo.OriginEvent).GetRelevantMatchIdentifier();
  const std::string spread = GetColorToSpread(relevant);
  std::vector<std::string> colors = GetColorsToEliminate(report.Board, relevant, spread);
  // Pieces that already have the spread colour need no change: from {red, blue} with blue to
  // spread, only red remains.
  std::erase(colors, spread);
  const std::vector<Cell*> affected = report.Board.FindMatchableCellsOfColors(colors);
  // With nothing to repaint, no launch package is sent and the launch cell isn't hit.
  if (affected.empty()) return;

  auto package = std::make_shared<SplatEffectPackage>();
  package->Color = spread;
  report.SendLaunch(std::move(package), &affected);
  report.Hit(report.LaunchCell(), shared_from_this(), report.ParentId());
  for (const Cell* cell : affected) {
    CellElement* element = cell->GetElementWithTag<MatchableTag>();
    // The cells were collected before the launch cell was hit, so the piece is looked up again,
    // and a cell without one is skipped.
    if (!element) continue;
    // The piece is recoloured in place, which is why the package below gets the same element
    // twice. Repainting comes first, so that the package is built from the new colour.
    Repaint(*element, spread);
    const std::string cellId = report.SendCell(*cell, spread);
    report.Send(std::make_shared<GlowingTransformElement>(*element, *element, cell->GetPosition()), cellId);
  }
}

std::string ColorChangerPowerup::GetColorToSpread(const std::string&) {
  return GetColor(this);
}

std::vector<std::string> ColorChangerPowerup::GetColorsToEliminate(const MatchThreeBoardCommunicator& board,
                                                                   const std::string& relevantColor,
                                                                   const std::string& spreadColor) const {
  // If the event's colour is red and blue is spread, red is replaced. If the event has no colour
  // or is blue too, the board's most common colour is requested instead, with blue passed along.
  if (!relevantColor.empty() && relevantColor != spreadColor) return {relevantColor};
  return {board.GetMostCommonMatchIdOnBoard(spreadColor, false, false)};
}

CellElementPtr RainbowChangerPowerup::Copy() const {
  CellElementPtr copy = ColorChangerPowerup::Copy();
  auto& changer = static_cast<RainbowChangerPowerup&>(*copy);
  // The copy shares the generator rules and keeps a colour that was already chosen, so it doesn't
  // draw a different one.
  changer._generatorRules = _generatorRules;
  changer._colorDecision = _colorDecision;
  return copy;
}

void RainbowChangerPowerup::Link() {
  ColorChangerPowerup::Link();
  if (!BoardLinker) return;
  const auto element = BoardLinker->BoardElementAccess.GetElement(GeneratorController::GetDefaultKey());
  // An element of another kind leaves the earlier rules in place. Without rules,
  // GetValidMatchColors returns an empty list.
  if (auto rules = AsShared<GeneratorController>(element)) _generatorRules = std::move(rules);
}

bool RainbowChangerPowerup::CanReactToMechanicEvent(const BoardEvent& boardEvent,
                                                    LevelCommunicationAccessor& comm, LevelSequence* seq) {
  return ColorChangerPowerup::CanReactToMechanicEvent(boardEvent, comm, seq) &&
         IsTriggeredBy(boardEvent, comm);
}

void RainbowChangerPowerup::DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                                           LevelCommunicationAccessor& comm) {
  // A swap selects the mega match; a launch with another origin hits the whole board.
  const bool isSwapped = As<SwapEvent>(launchInfo.OriginEvent.get()) != nullptr;
  DestroyAllEffect(isSwapped).DoLaunchEffect(launchInfo, seq, comm, this);
}

std::string RainbowChangerPowerup::GetColorToSpread(const std::string& otherColor) {
  // The first non-empty choice is final, so repeated calls give the same colour. If neither
  // otherColor nor the generator offers one, the decision stays empty and the next call tries
  // again.
  if (!_colorDecision.empty()) return _colorDecision;
  _colorDecision = otherColor;
  if (const auto colors = GetValidMatchColors(); _colorDecision.empty() && !colors.empty()) {
    _colorDecision = colors[static_cast<size_t>(
        LevelSessionRandomManager::RandNumber(0, static_cast<int>(colors.size())))];
  }
  return _colorDecision;
}

std::vector<std::string> RainbowChangerPowerup::GetValidMatchColors() const {
  std::vector<std::string> colors;
  if (!_generatorRules) return colors;
  for (const auto& [key, option] : _generatorRules->Weights) {
    // Options without a colour are left out. Two options of the same colour add it twice, which
    // gives it two places in the draw.
    if (std::string color = GetColor(option.Example.get()); !color.empty())
      colors.push_back(std::move(color));
  }
  return colors;
}
