/*
 * Declares what components can reach of their session: its profiles, its communicators, workers
 * and input receivers, and commands that end sequences. The templates turn a class into its
 * `ClassKind`, pass that to a virtual lookup and cast the result, so callers get typed pointers
 * while implementations only deal with `Kind`. Control from other threads goes through the
 * separate callbacks interface.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/Kind.h"

// Declarations suffice, because these types appear here only behind pointers and references.
// Including `LevelMechanic.h` instead would form a cycle, as it includes this header through
// `LevelComponentAccessor.h`.
class BoardFactory;
class ILevelSessionCallbacks;
class ITimeSpanController;
class LevelAdditions;
class LevelCommunicationAccessor;
class LevelCommunicator;
class LevelInputReceiver;
class LevelMechanic;
class LevelProfile;
class LevelWorker;
class LevelWorkerAccessor;
class NodeProfile;
class Ping;
class RequiredLevelDataProfile;
class SessionActionExporter;
class SessionSetup;

/// Interface of a session for its components. Other threads may only use its immutable data and
/// `GetCallbacks`.
class ILevelSessionAccessor {
 public:
  virtual ~ILevelSessionAccessor() = default;
  virtual int32_t GetSeed() const = 0;
  virtual const std::string& GetUniqueLevelId() const = 0;
  virtual std::shared_ptr<const RequiredLevelDataProfile> GetGlobalProfile() const = 0;
  virtual std::shared_ptr<const LevelProfile> GetLevelProfile() const = 0;
  virtual std::shared_ptr<const NodeProfile> GetNodeProfile() const = 0;
  virtual std::shared_ptr<const SessionSetup> GetSessionSetup() const = 0;
  virtual std::shared_ptr<BoardFactory> GetFactory() const = 0;
  virtual std::shared_ptr<const LevelAdditions> GetAdditions() const = 0;
  virtual const std::vector<std::shared_ptr<LevelMechanic>>& GetAllMechanics() = 0;
  virtual LevelCommunicationAccessor& GetCommunication() = 0;
  virtual LevelWorkerAccessor& GetWorkers() = 0;
  virtual LevelCommunicator* FindCommunicator(const Kind& kind) = 0;
  virtual LevelWorker* FindWorker(const Kind& kind) = 0;
  /// Returns the receiver of exactly this class, or null.
  virtual LevelInputReceiver* GetInputReceiver(const Kind& kind) = 0;
  virtual const std::vector<std::shared_ptr<LevelInputReceiver>>& GetAllInputRecievers() = 0;
  virtual SessionActionExporter& GetExporter() = 0;
  virtual ITimeSpanController* GetTimeSpanController(const std::string& identifier) = 0;
  // A `LevelInputReceiver` with a `RequiredSequenceId` asks this to find out whether it may handle
  // input now.
  virtual bool IsSequenceActive(const std::string& id) = 0;
  virtual void ForcePlayerInputEnded() = 0;
  // Components reach this as `ForceGamePlaySequenceEnd` of `LevelComponentAccessor`.
  virtual void ForceGameTurnSequenceEnd() = 0;
  virtual void ForcePostGameCleanupEnded() = 0;
  virtual void ForceAllSequencesToExit() = 0;
  virtual void Clean() = 0;
  /// Thread-safe interface for sending pings and exit commands to the session.
  virtual ILevelSessionCallbacks& GetCallbacks() = 0;

  template <class T>
  T* GetCommunicator() {
    // The cast isn't checked at run time, so the lookup must return a T, a subclass of T, or null,
    // which stays null.
    return static_cast<T*>(FindCommunicator(T::ClassKind));
  }
  template <class T>
  T* GetWorker() {
    return static_cast<T*>(FindWorker(T::ClassKind));
  }
  template <class T>
  T* GetInputReciever() {
    // Because the lookup wants the exact class, asking for a base class of a registered receiver
    // gives null.
    return static_cast<T*>(GetInputReceiver(T::ClassKind));
  }
};

/// Thread-safe interface for controlling a running session.
class ILevelSessionCallbacks {
 public:
  virtual ~ILevelSessionCallbacks() = default;
  virtual bool HasPing() = 0;
  /// Null only wakes the session.
  virtual void Ping(std::shared_ptr<::Ping> ping) = 0;
  virtual void ExitSequenceOnlyIfActiveNow(const std::string& sequence) = 0;
  virtual void ExitSequence(const std::string& sequence) = 0;
  virtual std::vector<std::string> GetAllActiveSequenceIDs() = 0;
  virtual std::string GetAllActiveSequenceIdsAsAString() = 0;
};
