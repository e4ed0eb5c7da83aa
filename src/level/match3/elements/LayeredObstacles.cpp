/*
 * Defines obstacles that share the layered reaction and differ in their ids, board layers and
 * tags. Ability tags state what the obstacle itself can do, while blocking tags deny that ability
 * to elements below it.
 */
#include "level/match3/elements/LayeredObstacles.h"

#include "level/match3/elements/LayeredElementExtension.h"
#include "level/match3/hits/HitEvent.h"

void Rock::LoadAllData() {
  AddAbilityTag<ClearableTag>();
  AddBlockingTag<CascadableTag>();
  AddBlockingTag<MatchableTag>();
  AddBlockingTag<ClearableTag>();
  AddExtension<LayeredElementExtension>();
}

MovableRock::MovableRock() {
  // Rock's constructor has already appended its own id, so the id is set afresh first.
  ElementId = "element_cell";
  AppendId("movable-rock");
}

void MovableRock::LoadAllData() {
  Rock::LoadAllData();
  AddAbilityTag<CascadableTag>();
  AddAbilityTag<TouchableTag>();
}

EncaseObstacle::EncaseObstacle() {
  AppendId("encase");
  SetLayer<OverlayLayer>();
}

void EncaseObstacle::LoadAllData() {
  AddAbilityTag<ClearableTag>();
  AddBlockingTag<CascadableTag>();
  AddBlockingTag<MatchableTag>();
  // Rock doesn't block this one. Here it keeps the covered piece from being swapped.
  AddBlockingTag<TouchableTag>();
  AddBlockingTag<ClearableTag>();
  AddExtension<LayeredElementExtension>();
}

void EncaseObstacle::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                          LevelCommunicationAccessor& comm, LevelSequence* seq) {
  // CanReactToMechanicEvent already demands a hit, so this check matters only to callers that skip
  // it.
  if (As<HitEvent>(boardEvent.get())) LayeredElement::ReactToMechanicEvent(boardEvent, comm, seq);
}

UnderlayCollectable::UnderlayCollectable() {
  AppendId("underlay-collectable");
  SetLayer<UnderlayLayer>();
}

void UnderlayCollectable::LoadAllData() {
  // No blocking tags, so the pieces above are unaffected.
  AddAbilityTag<ClearableTag>();
  AddExtension<LayeredElementExtension>();
}
