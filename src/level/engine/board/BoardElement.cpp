/*
 * Creates, names, links and exports the elements that belong to the board as a whole. The factory
 * copies a prototype under a random short id; loading then overwrites that id with the stored one,
 * while a newly made element keeps its random one. The accessor files elements by unique id and
 * links them once all are filed, so that they can find each other.
 */
#include "level/engine/board/BoardElement.h"

#include <spdlog/fmt/fmt.h>

#include "level/engine/board/BoardElementFactory.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/board/CellElementFactory.h"
#include "level/engine/session/LevelSessionRandomManager.h"

// ElementId comes from the prototype and isn't read from the profile. With the element id
// "element_board" and the short id "01a", the unique id becomes "element_board!01a".
void BoardElement::ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) {
  ShortUniqueId = profile.ShortUniqueId;
  BuildUniqueId();
}

std::shared_ptr<BoardElementProfile> BoardElement::MakeProfile() const {
  return std::make_shared<BoardElementProfile>();
}

std::shared_ptr<BoardElementProfile> BoardElement::ExportProfile() const {
  std::shared_ptr<BoardElementProfile> profile = MakeProfile();
  profile->ClassId = ElementId;
  profile->ShortUniqueId = ShortUniqueId;
  return profile;
}

void BoardElement::Link() {
  if (BoardLinker) LinkBoardElements(BoardLinker->GetBoardElements());
}

void BoardElement::GenUniqueId() {
  // Padded with zeros to three hex digits, so 26 gives "01a". Random ids can repeat, which is why
  // MakeOfKind checks them against the board.
  ShortUniqueId = fmt::format("{:03x}", LevelSessionRandomManager::RandNumber(0, 0x1000));
  BuildUniqueId();
}

// Null entries and classes that the factory can't make are skipped without an error, but two
// elements with the same unique id make AddBoardElement throw.
void BoardElementAccessor::Build(const BoardProfile& profile, IElementCreator& creator) {
  BoardElements.Clear();
  for (const auto& stored : profile.BoardElements) {
    auto element = stored && FactoryBoardElements ? FactoryBoardElements->Make(stored->ClassId) : nullptr;
    if (!element) continue;
    element->ImportProfile(*stored, creator);
    AddBoardElement(std::move(element));
  }
  // A second pass, so that an element can link to one that comes later in the profile.
  for (const auto& [id, element] : BoardElements) {
    element->BoardLinker = this;
    element->Link();
  }
}

void BoardElementAccessor::AddBoardElement(std::shared_ptr<BoardElement> element) {
  // Copied first, because the element is moved into the map while its id is still needed as the
  // key and for the message.
  const std::string id = element->UniqueId;
  if (!BoardElements.Add(id, std::move(element))) {
    throw std::invalid_argument("the board has an element with this unique id: " + id);
  }
}

std::vector<std::shared_ptr<BoardElementProfile>> BoardElementAccessor::Export() const {
  std::vector<std::shared_ptr<BoardElementProfile>> profiles;
  for (const auto& [id, element] : BoardElements) profiles.push_back(element->ExportProfile());
  return profiles;
}

// Draws new short ids until one is free. Only elements already on the board are compared, so the
// id isn't reserved until AddBoardElement is called.
std::shared_ptr<BoardElement> BoardElementAccessor::MakeOfKind(const Kind& kind) const {
  std::shared_ptr<BoardElement> element = FactoryBoardElements ? FactoryBoardElements->Make(kind) : nullptr;
  while (element && BoardElements.Contains(element->UniqueId)) element->GenUniqueId();
  return element;
}

std::shared_ptr<BoardElement> BoardElementFactory::CreateCopiedComponent(const BoardElement& element) const {
  std::shared_ptr<BoardElement> copy = element.Copy();
  copy->GenUniqueId();
  return copy;
}

std::vector<std::string> BoardElementFactory::GetAllPossibleElementIds() const {
  return ListAllIdPrefixes(EligibleComponents.Keys());
}
