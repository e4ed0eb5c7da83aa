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

/// Stored data of an element's extension. "ClassId" is the extension's id and selects the class.
class CellElementExtensionProfile : public Describable {
 public:
  KIND_ROOT(CellElementExtensionProfile)
  virtual std::shared_ptr<CellElementExtensionProfile> Make() const = 0;
  void Describe(Fields& fields) override;

  std::string ClassId;
};

/// Stored form of a cell element: its kind, variants and extension data.
class CellElementProfile : public Describable {
 public:
  KIND_ROOT(CellElementProfile)
  void Describe(Fields& fields) override;
  std::set<std::string> BuildVariantIds() const;
  int UniqueId() const { return _uniqueId; }
  void SetUniqueId(int id) { _uniqueId = id; }

  /// The element's revision in its session; never stored in files.
  int Revision = 0;
  std::string ClassId;
  VariantMap VariantObjects;
  /// `ExportProfile` leaves this unset if no extension stores data.
  std::optional<std::vector<std::shared_ptr<CellElementExtensionProfile>>> Extensions;

 private:
  /// The element's unique id in its session; never stored in files.
  int _uniqueId = 0;
};

class CellProfile : public Describable {
 public:
  void Describe(Fields& fields) override;

  std::vector<std::shared_ptr<CellElementProfile>> ElementExports;
  std::optional<PositionProfile> Position;
};

/// Stored form of a board element. Subclasses add fields.
class BoardElementProfile : public Describable {
 public:
  KIND_ROOT(BoardElementProfile)
  void Describe(Fields& fields) override;

  std::string ClassId;
  std::string ShortUniqueId;
};

/// The board of a level file. Immutable once a session was built from it.
class BoardProfile : public Describable {
 public:
  KIND_ROOT(BoardProfile)
  void Describe(Fields& fields) override;
  virtual std::shared_ptr<BoardProfile> Make() const;
  /// Copies the lists, but shares their entries.
  virtual std::shared_ptr<BoardProfile> Copy() const;

  std::vector<std::shared_ptr<CellProfile>> Cells;
  std::vector<std::shared_ptr<BoardElementProfile>> BoardElements;
};
