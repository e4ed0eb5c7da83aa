/*
 * Fills gaps during a cascade with placeholders and decides on the real pieces once the cascade is
 * over. GenerateElement records each placeholder with its generation step in the results of a
 * tick, the Add methods gather these records for the whole cascade, and DoPostSteps has
 * DynamicDifficultyWorker choose the pieces together.
 */
#include "level/rules/difficulty/CascadeDynamicExtension.h"

#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/rules/difficulty/DynamicDifficultyWorker.h"

static void Merge(CascadeDynamicExtension::BlankSteps& into,
                  const CascadeDynamicExtension::BlankSteps& blanks) {
  for (const auto& [blank, step] : blanks) into.Add(blank, step);
}

void CascadeDynamicExtension::DynamicInnerResults::Add(const InnerResults& other) {
  InnerResults::Add(other);
  // Results of another type carry no placeholders, so just their base part is merged.
  if (const auto* dynamic = As<DynamicInnerResults>(&other)) Merge(Blanks, dynamic->Blanks);
}

void CascadeDynamicExtension::DynamicResults::Add(const InnerResults& tick) {
  Results::Add(tick);
  if (const auto* dynamic = As<DynamicInnerResults>(&tick)) MergeBlanks(dynamic->Blanks);
}

void CascadeDynamicExtension::DynamicResults::Add(const Results& other) {
  Results::Add(other);
  if (const auto* dynamic = As<DynamicResults>(&other)) MergeBlanks(dynamic->Blanks);
}

void CascadeDynamicExtension::DynamicResults::MergeBlanks(const BlankSteps& blanks) {
  Merge(Blanks, blanks);
}

CascadeDynamicExtension::CascadeDynamicExtension() {
  AddRequiredWorker<DynamicDifficultyWorker>();
}

std::shared_ptr<GenerationStep> CascadeDynamicExtension::GenerateElement(InnerResults& inner,
                                                                         CascadingElementGenerator& generator,
                                                                         const GenerationInformation&) {
  auto* results = As<DynamicInnerResults>(&inner);
  if (!results) return nullptr;
  const auto blank = GetCommunicator<MatchThreeBoardCommunicator>()->Layout().Make<BlankDynamicElement>();
  if (!blank) return nullptr;
  // The placeholder can move away from the generator, which is still needed later to create the
  // real piece.
  blank->LinkedGenerator = &generator;
  generator.ParentCell->AddElement(blank);
  blank->MovementTick = CascadeAccessor->GetMovementTick();
  auto step = CascadeAccessor->MakeGenerationStep(*blank, *generator.ParentCell);
  results->Steps.push_back(step);
  // Steps and Blanks share the same step object. DoPostSteps relies on this to fill in the real
  // piece afterwards.
  results->Blanks.Set(blank, step);
  return step;
}

void CascadeDynamicExtension::DoPostSteps(Results& results) {
  const auto* dynamic = As<DynamicResults>(&results);
  if (!dynamic || dynamic->Blanks.empty()) return;
  const auto decided = GetWorker<DynamicDifficultyWorker>()->Run(
      dynamic->Blanks.Keys(), *CascadeAccessor->BuildGenerationInformation(),
      *CascadeAccessor->GetAssociatedSequence());
  // Placeholders for which the worker found no piece are missing here and stay on the board.
  for (const auto& [blank, element] : decided) {
    Cell* cell = blank->ParentCell;
    if (!cell) continue;
    element->MovementTick = blank->MovementTick;
    // The steps of the cascade refer to the placeholder's id.
    element->UniqueId = blank->UniqueId;
    // The maps still own the placeholder, so it outlives its removal from the cell.
    cell->RemoveElement(blank.get());
    cell->AddElement(element);
    // Writes through the shared pointer, so the step recorded during the cascade now describes the
    // real piece.
    dynamic->Blanks.At(blank)->Element = element->ExportProfile();
  }
}
