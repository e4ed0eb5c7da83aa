#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/BoardElement.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/match3/cascade/ElementGenerationRules.h"

/// Limits for a set of elements: how many may be generated, and how many should be on the board. 0: no limit.
struct DropElementConfiguration {
  void Describe(Fields& fields);

  int ScreenMin = 0;
  int ScreenMax = 0;
  int AbsoluteMax = 0;
  /// Minimum probability of each of these elements, from 0 to 1, while fewer than `ScreenMin` are on the
  /// board and `AbsoluteMax` isn't reached.
  float OverridePercentageWhenUnderScreenMin = 0;
};

struct DropElement {
  ::ElementSet ElementSet;
  DropElementConfiguration Configuration;
};

class DropElementProfile : public Describable {
 public:
  void Describe(Fields& fields) override;

  std::string ElementSetKey;
  DropElementConfiguration Configuration;
};

class DropLimiterControllerProfile : public BoardElementProfile {
 public:
  KIND(DropLimiterControllerProfile, BoardElementProfile)
  void Describe(Fields& fields) override;

  std::vector<DropElementProfile> Profiles;
};

/// Keeps the number of certain elements within limits by adjusting the generators' probabilities.
class DropLimiterController : public BoardElement {
 public:
  BOARD_ELEMENT(DropLimiterController, BoardElement)
  DropLimiterController() { AppendId("drop-limiter-controller"); }
  /// The copy starts with zero counts.
  std::shared_ptr<BoardElement> Copy() const override;
  void ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) override;
  std::shared_ptr<BoardElementProfile> MakeProfile() const override {
    return std::make_shared<DropLimiterControllerProfile>();
  }
  std::shared_ptr<BoardElementProfile> ExportProfile() const override;

  /// Adjusted probabilities that enforce the limits. Empty if every option is within its limits, or if all
  /// have reached their maximum.
  ZeroBasedWeightCalculationResults DetermineOverridingCalculationsOnGenerator(
      const BoardCommunicator& board, const ElementGenerationRules& rules) const;
  void ReportGenerationOfElement(const CellElement& element);
  static int GetCountOnBoard(const BoardCommunicator& board, const ElementSet& set);
  static const std::string& GetDefaultKey();

  std::vector<DropElement> Elements;

 private:
  enum class Limit { Kept, Over, UnderScreenMin };
  Limit CheckLimit(const BoardCommunicator& board, size_t index) const;

  /// Number of generated elements for each entry of `Elements` in this play.
  std::vector<int> _generationNumbersPerElement;
};
