#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Kind.h"
#include "framework/core/OrderedMap.h"

class BoardElement;
class BoardElementFactory;
class BoardElementProfile;
class BoardEvent;
class BoardProfile;
class IElementCreator;
class LevelCommunicationAccessor;
class LevelSequence;

using BoardElementMap = OrderedMap<std::string, std::shared_ptr<BoardElement>>;

class IBoardElementLinker {
 public:
  virtual ~IBoardElementLinker() = default;
  virtual const BoardElementMap& GetBoardElements() const = 0;
};

/// An element of the whole board rather than of a cell: a generator's controller, placement rules, a conveyor
/// belt. Its unique id is the element id, "!" and a short id.
class BoardElement {
 public:
  KIND_ROOT(BoardElement)
  virtual ~BoardElement() = default;

  virtual std::shared_ptr<BoardElement> Make() const = 0;
  virtual std::shared_ptr<BoardElement> Copy() const { return Make(); }
  virtual void ImportProfile(const BoardElementProfile& profile, IElementCreator& creator);
  virtual std::shared_ptr<BoardElementProfile> MakeProfile() const;
  virtual std::shared_ptr<BoardElementProfile> ExportProfile() const;
  virtual bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                                       LevelSequence* seq) {
    return false;
  }
  virtual void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                    LevelCommunicationAccessor& comm, LevelSequence* seq) {}
  virtual void Link();
  /// Finds the board elements that this one depends on, by their unique ids.
  virtual void LinkBoardElements(const BoardElementMap& elements) {}

  void AppendId(const std::string& id) { ElementId += "_" + id; }
  void GenUniqueId();
  void BuildUniqueId() { UniqueId = ElementId + "!" + ShortUniqueId; }

  IBoardElementLinker* BoardLinker = nullptr;
  std::string ShortUniqueId;
  std::string UniqueId;
  std::string ElementId = "element_board";
};

/// Put this into the public part of a concrete board element.
#define BOARD_ELEMENT(Class, BaseClass)                 \
  KIND(Class, BaseClass)                                \
  std::shared_ptr<BoardElement> Make() const override { \
    return std::make_shared<Class>();                   \
  }

/// The board elements of a board, by unique id.
class BoardElementAccessor : public IBoardElementLinker {
 public:
  void AddFactory(std::shared_ptr<BoardElementFactory> factory) { FactoryBoardElements = std::move(factory); }
  void Build(const BoardProfile& profile, IElementCreator& creator);
  const BoardElementMap& GetBoardElements() const override { return BoardElements; }
  std::shared_ptr<BoardElement> GetElement(const std::string& key) const { return BoardElements.Get(key); }
  template <class T>
  std::vector<std::string> GetAllUniqueIds() const {
    std::vector<std::string> ids;
    for (const auto& [id, element] : BoardElements) {
      if (element->GetKind().Is(T::ClassKind)) ids.push_back(id);
    }
    return ids;
  }
  /// Throws if the unique id is already in use.
  void AddBoardElement(std::shared_ptr<BoardElement> element);
  void Remove(const std::string& key) { BoardElements.Remove(key); }
  std::vector<std::shared_ptr<BoardElementProfile>> Export() const;
  /// Returns a copy of class T's prototype, or null if none is registered. Doesn't add the copy to the board.
  template <class T>
  std::shared_ptr<T> Make() const {
    return std::static_pointer_cast<T>(MakeOfKind(T::ClassKind));
  }

  std::shared_ptr<BoardElementFactory> FactoryBoardElements;
  BoardElementMap BoardElements;

 private:
  std::shared_ptr<BoardElement> MakeOfKind(const Kind& kind) const;
};
