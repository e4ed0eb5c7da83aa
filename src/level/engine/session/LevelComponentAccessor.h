#pragma once

#include <memory>
#include <vector>

#include "level/engine/session/ILevelSessionAccessor.h"

/// Base of the active components of a session: mechanics, workers, input receivers, cascade extensions.
/// Components declare the required communicators and workers in their constructors; without them the session
/// can't be created.
class LevelComponentAccessor {
 public:
  KIND_ROOT(LevelComponentAccessor)
  virtual ~LevelComponentAccessor() = default;
  virtual void AddToSession(ILevelSessionAccessor& session) { Accessor = &session; }
  virtual void LoadLevelProfile(const LevelProfile& profile) {}

  template <class T>
  void AddRequiredCommunicator() {
    _requiredCommunicators.push_back(&T::ClassKind);
  }
  template <class T>
  void AddRequiredWorker() {
    _requiredWorkers.push_back(&T::ClassKind);
  }
  void AddRequirementsOf(const LevelComponentAccessor& other);
  const std::vector<const Kind*>& GetRequiredCommunicators() const { return _requiredCommunicators; }
  const std::vector<const Kind*>& GetRequiredWorkers() const { return _requiredWorkers; }

  /// If the session has no such communicator, logs an error and returns null.
  template <class T>
  T* GetCommunicator() const {
    return static_cast<T*>(FindCommunicator(T::ClassKind));
  }
  template <class T>
  T* GetWorker() const {
    return static_cast<T*>(FindWorker(T::ClassKind));
  }
  template <class T>
  T* GetInputReciever() const {
    return Accessor ? Accessor->GetInputReciever<T>() : nullptr;
  }
  /// Empty until added to a session.
  std::vector<std::shared_ptr<LevelInputReceiver>> GetAllInputRecievers() const {
    return Accessor ? Accessor->GetAllInputRecievers() : std::vector<std::shared_ptr<LevelInputReceiver>>();
  }
  LevelCommunicationAccessor& GetCommunication() const { return Accessor->GetCommunication(); }
  LevelWorkerAccessor& GetWorkerAccessor() const { return Accessor->GetWorkers(); }
  void ForcePlayerInputEnded() { Accessor->ForcePlayerInputEnded(); }
  void ForceGamePlaySequenceEnd() { Accessor->ForceGameTurnSequenceEnd(); }
  void ForcePostGameCleanupEnded() { Accessor->ForcePostGameCleanupEnded(); }

  ILevelSessionAccessor* Accessor = nullptr;

 private:
  LevelCommunicator* FindCommunicator(const Kind& kind) const;
  LevelWorker* FindWorker(const Kind& kind) const;

  std::vector<const Kind*> _requiredWorkers;
  std::vector<const Kind*> _requiredCommunicators;
};
