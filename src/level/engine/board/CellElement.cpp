/*
 * Implements what the kinds of cell elements have in common: copying, storing and loading, linking
 * to the board, and ownership of tags and extensions. Most operations are passed on to the
 * extensions first and then to the ability tags, so each part handles its own data. Tags and
 * extensions point back to their element, which is set when they are added. Changes to the tags
 * are reported to the parent cell, because it caches tag lookups.
 */
#include "level/engine/board/CellElement.h"

#include "level/engine/board/BoardProfile.h"
#include "level/engine/board/Cell.h"

// `AllowedLayer` and `ListensToBoardEvents` aren't assigned here, so the copy has the values that
// `Make` gives it. Each tag and extension is copied too and bound to the new element, so the two
// elements share none of them.
CellElementPtr CellElement::Copy() const {
  CellElementPtr copy = Make();
  copy->UniqueId = UniqueId;
  copy->Revision = Revision;
  copy->ElementId = ElementId;
  copy->VariantIds = VariantIds;
  copy->AbilityTags.reserve(AbilityTags.size());
  for (const auto& tag : AbilityTags) copy->Bind(tag->Copy(), copy->AbilityTags);
  copy->BlockingTags.reserve(BlockingTags.size());
  for (const auto& tag : BlockingTags) copy->Bind(tag->Copy(), copy->BlockingTags);
  copy->Extensions.reserve(Extensions.size());
  for (const auto& extension : Extensions) copy->AddExtension(extension->Copy());
  copy->LastPosition = LastPosition;
  copy->ActiveLayerOnBoard = ActiveLayerOnBoard;
  // Tells `LoadTags` that the copied tags are complete; otherwise it would run `LoadAllData` and
  // add them again.
  copy->AreTagsLoaded = AreTagsLoaded;
  copy->BoardLinker = BoardLinker;
  return copy;
}

void CellElement::RebuildVariantIds() {
  // Raised on each call, even if the ids turn out the same.
  ++Revision;
  VariantIds.clear();
  for (const auto& [name, value] : ExportVariants()) VariantIds.insert(name + "_" + VariantText(value));
}

std::vector<CellElementPtr> CellElement::BuildAllPossibleVariants() const {
  return {Copy()};
}

// Extensions and ability tags write into one map, so they share one set of variant names. Blocking
// tags contribute nothing.
VariantMap CellElement::ExportVariants() const {
  VariantMap variants;
  for (const auto& extension : Extensions) extension->ExportVariants(variants);
  for (const auto& tag : AbilityTags) tag->ExportVariants(variants);
  return variants;
}

std::vector<std::shared_ptr<CellElementExtensionProfile>> CellElement::ExportExtensions() const {
  std::vector<std::shared_ptr<CellElementExtensionProfile>> profiles;
  for (const auto& extension : Extensions) {
    // An extension returns null if it has nothing to store, and is then left out.
    if (auto profile = extension->ExportProfile()) profiles.push_back(std::move(profile));
  }
  return profiles;
}

std::shared_ptr<CellElementProfile> CellElement::MakeProfile() const {
  return std::make_shared<CellElementProfile>();
}

std::shared_ptr<CellElementProfile> CellElement::ExportProfile() const {
  std::shared_ptr<CellElementProfile> profile = MakeProfile();
  profile->ClassId = ElementId;
  profile->VariantObjects = ExportVariants();
  if (auto extensions = ExportExtensions(); !extensions.empty()) profile->Extensions = std::move(extensions);
  profile->SetUniqueId(UniqueId);
  profile->Revision = Revision;
  return profile;
}

std::vector<std::shared_ptr<CellElementExtensionProfile>> CellElement::RequiredExtensionProfiles() const {
  return ExportExtensions();
}

