/*
 * Charges a coloured element with hits and fires a colour clear once the charge is complete. The
 * counter runs downwards in the layer extension, from the required number to zero.
 * CanReactToMechanicEvent filters events and remembers hit origins, then ReactToMechanicEvent
 * applies the starting charge, counts a hit, fires or ends the turn. Firing waits for a
 * PostResponseEvent, so the last hit only makes the element ready. DidFire and _seenEvents carry
 * state between events and are reset at the end of the turn.
 */
#include "level/rules/obstacles/ColorEnergizer.h"

#include <algorithm>

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/elements/LayeredElementExtension.h"
#include "level/match3/elements/MatchAssociationExtension.h"
#include "level/match3/elements/RoutingElement.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/lifecycle/EndTurnEvent.h"
#include "level/match3/lifecycle/SinglePostEventsOnBoardMechanic.h"
#include "level/rules/obstacles/ObstacleConfigurations.h"
#include "level/rules/obstacles/ObstaclePackages.h"
#include "level/rules/powerups/ColorClearEffect.h"

void ColorEnergizerProfile::Describe(Fields& fields) {
  CellElementProfile::Describe(fields);
  fields("StartingFill", StartingFill);
}

CellElementPtr ColorEnergizer::Copy() const {
  CellElementPtr copy = MatchThreeElement::Copy();
  auto& energizer = static_cast<ColorEnergizer&>(*copy);
  energizer.NumberOfHitsRequired = NumberOfHitsRequired;
  energizer.StartingFill = StartingFill;
  // The copy shares the event objects, so an origin already counted here is not counted again by
  // the copy.
  energizer._seenEvents = _seenEvents;
  return copy;
}

// Makes the product of colours and configured hit numbers: three colours with the options 5 and 8
// give six variants. Without configured options the result is empty.
std::vector<CellElementPtr> ColorEnergizer::BuildAllPossibleVariants() const {
  std::vector<CellElementPtr> variants;
  for (const std::string& color : GetExtension<MatchAssociationExtension>()->ValidMatchIdentifiers()) {
    for (const int hits : _selectionConfiguration) {
      auto& variant = static_cast<ColorEnergizer&>(*variants.emplace_back(Copy()));
      variant.GetExtension<MatchAssociationExtension>()->ChangeMatchIdentifierTo(color);
      variant.SetRequiredHits(hits);
      variant.RebuildVariantIds();
    }
  }
  return variants;
}

std::shared_ptr<CellElementProfile> ColorEnergizer::ExportProfile() const {
  std::shared_ptr<CellElementProfile> profile = MatchThreeElement::ExportProfile();
  auto& energizer = static_cast<ColorEnergizerProfile&>(*profile);
  energizer.StartingFill = StartingFill;
  energizer.NumberOfHitsRequired = NumberOfHitsRequired;
  return profile;
}

void ColorEnergizer::ImportProfile(const CellElementProfile& profile, IElementCreator& creator) {
  MatchThreeElement::ImportProfile(profile, creator);
  if (const auto* energizer = As<ColorEnergizerProfile>(&profile)) {
    StartingFill = energizer->StartingFill;
    NumberOfHitsRequired = energizer->NumberOfHitsRequired;
  }
  // Without a required number in the profile, the layer count takes its place: 5 layers mean 5
  // hits, and Max becomes 6. A profile exported during play already carries the number, and its
  // smaller remaining count must not be mistaken for it.
  if (NumberOfHitsRequired == 0) SetRequiredHits(HitsLeft());
}

void ColorEnergizer::LoadAllData() {
  AddExtension<MultiCellExtension>()->ExampleRoutingElement = std::make_shared<PhysicalRoutingElement>();
  AddExtension<LayeredElementExtension>();
  AddExtension<MatchAssociationExtension>();
}

void ColorEnergizer::LoadConfig(const ElementConfiguration& config) {
  MatchThreeElement::LoadConfig(config);
  if (const auto selection = config.GetConfig<LayeredSelectionConfiguration>())
    _selectionConfiguration = selection->Options;
}

