/*
 * Turns the cascade towards the latest push and limits refilling to the side opposite to it.
 * `DoPreSteps` fetches the direction and passes new directions to the mechanic, and the same
 * `Gravity` reaches the generators through the generation information.
 */
#include "level/match3/cascade/CascadePushExtension.h"

#include <algorithm>

#include "level/match3/board/MatchThreeBoardCommunicator.h"

void CascadePushExtension::DoPreSteps() {
  ApplyNewGravity(GetCommunicator<PushCommunicator>()->LatestGravityDirection);
}

void CascadePushExtension::ApplyNewGravity(int direction) {
  if (direction < 0) return;
  Gravity = direction;
  const ICellRelationships& relations = GetCommunicator<MatchThreeBoardCommunicator>()->CellRelationships();
  // Gravity is the only drop direction, and its neighbouring directions become the slides.
  // `ReplaceDirectionsAction` must be set by then, which happens when the mechanic installs the
  // extension.
  ReplaceDirectionsAction({{Gravity}, relations.GetNeighboringDirections(Gravity)});
}

std::shared_ptr<GenerationInformation> CascadePushExtension::BuildGenerationInformation() const {
  auto info = std::make_shared<PushGenerationInformation>();
  info->Data = GetCommunicator<MatchThreeBoardCommunicator>();
  info->Gravity = Gravity;
  return info;
}

void PushElementProfile::Describe(Fields& fields) {
  CellElementProfile::Describe(fields);
  fields("AllowedGravityDirections", AllowedGravityDirections);
}

CellElementPtr PushCascadingElementGenerator::Copy() const {
  CellElementPtr copy = CascadingElementGenerator::Copy();
  static_cast<PushCascadingElementGenerator&>(*copy).AllowedGravityDirections = AllowedGravityDirections;
  return copy;
}

std::shared_ptr<CellElementProfile> PushCascadingElementGenerator::ExportProfile() const {
  std::shared_ptr<CellElementProfile> profile = CascadingElementGenerator::ExportProfile();
  // The cast is unchecked and relies on the base export returning the type that `MakeProfile`
  // creates.
  static_cast<PushElementProfile&>(*profile).AllowedGravityDirections = AllowedGravityDirections;
  return profile;
}

void PushCascadingElementGenerator::ImportProfile(const CellElementProfile& profile,
                                                  IElementCreator& creator) {
  CascadingElementGenerator::ImportProfile(profile, creator);
  // A profile of another kind leaves the list unchanged.
  if (const auto* stored = As<PushElementProfile>(&profile)) {
    AllowedGravityDirections = stored->AllowedGravityDirections;
  }
}

bool PushCascadingElementGenerator::CanGenerateElement(const GenerationInformation& info) const {
  const auto* push = As<PushGenerationInformation>(&info);
  if (!push) return false;
  const ICellRelationships& relations = info.Data->CellRelationships();
  // The list is compared with the side of entry, not with gravity itself. With gravity down, a
  // list holding only "up" lets the generator work, and one holding only "down" does not.
  const int from = relations.GetOpposingDirection(push->Gravity);
  if (!AllowedGravityDirections.empty()) {
    return std::find(AllowedGravityDirections.begin(), AllowedGravityDirections.end(), from) !=
           AllowedGravityDirections.end();
  }
  return !relations.GetNeighborFromDirection(*ParentCell, from);
}
