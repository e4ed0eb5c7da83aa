#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/BoardElement.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/match3/cascade/ElementGenerationRules.h"

/// How many elements of a set may come and should be there. 0 is no limit.
struct DropElementConfiguration {
  void Describe(Fields& fields);

  int ScreenMin = 0;
  int ScreenMax = 0;
  int AbsoluteMax = 0;
  /// The share of such elements, between 0 and 1, while fewer than `ScreenMin` are on the board.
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

/// Holds the number of certain elements, such as ingredients, within limits by what generators choose.
class DropLimiterController : public BoardElement {
 public:
  BOARD_ELEMENT(DropLimiterController, BoardElement)
  DropLimiterController() { AppendId("drop-limiter-controller"); }
  /// The copy has counted nothing yet.
  std::shared_ptr<BoardElement> Copy() const override;
  void ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) override;
  std::shared_ptr<BoardElementProfile> MakeProfile() const override {
    return std::make_shared<DropLimiterControllerProfile>();
  }
  std::shared_ptr<BoardElementProfile> ExportProfile() const override;

  /// The shares that keep the limits; empty while no limit matters to these rules.
  ZeroBasedWeightCalculationResults DetermineOverridingCalculationsOnGenerator(
      const BoardCommunicator& board, const ElementGenerationRules& rules) const;
  void ReportGenerationOfElement(const CellElement& element);
  static int GetCountOnBoard(const BoardCommunicator& board, const ElementSet& set);
  static const std::string& GetDefaultKey();

  std::vector<DropElement> Elements;

 private:
  enum class Limit { Kept, Over, UnderScreenMin };
  Limit CheckLimit(const BoardCommunicator& board, size_t index) const;

  /// How many of each of `Elements` the generators have made in this play.
  std::vector<int> _generationNumbersPerElement;
};
