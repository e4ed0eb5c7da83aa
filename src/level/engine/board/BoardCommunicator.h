/*
 * Gives a session one access point to its board. The communicator forwards to a module, which owns
 * the layout and keeps the profile until the board is built; the accessors return the same layout
 * through different interfaces. Create must come before those accessors, and both Create and Load
 * before Build.
 */
#pragma once

#include <memory>

#include "level/engine/board/BoardLayout.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/session/LevelCommunicator.h"
#include "level/engine/session/LevelModule.h"
#include "level/engine/session/UpdatePackage.h"

/// The initial board, from which the board view is created.
class BoardCreationUpdatePackage : public UpdatePackage {
 public:
  KIND(BoardCreationUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  Point Size;
  // Keyed by the text form of the cell's position, with the point where the layout places that
  // cell.
  OrderedMap<std::string, Point> PositionMap;
  std::vector<std::shared_ptr<CellProfile>> Cells;
};

/// Holds the layout, and builds the board from the level's profile.
class BoardModule : public LevelModule {
 public:
  // A subclass overrides this to return its own type, since Copy starts from it.
  virtual std::shared_ptr<BoardModule> Make() const { return std::make_shared<BoardModule>(); }
  virtual std::shared_ptr<BoardModule> Copy() const;
  void CreateLayout(std::shared_ptr<BoardLayout> layout, BoardFactory& factory);
  // Only stores the profile. The board doesn't change until BuildLayout runs.
  void LoadProfile(std::shared_ptr<const BoardProfile> profile) { _boardProfile = std::move(profile); }
  void BuildLayout();
  // Null until CreateLayout has run. The module keeps ownership.
  BoardLayout* GetLayout() const { return _layout.get(); }

 private:
  std::shared_ptr<const BoardProfile> _boardProfile;
  std::shared_ptr<BoardLayout> _layout;
};

/// Holds the session's board and gives the rules access to it.
class BoardCommunicator : public LevelCommunicator {
 public:
  KIND(BoardCommunicator, LevelCommunicator)
  BoardCommunicator() : Module(std::make_shared<BoardModule>()) {}

  std::shared_ptr<LevelCommunicator> Make() const override { return std::make_shared<BoardCommunicator>(); }
  std::shared_ptr<LevelCommunicator> Copy() const override;
  virtual void Create(std::shared_ptr<BoardLayout> layout, BoardFactory& factory);

  // Needs a layout, because the pointer is dereferenced without a check. The three accessors below
  // go through here and have the same precondition.
  BoardLayout& Layout() const { return *Module->GetLayout(); }
  ICellRelationships& CellRelationships() const { return Layout(); }
  IBoardCreatorAccess& CreateAccess() const { return Layout(); }
  BoardElementAccessor& BoardElements() const { return Layout().BoardElementAccess; }
  std::shared_ptr<BoardModule> GetModule() const { return Module; }
  // References obtained earlier from Layout() belong to the old module's board, so fetch them
  // again after this call.
  void ReplaceModule(std::shared_ptr<BoardModule> module) { Module = std::move(module); }
  void Load(std::shared_ptr<const BoardProfile> profile) { Module->LoadProfile(std::move(profile)); }
  void Build() { Module->BuildLayout(); }
  /// Fills the given package, or a new one if it is null.
  std::shared_ptr<BoardCreationUpdatePackage> MakeBoardCreationPackage(
      std::shared_ptr<BoardCreationUpdatePackage> package = nullptr) const;

  std::shared_ptr<BoardModule> Module;
};
