#pragma once

#include <map>

#include "level/PlayLevel.h"
#include "level/TextBoard.h"
#include "level/engine/session/ScorePackage.h"
#include "level/match3/cascade/GeneratorController.h"
#include "level/match3/input/SwapLevelValidationWorker.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/match3/stages/CustomerUpdatePackage.h"
#include "level/match3/stages/OrderModule.h"
#include "level/rules/modes/MakeLevelSession.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/rules/session/KQSessionProfile.h"

/// The board described by the text. A colour is written as its first letter.
inline std::shared_ptr<MatchThreeBoardProfile> MakeModeBoard(const std::vector<std::string>& rows) {
  const std::map<std::string, std::string> colours = {{"R", "RED"}, {"B", "BLU"}, {"G", "GRN"},
                                                      {"P", "PRP"}, {"Y", "YLW"}, {"O", "ORG"}};
  auto board = MakeTextBoardProfile(rows);
  for (const auto& cell : board->Cells) {
    for (const auto& element : cell->ElementExports) {
      const AnyValue* letter = element->VariantObjects.Find("match");
      if (letter) element->VariantObjects.Set("match", colours.at(*letter->As<std::string>()));
    }
  }
  return board;
}

/// Adds an element to a cell of the board's profile; row 0 is the bottom row.
inline void AddToCell(BoardProfile& board, CellPosition position, const std::string& classId,
                      const VariantMap& variants = {}) {
  auto element = std::make_shared<CellElementProfile>();
  element->ClassId = classId;
  element->VariantObjects = variants;
  for (const auto& cell : board.Cells) {
    if (cell->Position && *cell->Position == position) cell->ElementExports.push_back(element);
  }
}

/// Adds generators for pieces of all colours in the top row.
inline void AddRefill(BoardProfile& board, int columns) {
  auto controller = std::make_shared<GeneratorControllerProfile>();
  controller->ClassId = GeneratorController().ElementId;
  controller->ShortUniqueId = "default";
  for (const char* colour : {"RED", "BLU", "GRN", "PRP", "YLW", "ORG"}) {
    GenerationSetProfile& option = controller->WeightedOptions[colour];
    option.Profile = std::make_shared<CellElementProfile>();
    option.Profile->ClassId = "element_cell_tile";
    option.Profile->VariantObjects.Set("match", std::string(colour));
  }
  board.BoardElements.push_back(std::move(controller));
  const int top = static_cast<int>(board.Cells.size()) / columns - 1;
  for (int column = 0; column < columns; ++column)
    AddToCell(board, {top, column}, "element_cell_cascade-generator");
}

/// Level data in which each customer orders one set of elements and has the same name as that set.
inline std::shared_ptr<KQRequiredLevelDataProfile> MakePresets(
    const std::vector<std::pair<std::string, std::string>>& orderKeysByCustomer) {
  auto data = std::make_shared<KQRequiredLevelDataProfile>();
  for (const auto& [customer, key] : orderKeysByCustomer) {
    data->ElementPresets.AddPreset(customer, ElementSet::MakeFromKey(key));
    auto preset = std::make_shared<CustomerPreset>();
    preset->ElementName = customer;
    data->CustomerPresets.AddCustomerPreset(customer, preset);
  }
  return data;
}

/// A play of a level of any mode.
class ModeLevel : public PlayLevel {
 public:
  ModeLevel(const std::shared_ptr<const KQSessionProfile>& profile,
            const std::shared_ptr<const KQRequiredLevelDataProfile>& data,
            const KQLevelAdditions& additions = {})
      : PlayLevel(MakeLevelSession(*profile, std::make_shared<KQLevelAdditions>(additions), 1)) {
    Load(nullptr, profile, data);
    Start();
  }

  /// Makes any valid swap.
  void PlayAnyMove() {
    const auto moves = Session->GetWorker<SwapLevelValidationWorker>()->GetAllPossibleMoves({}, true);
    const auto& swapped = moves.at(0).SwappedElements;
    Swap(swapped[0]->ParentCell->GetPosition(), swapped[1]->ParentCell->GetPosition());
  }
  OrderModule& Orders() { return *Session->GetCommunicator<StageCommunicator>()->GetModuleAs<OrderModule>(); }
};

/// Swapping (1, 2) and (0, 2) makes a red match in the lower left corner. No other match follows.
inline const std::vector<std::string> OneRedMatch = {"GPYGPY",  //
                                                     "YGRYGP",  //
                                                     "RRPGYG"};
