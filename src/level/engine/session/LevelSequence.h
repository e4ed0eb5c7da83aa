#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

class LevelSequenceContainer;
class LevelSession;

enum class SequenceIterationMode { RunThroughAll = 0, BreakOnFirstSuccess = 1, BreakOnFirstFailure = 2 };
enum class SequenceExitCondition { OnSingleIteration = 0, OnManualExitCommand = 1, OnUnsuccessfulLoop = 2 };
enum class SequencePackageExportMode {
  Immediate = 0,
  AfterSingleIteration = 1,
  OnCompletionOfAllLoops = 2,
  DelegateToParentSequence = 3
};

/// Ends running sequences. The first two functions only affect sequences with `OnManualExitCommand`; the last
/// one ends the session.
class ISequenceExiter {
 public:
  virtual ~ISequenceExiter() = default;
  virtual void CommandSequenceToExit(const std::string& id) = 0;
  virtual void CommandActiveSequenceToExit() = 0;
  virtual void CommandAllSequencesToExit() = 0;
};

/// A node in the session's tree of rule steps. `PackageExportMode` determines when its packages reach the
/// responders.
class LevelSequence {
 public:
  LevelSequence();
  virtual ~LevelSequence() = default;
  LevelSequence(const LevelSequence&) = delete;

  virtual void SetSession(LevelSession* session, ISequenceExiter* sequenceExiter);
  /// The innermost running sequence.
  virtual LevelSequence* GetActiveSequence() { return this; }
  virtual void Start();
  virtual void End(bool willLoop);
  virtual std::vector<std::shared_ptr<LevelMechanic>> GetAllMechanics() const { return {}; }
  /// Returns the running sequence with this id, or null.
  virtual LevelSequence* DoesAnySequenceMatchId(const std::string& id) { return Id() == id ? this : nullptr; }
  virtual std::string SendPackage(std::shared_ptr<BaseUpdatePackage> package,
                                  const std::string& underReferenceId);
  /// Runs the mechanics once, or until the iteration mode stops the pass. Returns whether any mechanic
  /// succeeded.
  virtual bool RunMechanics() { return false; }

  const std::string& Id() const { return _id; }
  void SetId(const std::string& id);
  LevelSession* Session() const { return _session; }
  ISequenceExiter* SequenceExiter() const { return _exiter; }
  /// Packages of class T that are queued but not sent yet, parents before children.
  template <class T>
  std::vector<std::shared_ptr<T>> GetQueuedPackagesOfType() const {
    std::vector<std::shared_ptr<T>> found;
    for (const auto& package : GetQueuedPackages()) {
      if (package->GetKind().Is(T::ClassKind)) found.push_back(std::static_pointer_cast<T>(package));
    }
    return found;
  }

  bool DebuggingShouldTimeSequence = false;
  bool DebuggingShouldLogPackages = false;
  SequenceExitCondition ExitCondition = SequenceExitCondition::OnSingleIteration;
  SequencePackageExportMode PackageExportMode = SequencePackageExportMode::Immediate;
  LevelSequenceContainer* Parent = nullptr;
  std::shared_ptr<UpdatePackage> TopLevelPackage;
  /// If set, the sequence is skipped when its container repeats. Has no effect on the container's first
  /// sequence.
  bool WillIgnoreParentLoops = false;

 private:
  std::vector<std::shared_ptr<BaseUpdatePackage>> GetQueuedPackages() const;
  void SendToExporter(const std::shared_ptr<BaseUpdatePackage>& package);
  void RenewTopLevelPackage();
  /// Returns the queued package with this id, or null.
  BaseUpdatePackage* FindQueuedPackage(const std::string& id) const;

  std::string _id;
  LevelSession* _session = nullptr;
  ISequenceExiter* _exiter = nullptr;
  /// Queued packages in the order of sending. Their ids end with their index.
  std::vector<std::shared_ptr<BaseUpdatePackage>> _queuedPackages;
  std::optional<std::chrono::steady_clock::time_point> _debuggingWatch;
};

/// Runs mechanics in order.
class LevelMechanicSequence : public LevelSequence {
 public:
  void SetSession(LevelSession* session, ISequenceExiter* sequenceExiter) override;
  std::vector<std::shared_ptr<LevelMechanic>> GetAllMechanics() const override {
    return PrioritizedMechanics;
  }
  bool RunMechanics() override;

  /// Appends if the index is negative or too large.
  void AddMechanic(std::shared_ptr<LevelMechanic> mechanic, int index = -1);
  template <class T>
  std::shared_ptr<T> AddMechanic() {
    auto mechanic = std::make_shared<T>();
    AddMechanic(mechanic);
    return mechanic;
  }
  /// Inserts before the first mechanic of class T, or else at the end.
  template <class T>
  void InsertMechanicBeforeMechanicType(std::shared_ptr<LevelMechanic> mechanic) {
    int index = 0;
    for (const auto& known : PrioritizedMechanics) {
      if (known->GetKind().Is(T::ClassKind)) return AddMechanic(std::move(mechanic), index);
      ++index;
    }
    AddMechanic(std::move(mechanic));
  }
  /// Creates a T and inserts it before the first mechanic of class U.
  template <class T, class U>
  std::shared_ptr<T> InsertMechanicBeforeMechanicType() {
    auto mechanic = std::make_shared<T>();
    InsertMechanicBeforeMechanicType<U>(mechanic);
    return mechanic;
  }

  SequenceIterationMode IterationMode = SequenceIterationMode::RunThroughAll;
  std::vector<std::shared_ptr<LevelMechanic>> PrioritizedMechanics;
};

/// Runs sequences in order. With `WillLoopAfterIteration`, repeats them until a pass in which no mechanic
/// succeeds.
class LevelSequenceContainer : public LevelSequence {
 public:
  void SetSession(LevelSession* session, ISequenceExiter* sequenceExiter) override;
  LevelSequence* GetActiveSequence() override;
  void Start() override;
  void End(bool willLoop) override;
  std::vector<std::shared_ptr<LevelMechanic>> GetAllMechanics() const override;
  LevelSequence* DoesAnySequenceMatchId(const std::string& id) override;

  void AddSequence(std::shared_ptr<LevelSequence> sequence, int index = -1);
  /// Inserts before the first child with this id, or else at the end.
  void InsertSequenceBeforeSequenceId(std::shared_ptr<LevelSequence> sequence, const std::string& id);
  bool HadIterationSuccessThisLoop() const { return _hadIterationSuccessThisLoop; }
  /// True is also passed to all parent containers.
  void SetHadIterationSuccessThisLoop(bool hadSuccess);
  bool GoToNextSequence();
  void ResetForLoop();

  LevelSequence* ActiveSequence = nullptr;
  bool CleanSessionInformationOnStart = false;
  bool CleanSessionInformationOnLoop = false;
  bool CleanSessionInformationOnEnd = false;
  std::vector<std::shared_ptr<LevelSequence>> ContainedSequences;
  int NumberOfLoopsThatHaveOccurred = 0;
  bool WillLoopAfterIteration = false;

 private:
  void ResetBelow();
  bool _hadIterationSuccessThisLoop = false;
};
