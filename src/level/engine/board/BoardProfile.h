#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "framework/core/Fields.h"
#include "framework/core/Kind.h"
#include "level/engine/board/CellPosition.h"
#include "level/engine/board/ElementTag.h"

/// What an extension of an element stores; the reader chooses the class by "ClassId", the extension's id.
class CellElementExtensionProfile : public Describable {
 public:
  KIND_ROOT(CellElementExtensionProfile)
  virtual std::shared_ptr<CellElementExtensionProfile> Make() const = 0;
  void Describe(Fields& fields) override { fields("ClassId", ClassId); }

  std::string ClassId;
};

/// The stored form of a cell element: its kind, its variant values and what its extensions store.
class CellElementProfile : public Describable {
 public:
  KIND_ROOT(CellElementProfile)
  void Describe(Fields& fields) override;
  std::set<std::string> BuildVariantIds() const;
  int UniqueId() const { return _uniqueId; }
  void SetUniqueId(int id) { _uniqueId = id; }

  std::string ClassId;
  VariantMap VariantObjects;
  /// None, not an empty list, when no extension stores anything.
  std::optional<std::vector<std::shared_ptr<CellElementExtensionProfile>>> Extensions;

 private:
  /// The element's number in its session; never in a file.
  int _uniqueId = 0;
};

class CellProfile : public Describable {
 public:
  void Describe(Fields& fields) override;

  std::vector<std::shared_ptr<CellElementProfile>> ElementExports;
  std::optional<PositionProfile> Position;
};

/// The stored form of a board-wide element; subclasses add the kind's fields.
class BoardElementProfile : public Describable {
 public:
  KIND_ROOT(BoardElementProfile)
  void Describe(Fields& fields) override;

  std::string ClassId;
  std::string ShortUniqueId;
};

/// The board part of a level file. Never changed once a session was built from it.
class BoardProfile : public Describable {
 public:
  KIND_ROOT(BoardProfile)
  void Describe(Fields& fields) override;
  virtual std::shared_ptr<BoardProfile> Make() const { return std::make_shared<BoardProfile>(); }
  /// New lists that share their entries.
  virtual std::shared_ptr<BoardProfile> Copy() const;

  std::vector<std::shared_ptr<CellProfile>> Cells;
  std::vector<std::shared_ptr<BoardElementProfile>> BoardElements;
};
