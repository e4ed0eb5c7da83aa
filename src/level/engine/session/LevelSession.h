/*
 * Defines the abstract session object that ties setup, play and outside access together. A caller
 * runs `Create` first, which makes the random generator, then fills in the level's profiles, then
 * hands the session to a routine, which calls `PrepareForStart`, `Start` and repeatedly `Act`
 * until `IsDone`. The accessor functions let components find each other by kind, while the
 * callback functions forward to `Callback`, so code can use a session without knowing whether a
 * routine runs it.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "level/engine/session/ILevelSessionAccessor.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelInputReceiver.h"
#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/engine/session/LevelSessionSequencer.h"
#include "level/engine/session/LevelWorkerAccessor.h"
#include "level/engine/session/SessionActionExporter.h"
#include "level/engine/session/TimeSpanController.h"

/// A play of a level. Owns the components of the play and connects them. Game modes subclass it and implement
/// the setup functions. Once the routine has started, other threads may only use the session's immutable data
/// and `GetCallbacks`.
class LevelSession : public ILevelSessionAccessor, public ILevelSessionCallbacks {
 public:
  explicit LevelSession(std::shared_ptr<BoardFactory> factory = nullptr);
  ~LevelSession() override;

  /// Seed -1 selects a random one. Throws if a component lacks a required communicator or worker.
  virtual void Create(std::shared_ptr<const SessionSetup> setup,
                      std::shared_ptr<const LevelAdditions> additions, int32_t seed);
  // `Create` and `PopulateWithLevelProfile` don't call this in the base class, so the caller has
  // to.
  virtual void LoadSessionInformation() { LoadCommunicators(); }
  virtual bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                        std::shared_ptr<const LevelProfile> profile,
                                        std::shared_ptr<const RequiredLevelDataProfile> data);
  // Does nothing unless a subclass overrides it.
  virtual void BuildSession(const LevelProfile& profile, const RequiredLevelDataProfile& global) {}
  virtual void PrepareForStart();

  void Start() { _sequencer.Start(); }
  // The routine takes true as a request for another cycle without a sleep in between.
  bool Act() { return _sequencer.Act(); }
  bool IsDone() const { return _sequencer.IsDone(); }
  void AllowRespondersToAct() { _actionExporter.SendAct(); }
  // An input ping counts as unsuccessful if no receiver allows its type or the receiver rejects
  // the input. Other pings are reported as successful.
  void AllowRespondersToRespondToPing(const std::shared_ptr<::Ping>& ping, bool wasPingSuccessful) {
    _actionExporter.SendPing(ping, wasPingSuccessful);
  }
  void CommandSequenceToExit(const std::string& id) { _sequencer.CommandSequenceToExit(id); }
  void ForceActiveSequenceToExit() { _sequencer.CommandActiveSequenceToExit(); }
  const LevelSessionSequencer& GetSequencer() const { return _sequencer; }
  /// Random source of this play. Rules access it through `LevelSessionRandomManager`.
  Random& GetRandom() { return *_random; }

  template <class T>
  T* AddCommunicator() {
    return _communication.AddComponent<T>();
  }
  template <class T>
  T* AddWorker() {
    return _helpers.AddComponent<T>();
  }
  // The pointer stays valid as long as the session, which keeps the receiver. Throws if a receiver
  // of the same kind exists.
  template <class T>
  T* AddInputReceiver() {
    auto receiver = std::make_shared<T>();
    T* added = receiver.get();
    AddInputReceiver(std::move(receiver));
    return added;
  }
  std::shared_ptr<SessionResponder> AddResponder(std::shared_ptr<SessionResponder> responder);
  // Returns the concrete type, so that the caller needs no cast.
  template <class T>
  std::shared_ptr<T> AddResponder() {
    auto responder = std::make_shared<T>();
    AddResponder(std::shared_ptr<SessionResponder>(responder));
    return responder;
  }
  template <class T>
  T* GetUpdateResponder() const {
    return _actionExporter.GetResponder<T>();
  }
  // Sequences have to be added before the first `GetAllMechanics` call, which caches the
  // mechanics. `SetupSequences` is early enough.
  void AddSequence(std::shared_ptr<LevelSequence> sequence) { _sequencer.AddSequence(std::move(sequence)); }
  LevelInputReceiver* GetInputReceiverByInputType(const std::string& inputType) const;
  // The list is searched from the front. Called before `PrepareForStart`, the controller is asked
  // ahead of the standard ones; called later, it comes after the session's own. The session
  // doesn't own it, so it must outlive its use here.
  void OverrideTimeSpanController(ITimeSpanController& controller) {
    _timeSpanController.push_back(&controller);
  }

  int32_t GetSeed() const override { return _seed; }
  // Empty until `PopulateWithLevelProfile` has run.
  const std::string& GetUniqueLevelId() const override { return _uniqueId; }
  std::shared_ptr<const RequiredLevelDataProfile> GetGlobalProfile() const override { return _globalProfile; }
  std::shared_ptr<const LevelProfile> GetLevelProfile() const override { return _levelProfile; }
  std::shared_ptr<const NodeProfile> GetNodeProfile() const override { return _nodeProfile; }
  std::shared_ptr<const SessionSetup> GetSessionSetup() const override { return _sessionSetup; }
  std::shared_ptr<BoardFactory> GetFactory() const override { return Factory; }
  std::shared_ptr<const LevelAdditions> GetAdditions() const override { return _additions; }
  const std::vector<std::shared_ptr<LevelMechanic>>& GetAllMechanics() override;
  LevelCommunicationAccessor& GetCommunication() override { return _communication; }
  LevelWorkerAccessor& GetWorkers() override { return _helpers; }
  LevelCommunicator* FindCommunicator(const Kind& kind) override { return _communication.Find(kind); }
  LevelWorker* FindWorker(const Kind& kind) override { return _helpers.Find(kind); }
  LevelInputReceiver* GetInputReceiver(const Kind& kind) override;
  const std::vector<std::shared_ptr<LevelInputReceiver>>& GetAllInputRecievers() override {
    return _inputReceivers;
  }
  SessionActionExporter& GetExporter() override { return _actionExporter; }
  ITimeSpanController* GetTimeSpanController(const std::string& identifier) override;
  bool IsSequenceActive(const std::string& id) override { return _sequencer.IsSequenceActive(id); }
  void ForceAllSequencesToExit() override { _sequencer.CommandAllSequencesToExit(); }
  void Clean() override;
  ILevelSessionCallbacks& GetCallbacks() override { return *this; }

  bool HasPing() override;
  void Ping(std::shared_ptr<::Ping> ping) override;
  void ExitSequenceOnlyIfActiveNow(const std::string& sequence) override;
  void ExitSequence(const std::string& sequence) override;
  /// State after the routine's last cycle. Thread-safe.
  std::vector<std::string> GetAllActiveSequenceIDs() override;
  std::string GetAllActiveSequenceIdsAsAString() override;

  /// The routine that runs this session. Null until `LevelSessionRoutine::Attach` is called.
  std::shared_ptr<ILevelSessionCallbacks> Callback;
  std::shared_ptr<BoardFactory> Factory;

 protected:
  // `Create` calls the five setup functions in this order, with the session's generator as the
  // thread's current one.
  virtual void SetupResponders() = 0;
  virtual void SetupInputReceivers() = 0;
  virtual void SetupCommunicators() = 0;
  virtual void SetupHelpers() = 0;
  virtual void SetupSequences() = 0;
  virtual void LoadCommunicators() = 0;
  // Runs before the mechanics load the profile, so they can rely on loaded communicators.
  virtual void LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                                 const RequiredLevelDataProfile& data) = 0;

 private:
  void AddInputReceiver(std::shared_ptr<LevelInputReceiver> receiver);
  void ValidateSession();
  void Validate(const LevelComponentAccessor& component) const;
  void SelectTimeSpanController();

  LevelCommunicationAccessor _communication;
  // Receives the session while the members declared after it aren't constructed yet, so its
  // constructor must not use them.
  LevelWorkerAccessor _helpers;
  std::vector<std::shared_ptr<LevelInputReceiver>> _inputReceivers;
  // Unset means not collected yet, which differs from a session without mechanics.
  std::optional<std::vector<std::shared_ptr<LevelMechanic>>> _savedMechanics;
  SessionActionExporter _actionExporter;
  LevelSessionSequencer _sequencer;
  std::shared_ptr<const LevelAdditions> _additions;
  std::shared_ptr<const SessionSetup> _sessionSetup;
  std::shared_ptr<const NodeProfile> _nodeProfile;
  std::shared_ptr<const LevelProfile> _levelProfile;
  std::shared_ptr<const RequiredLevelDataProfile> _globalProfile;
  std::string _uniqueId;
  // The seed in use. If `Create` got -1, this is the generated one, so a play can be repeated from
  // it.
  int32_t _seed = 0;
  // Null until `Create`. `GetRandom` dereferences it, so it must not be called earlier.
  std::unique_ptr<Random> _random;
  // Not owned, in order of lookup.
  std::vector<ITimeSpanController*> _timeSpanController;
  TimeSpanController _ownTimeSpanController;
};
