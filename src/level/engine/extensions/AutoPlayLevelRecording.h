#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Fields.h"
#include "level/engine/profiles/LevelProfile.h"

/// Result of one automatic play.
class AutoPlayLevelRecording : public Describable {
 public:
  void Describe(Fields& fields) override;
  virtual std::shared_ptr<AutoPlayLevelRecording> Make() const {
    return std::make_shared<AutoPlayLevelRecording>();
  }
  virtual std::shared_ptr<AutoPlayLevelRecording> Copy() const;
  /// Games override it to return the result.
  virtual bool DidWin() const { return false; }

  std::string ReplayRecording;
  std::string ExceptionMessage, ExceptionStack;
};

/// The automatic plays of a level in one run. Subclassed by the game for its own kind of recordings.
class AutoPlayGroupRecording : public Describable {
 public:
  AutoPlayGroupRecording() = default;
  AutoPlayGroupRecording(std::string index, const LevelProfile& profile)
      : Index(std::move(index)), UniqueId(profile.UniqueIdentifier), Setup(profile.GetSetup()) {}
  void Describe(Fields& fields) override;
  virtual std::vector<std::shared_ptr<AutoPlayLevelRecording>> GetRecordings() const = 0;
  virtual void AddRecording(std::shared_ptr<AutoPlayLevelRecording> recording) = 0;
  virtual std::shared_ptr<AutoPlayGroupRecording> Make() const = 0;
  /// Copies only the level's data. Overrides also copy the recordings.
  virtual std::shared_ptr<AutoPlayGroupRecording> Copy() const;
  /// Called by the runner after creating the group.
  virtual void Initialize() {}
  virtual void Analyze() {}
  virtual bool HasError() const;

  /// Location of the level's map node, as text. Empty if no node was given.
  std::string Index;
  std::string UniqueId;
  std::shared_ptr<const SessionSetup> Setup;
};