// The order matters: variants and extension data are loaded before `Link`, so the board is linked
// with the final state, and the ids are rebuilt last from that state.
void CellElement::ImportProfile(const CellElementProfile& profile, IElementCreator& creator) {
  // Zero means that the profile carries no id, as when it comes from a file. The element then
  // keeps its own.
  if (profile.UniqueId() != 0) UniqueId = profile.UniqueId();
  LoadVariants(profile.VariantObjects);
  if (profile.Extensions) {
    for (const auto& stored : *profile.Extensions) {
      // Null if the file contains an unknown extension.
      if (!stored) continue;
      for (const auto& extension : Extensions) {
        // Stored data for an extension that this element doesn't have is ignored.
        if (extension->ExtensionId == stored->ClassId) extension->ImportProfile(*stored, creator);
      }
    }
  }
  Link();
  RebuildVariantIds();
  // Must follow `RebuildVariantIds`, which increments the revision. A profile with revision 7 has
  // to give an element with revision 7.
  Revision = profile.Revision;
}

void CellElement::LoadVariants(const VariantMap& variants) {
  for (const auto& extension : Extensions) extension->ImportVariants(variants);
  for (const auto& tag : AbilityTags) tag->ImportVariants(variants);
}

void CellElement::LoadConfig(const ElementConfiguration& config) {
  for (const auto& extension : Extensions) extension->LoadConfig(config);
  for (const auto& tag : AbilityTags) tag->LoadConfig(config);
}

void CellElement::Link() {
  // Elements without a board, such as prototypes, have nothing to link to.
  if (!BoardLinker) return;
  for (const auto& extension : Extensions) extension->LinkBoard(*BoardLinker);
  for (const auto& tag : AbilityTags) tag->LinkBoard(*BoardLinker);
}

void CellElement::Unlink() {
  if (!BoardLinker) return;
  for (const auto& extension : Extensions) extension->UnLinkBoard(*BoardLinker);
  for (const auto& tag : AbilityTags) tag->UnLinkBoard(*BoardLinker);
}

// Callers must go on with the returned element, since an override may return a replacement. The
// element must already be owned by a shared pointer.
CellElementPtr CellElement::DoSpawn(BoardCommunicator& board) {
  for (const auto& extension : Extensions) extension->DoSpawn(board);
  return shared_from_this();
}

void CellElement::MoveToCell(Cell* newCell) {
  // Set only when leaving a cell. If the element is removed from one cell and later added to
  // another, the second call finds no parent, so the position of the first cell is kept.
  if (ParentCell) LastPosition = ParentCell->GetPosition();
  ParentCell = newCell;
}

std::vector<CellElement*> CellElement::GetContainedElements() const {
  std::vector<CellElement*> contained;
  for (const auto& extension : Extensions) {
    for (CellElement* element : extension->GetContainedElements()) contained.push_back(element);
  }
  return contained;
}

void CellElement::ClearBlockingTags() {
  BlockingTags.clear();
  TagsChanged();
}

void CellElement::TagsChanged() {
  // The cell's cache holds plain pointers to tags, which would dangle after a tag is destroyed.
  if (ParentCell) ParentCell->ForgetActiveTags();
}

void CellElement::LoadTags() {
  if (AreTagsLoaded) return;
  // Set before loading, so a nested call during `LoadAllData` returns at once.
  AreTagsLoaded = true;
  LoadAllData();
}

void CellElement::Bind(std::unique_ptr<ElementTag> tag, std::vector<std::unique_ptr<ElementTag>>& list) {
  tag->Element = this;
  list.push_back(std::move(tag));
  // Needed for additions too, because the cell may have cached that it has no such tag.
  TagsChanged();
}

void CellElement::AddExtension(std::unique_ptr<CellElementExtension> extension) {
  // Compares the exact class, so an extension and one of its subclasses can be on the same
  // element.
  if (FindExtension(extension->GetKind())) {
    throw std::invalid_argument("an element has one extension of each class: " + ElementId);
  }
  extension->Element = this;
  Extensions.push_back(std::move(extension));
}

CellElementExtension* CellElement::FindExtension(const Kind& kind) const {
  for (const auto& extension : Extensions) {
    if (extension->GetKind() == kind) return extension.get();
  }
  return nullptr;
}

ElementTag* CellElement::FindTag(const Kind& kind) const {
  for (const auto& tag : AbilityTags) {
    // Also accepts subclasses, unlike `FindExtension`. If several tags match, the one added first
    // wins.
    if (tag->GetKind().Is(kind)) return tag.get();
  }
  return nullptr;
}
