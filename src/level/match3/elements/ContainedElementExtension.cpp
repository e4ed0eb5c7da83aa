/*
 * Keeps an optional element inside another one and carries it along: made from a nested profile,
 * copied and spawned with its holder, and exported again. An empty holder is valid, so each step
 * checks for null first.
 */
#include "level/match3/elements/ContainedElementExtension.h"

#include "level/engine/board/IElementCreator.h"

void ContainedElementExtensionProfile::Describe(Fields& fields) {
  CellElementExtensionProfile::Describe(fields);
  fields("InsideProfile", InsideProfile);
}

std::unique_ptr<CellElementExtension> ContainedElementExtension::Copy() const {
  auto copy = std::make_unique<ContainedElementExtension>();
  if (InsideElement) copy->InsideElement = InsideElement->Copy();
  return copy;
}

void ContainedElementExtension::DoSpawn(BoardCommunicator& board) {
  // The returned element replaces the held one, so raw pointers handed out by GetContainedElements
  // before the spawn may no longer be valid.
  if (InsideElement) InsideElement = InsideElement->DoSpawn(board);
}

std::vector<CellElement*> ContainedElementExtension::GetContainedElements() const {
  if (!InsideElement) return {};
  return {InsideElement.get()};
}

void ContainedElementExtension::ImportProfile(const CellElementExtensionProfile& profile,
                                              IElementCreator& creator) {
  const auto* contained = As<ContainedElementExtensionProfile>(&profile);
  // A profile of another type, or one without an inner profile, leaves InsideElement as it was.
  if (contained && contained->InsideProfile) InsideElement = creator.Make(*contained->InsideProfile);
}

std::shared_ptr<CellElementExtensionProfile> ContainedElementExtension::ExportProfile() const {
  auto profile = std::make_shared<ContainedElementExtensionProfile>();
  profile->ClassId = ExtensionId;
  if (InsideElement) profile->InsideProfile = InsideElement->ExportProfile();
  return profile;
}
