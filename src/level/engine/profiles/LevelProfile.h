#pragma once

#include <memory>
#include <string>

#include "framework/profiles/ExtendableProfile.h"
#include "framework/profiles/ProfileConverter.h"
#include "framework/values/Point.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/profiles/SessionSetup.h"

/// A level file. Game modes subclass it. Don't change a level after a session was created from it, because
/// the session's thread reads it.
class LevelProfile : public ExtendableProfile {
 public:
  void Describe(Fields& fields) override;
  SaveVersion* GetVersion() override { return &Version; }
  /// Schema version written by this code.
  virtual int CodeVersion() const { return 0; }
  virtual std::shared_ptr<BoardProfile> GetBoardProfile() const = 0;
  virtual void SetBoardProfile(std::shared_ptr<BoardProfile> profile) = 0;
  virtual Point GetBoardSize() const = 0;
  virtual std::shared_ptr<const SessionSetup> GetSetup() const = 0;
  virtual void AttachSetup(std::shared_ptr<const SessionSetup> setup) = 0;
  virtual void CreateNew() { SchemaVersion = CodeVersion(); }
  /// Returns whether anything was changed.
  virtual bool UpgradeSchemaVersion();
  virtual void ReplaceDataWithProfile(const LevelProfile& other);
  virtual ConverterList RequiredConverters() const { return {}; }

  int SchemaVersion = 0;
  SaveVersion Version;
  std::string UniqueIdentifier;
};

/// The catalogue's summary of a level.
class MiniLevelProfile : public ExtendableProfile {
 public:
  MiniLevelProfile() { AppendId("mini"); }
  void Describe(Fields& fields) override;
  virtual std::shared_ptr<MiniLevelProfile> Make() const { return std::make_shared<MiniLevelProfile>(); }
  virtual std::shared_ptr<MiniLevelProfile> Copy() const;

  std::string UniqueIdentifier;
  std::string Description;
  std::string LongDescription;
  std::shared_ptr<SessionSetup> Setup;
};
