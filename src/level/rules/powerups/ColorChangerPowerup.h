#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/rules/powerups/WholeColorPowerup.h"

class GeneratorController;
class MatchThreeBoardCommunicator;

/// Changes all pieces of one colour to its own colour.
class ColorChangerPowerup : public WholeColorPowerup {
 public:
  CELL_ELEMENT(ColorChangerPowerup, WholeColorPowerup)
  ColorChangerPowerup() { AppendId("color-changer"); }
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;
  bool HasColor() const override { return true; }

  /// otherColor and the returned colour may be empty.
  virtual std::string GetColorToSpread(const std::string& otherColor);
  virtual std::vector<std::string> GetColorsToEliminate(const MatchThreeBoardCommunicator& board,
                                                        const std::string& relevantColor,
                                                        const std::string& spreadColor) const;
};

/// Hits the whole board. A swap with a plain piece instead changes all pieces to one colour, and hits them
/// and their neighbours.
class RainbowChangerPowerup : public ColorChangerPowerup {
 public:
  CELL_ELEMENT(RainbowChangerPowerup, ColorChangerPowerup)
  RainbowChangerPowerup() { AppendId("pell"); }
  CellElementPtr Copy() const override;
  void Link() override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;
  bool ShouldBeMatchable() const override { return false; }
  std::string GetColorToSpread(const std::string& otherColor) override;
  std::vector<std::string> GetColorsToEliminate(const MatchThreeBoardCommunicator& board,
                                                const std::string& relevantColor,
                                                const std::string& spreadColor) const override {
    return GetValidMatchColors();
  }
  /// Colours that the level generates.
  std::vector<std::string> GetValidMatchColors() const;

 private:
  std::shared_ptr<GeneratorController> _generatorRules;
  std::string _colorDecision;
};
