/*
 * Pairs a profile, which describes the contained element as data, with the extension that holds
 * the live one. Importing turns the nested profile into an element and exporting does the reverse.
 */
#pragma once

#include <memory>

#include "level/engine/board/BoardProfile.h"
#include "level/engine/board/CellElement.h"

class ContainedElementExtensionProfile : public CellElementExtensionProfile {
 public:
  KIND(ContainedElementExtensionProfile, CellElementExtensionProfile)
  std::shared_ptr<CellElementExtensionProfile> Make() const override {
    return std::make_shared<ContainedElementExtensionProfile>();
  }
  void Describe(Fields& fields) override;

  // Null when nothing is contained.
  std::shared_ptr<CellElementProfile> InsideProfile;
};

/// Holds another element inside its element.
class ContainedElementExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(ContainedElementExtension, CellElementExtension)
  ContainedElementExtension() { AppendId("element-contained"); }
  std::unique_ptr<CellElementExtension> Copy() const override;
  void DoSpawn(BoardCommunicator& board) override;
  // The pointers don't own the element. They last only while InsideElement holds it.
  std::vector<CellElement*> GetContainedElements() const override;
  void ImportProfile(const CellElementExtensionProfile& profile, IElementCreator& creator) override;
  std::shared_ptr<CellElementExtensionProfile> ExportProfile() const override;

  // May be null. Copying the extension copies this element too, so two holders don't share one.
  CellElementPtr InsideElement;
};