bool ColorEnergizer::CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                                             LevelSequence*) {
  if (As<PreGameEvent>(&boardEvent) || As<EndTurnEvent>(&boardEvent)) return true;
  const bool isHit = As<HitEvent>(&boardEvent) != nullptr;
  // Asking has a side effect: the origin is recorded here, before the checks below, so a second
  // question about a hit with the same origin gets false. Hits without an origin are not filtered
  // this way.
  if (isHit && boardEvent.OriginEvent) {
    if (std::ranges::find(_seenEvents, boardEvent.OriginEvent) != _seenEvents.end()) return false;
    _seenEvents.push_back(boardEvent.OriginEvent);
  }
  if (DidFire || !ParentCell || ParentCell->IsBlockingTagForElement<ClearableTag>(*this)) return false;
  if (isHit) return true;
  // A full energizer holds its charge once the goals have been completed.
  return As<PostResponseEvent>(&boardEvent) && HitsLeft() < 1 &&
         !comm.GetCommunicator<ScoreCommunicator>()->HaveGoalsBeenCompleted();
}

void ColorEnergizer::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                          LevelCommunicationAccessor& comm, LevelSequence* seq) {
  if (As<PreGameEvent>(boardEvent.get())) {
    if (StartingFill < 1) return;
    // With 5 hits required, a fill of 2 leaves 3. A fill of 7 is clamped to 0, and the element is
    // ready from the start.
    HitsLeft() = std::max(0, GetNumberOfHitsForRelease() - StartingFill);
    RebuildVariantIds();
    SendUpdate("", boardEvent->UniquePackageContainerId, *seq);
  } else if (As<EndTurnEvent>(boardEvent.get())) {
    DidFire = false;
    _seenEvents.clear();
  } else if (As<HitEvent>(boardEvent.get())) {
    Hit(*boardEvent, *seq);
  } else {
    Energize(boardEvent, comm, *seq);
    DidFire = true;
    _seenEvents.clear();
  }
}

void ColorEnergizer::Hit(const BoardEvent& hit, LevelSequence& seq) {
  // Surplus hits are dropped while the element waits to fire, so the decrement can't take the
  // count below zero.
  if (HitsLeft() < 1) return;
  --HitsLeft();
  RebuildVariantIds();
  SendUpdate("clear", hit.UniquePackageContainerId, seq);
}

void ColorEnergizer::Energize(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                              LevelSequence& seq) {
  LaunchableItemInformation info;
  // The id of the activation package becomes the parent of the launch and of the reset, which ties
  // both to it.
  info.ParentContainerUniqueId = seq.SendPackage(std::make_shared<ActivateCellElementUpdate>(UniqueId),
                                                 boardEvent->UniquePackageContainerId);
  info.Launchable = std::static_pointer_cast<ColorEnergizer>(shared_from_this());
  info.LaunchedLocation = ParentCell;
  info.OriginEvent = boardEvent;
  DoLaunchEffect(info, &seq, comm);
  ResetLayers(info.ParentContainerUniqueId, seq);
}

void ColorEnergizer::DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                                    LevelCommunicationAccessor& comm) {
  std::make_shared<ColorClearEffect>()->DoLaunchEffect(
      GetExtension<MatchAssociationExtension>()->MatchIdentifier, launchInfo, *seq, comm);
}

void ColorEnergizer::SetRequiredHits(int hits) {
  NumberOfHitsRequired = hits;
  GetExtension<LayeredElementExtension>()->Max = GetNumberOfHitsForRelease() + 1;
  HitsLeft() = GetNumberOfHitsForRelease();
}

// Returns a reference into the extension, so callers write the count through it, even from a const
// element. LoadAllData must have added the extension.
int& ColorEnergizer::HitsLeft() const {
  return GetExtension<LayeredElementExtension>()->AmountOfLayers;
}

void ColorEnergizer::SendUpdate(const std::string& updateType, const std::string& parentId,
                                LevelSequence& seq) const {
  if (!ParentCell) return;
  auto package = std::make_shared<TransformElementUpdatePackage>(*this, *this, ParentCell->GetPosition());
  package->IsALayerChange = true;
  package->ReferencePrefixId = updateType;
  seq.SendPackage(std::move(package), parentId);
}

void ColorEnergizer::ResetLayers(const std::string& parentId, LevelSequence& seq) {
  HitsLeft() = GetNumberOfHitsForRelease();
  RebuildVariantIds();
  SendUpdate("reset", parentId, seq);
}
