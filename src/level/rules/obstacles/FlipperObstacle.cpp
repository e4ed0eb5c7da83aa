/*
 * Switches its cell between open and closed on each PostResponseEvent that finds the flipper's
 * mechanic unblocked. Closing moves the elements on higher layers into ItemsOnFlipperObstacle and
 * adds blocking tags; opening puts them back and drops the tags. PreGameEvent doesn't toggle, it
 * only empties the cell of a flipper that starts closed. A package with the profiles of the moved
 * elements reports each change.
 */
#include "level/rules/obstacles/FlipperObstacle.h"

#include "level/engine/session/LevelSequence.h"
#include "level/match3/lifecycle/EndTurnEvent.h"
#include "level/match3/lifecycle/SinglePostEventsOnBoardMechanic.h"
#include "level/rules/obstacles/UnaffectedTag.h"

void FlipperElementProfile::Describe(Fields& fields) {
  CellElementProfile::Describe(fields);
  fields("IsOpen", IsOpen);
}

void FlipperObstacleUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("FlipperObstacleId", FlipperObstacleId);
  fields("FlipperStartsEventAsFull", FlipperStartsEventAsFull);
  fields("ItemsOnFlipperObstacle", ItemsOnFlipperObstacle);
  fields("DisableAnimation", DisableAnimation);
}

FlipperObstacle::FlipperObstacle() {
  AppendId("flipper");
  SetLayer<LayoutEditLayer>();
}

std::shared_ptr<CellElementProfile> FlipperObstacle::ExportProfile() const {
  std::shared_ptr<CellElementProfile> profile = MatchThreeElement::ExportProfile();
  // The unchecked cast relies on the base export building its profile with MakeProfile, which
  // returns a FlipperElementProfile.
  static_cast<FlipperElementProfile&>(*profile).IsOpen = IsOpen;
  return profile;
}

void FlipperObstacle::ImportProfile(const CellElementProfile& profile, IElementCreator& creator) {
  MatchThreeElement::ImportProfile(profile, creator);
  if (const auto* flipper = As<FlipperElementProfile>(&profile)) IsOpen = flipper->IsOpen;
}

std::vector<CellElement*> FlipperObstacle::GetContainedElements() const {
  std::vector<CellElement*> held;
  for (const CellElementPtr& element : ItemsOnFlipperObstacle) held.push_back(element.get());
  return held;
}

bool FlipperObstacle::CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor&,
                                              LevelSequence*) {
  if (!As<PostResponseEvent>(&boardEvent) && !As<PreGameEvent>(&boardEvent)) return false;
  return ParentCell && !ParentCell->IsBlockingTagForElement<MechanicTag>(*this);
}

void FlipperObstacle::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                           LevelCommunicationAccessor&, LevelSequence* seq) {
  if (As<PreGameEvent>(boardEvent.get())) {
    // A flipper imported as closed has not taken its elements yet, so that happens here and IsOpen
    // stays false.
    if (!IsOpen) SendFlipperUpdate(RemoveCellElementsAndBlock(), *seq, true);
    return;
  }
  // The move depends on the old IsOpen and the package on the new one, so the flag changes between
  // the two calls. For example, an open flipper takes its elements, IsOpen becomes false and
  // FlipperStartsEventAsFull is sent as true.
  Profiles items = IsOpen ? RemoveCellElementsAndBlock() : AddCellElementsAndUnBlock();
  IsOpen = !IsOpen;
  SendFlipperUpdate(std::move(items), *seq, false);
}

FlipperObstacle::Profiles FlipperObstacle::RemoveCellElementsAndBlock() {
  Profiles items;
  for (CellElement* element : ParentCell->GetElements()) {
    // Elements on the flipper's own layer or below stay, and so does the flipper itself. A
    // FrostHint also stays, as it is unaffected by mechanics.
    if (element->ActiveLayerOnBoard->Order <= ActiveLayerOnBoard->Order ||
        UnaffectedTag::IsUnaffected<MechanicTag>(*element)) {
      continue;
    }
    // The vector takes over ownership, which keeps the element alive for the export that follows.
    ItemsOnFlipperObstacle.push_back(ParentCell->RemoveElement(element));
    items.push_back(element->ExportProfile());
  }
  AddBlockingTag<CascadableTag>()->DoesBlockAllLayers = true;
  AddBlockingTag<ClearableTag>()->DoesBlockAllLayers = true;
  AddBlockingTag<TouchableTag>()->DoesBlockAllLayers = true;
  return items;
}

FlipperObstacle::Profiles FlipperObstacle::AddCellElementsAndUnBlock() {
  Profiles items;
  // The exchange empties the member first, so no element is listed as contained once it is back in
  // the cell.
  for (const CellElementPtr& element : std::exchange(ItemsOnFlipperObstacle, {})) {
    ParentCell->AddElement(element);
    items.push_back(element->ExportProfile());
  }
  ClearBlockingTags();
  return items;
}

void FlipperObstacle::SendFlipperUpdate(Profiles items, LevelSequence& seq, bool disableAnimation) const {
  auto package = std::make_shared<FlipperObstacleUpdatePackage>();
  package->FlipperObstacleId = UniqueId;
  package->FlipperStartsEventAsFull = !IsOpen;
  package->ItemsOnFlipperObstacle = std::move(items);
  package->DisableAnimation = disableAnimation;
  seq.SendPackage(std::move(package), "");
}
