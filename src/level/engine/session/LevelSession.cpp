/*
 * Builds a level session in stages and answers lookups on its parts. `Create` seeds the generator,
 * lets the subclass add its components and checks that their requirements are met.
 * `PopulateWithLevelProfile` then loads the level into communicators and mechanics, and
 * `PrepareForStart` readies the components and fixes the order in which timer controllers are
 * asked. Pings, exit requests and queries for active sequences are forwarded to the attached
 * routine in `Callback`, with a fallback when there is none.
 */
#include "level/engine/session/LevelSession.h"

#include "framework/values/RandomCreator.h"
#include "level/engine/board/BoardFactory.h"
#include "level/engine/profiles/LevelProfile.h"

LevelSession::LevelSession(std::shared_ptr<BoardFactory> factory)
    : Factory(std::move(factory)), _helpers(*this), _sequencer(*this) {}

LevelSession::~LevelSession() = default;

void LevelSession::Create(std::shared_ptr<const SessionSetup> setup,
                          std::shared_ptr<const LevelAdditions> additions, int32_t seed) {
  _seed = seed == -1 ? RandomCreator::GenerateTimeBasedSeed() : seed;
  _random = std::make_unique<Random>(_seed);
  // Draws through `LevelSessionRandomManager` in the setup functions go to the session's
  // generator, so they follow the seed. The scope also restores the previous generator if a step
  // throws.
  const LevelSessionRandomManager::Scope random(*_random);
  _additions = std::move(additions);
  _sessionSetup = std::move(setup);
  SetupResponders();
  SetupInputReceivers();
  SetupCommunicators();
  SetupHelpers();
  SetupSequences();
  // Has to come last: it looks for required types among the components that the setup functions
  // added.
  ValidateSession();
}

bool LevelSession::PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                            std::shared_ptr<const LevelProfile> profile,
                                            std::shared_ptr<const RequiredLevelDataProfile> data) {
  _nodeProfile = std::move(node);
  _levelProfile = std::move(profile);
  _globalProfile = std::move(data);
  // `profile` and `data` are dereferenced from here on and must not be null; `node` is only
  // stored.
  _uniqueId = _levelProfile->UniqueIdentifier;
  LoadCommunicatorsWithLevelProfile(*_levelProfile, *_globalProfile);
  for (const auto& mechanic : GetAllMechanics()) mechanic->LoadLevelProfile(*_levelProfile);
  return true;
}

void LevelSession::PrepareForStart() {
  for (const auto& communicator : _communication.GetAllCommunicators()) communicator->PrepareForStart();
  for (const auto& mechanic : GetAllMechanics()) mechanic->PrepareForStart();
  for (const auto& worker : _helpers.GetAllCommunicators()) worker->PrepareForStart();
  for (const auto& responder : _actionExporter.GetAllResponders()) responder->PrepareForStart();
  SelectTimeSpanController();
}

// Order of lookup: the first responder with timers, the first mechanic with timers, the session's own timers.
// Adds no duplicates, since it may be called repeatedly.
void LevelSession::SelectTimeSpanController() {
  const auto add = [this](ITimeSpanController& controller) {
    if (std::ranges::find(_timeSpanController, &controller) == _timeSpanController.end()) {
      _timeSpanController.push_back(&controller);
    }
  };
  const auto addFirst = [&](const auto& components) {
    for (const auto& component : components) {
      if (auto* controller = dynamic_cast<ITimeSpanController*>(component.get())) {
        if (controller->DoesWantControlOfTimeSpans()) add(*controller);
        // Stops at the first component with the interface even if it declines control, so a second
        // responder with timers isn't asked.
        return;
      }
    }
  };
  addFirst(_actionExporter.GetAllResponders());
  addFirst(GetAllMechanics());
  // Goes last, so it's asked only for timers that no controller before it wants.
  add(_ownTimeSpanController);
}

ITimeSpanController* LevelSession::GetTimeSpanController(const std::string& identifier) {
  for (ITimeSpanController* controller : _timeSpanController) {
    if (controller->DoesWantControlOfThisTimeSpan(identifier)) return controller;
  }
  return nullptr;
}

std::shared_ptr<SessionResponder> LevelSession::AddResponder(std::shared_ptr<SessionResponder> responder) {
  responder->AttachSession(*this);
  _actionExporter.AddResponder(responder);
  return responder;
}

void LevelSession::AddInputReceiver(std::shared_ptr<LevelInputReceiver> receiver) {
  // Kinds must be unique, since `GetInputReceiver` could only ever return the first of two.
  if (GetInputReceiver(receiver->GetKind())) {
    throw std::invalid_argument("There is an input receiver of this class already: " +
                                std::string(receiver->GetKind().Name()));
  }
  receiver->AddToSession(*this);
  _inputReceivers.push_back(std::move(receiver));
}

LevelInputReceiver* LevelSession::GetInputReceiver(const Kind& kind) {
  for (const auto& receiver : _inputReceivers) {
    if (receiver->GetKind() == kind) return receiver.get();
  }
  return nullptr;
}

LevelInputReceiver* LevelSession::GetInputReceiverByInputType(const std::string& inputType) const {
  for (const auto& receiver : _inputReceivers) {
    const auto& types = receiver->AllowedInputTypes;
    // If two receivers allow the same type, the one added first gets the input.
    if (std::ranges::find(types, inputType) != types.end()) return receiver.get();
  }
  return nullptr;
}

const std::vector<std::shared_ptr<LevelMechanic>>& LevelSession::GetAllMechanics() {
  // Collected once and then kept. `ValidateSession` already triggers this in `Create`, so
  // sequences added later don't change the list.
  if (!_savedMechanics) _savedMechanics = _sequencer.GetAllMechanics();
  return *_savedMechanics;
}

void LevelSession::ValidateSession() {
  for (const auto& mechanic : GetAllMechanics()) Validate(*mechanic);
  for (const auto& worker : _helpers.GetAllCommunicators()) Validate(*worker);
  for (const auto& receiver : _inputReceivers) Validate(*receiver);
}

void LevelSession::Validate(const LevelComponentAccessor& component) const {
  const auto demand = [&](const auto& registry, const std::vector<const Kind*>& required) {
    for (const Kind* kind : required) {
      // Stops at the first missing type, so the message names one even if several are absent.
      if (registry.Find(*kind)) continue;
      throw std::runtime_error("A required type of (" + std::string(component.GetKind().Name()) +
                               ") is missing: " + std::string(kind->Name()));
    }
  };
  demand(_communication, component.GetRequiredCommunicators());
  demand(_helpers, component.GetRequiredWorkers());
}

void LevelSession::Clean() {
  for (const auto& mechanic : GetAllMechanics()) mechanic->Clean();
  _communication.Clean();
  for (const auto& receiver : _inputReceivers) receiver->Clean();
}

bool LevelSession::HasPing() {
  return Callback && Callback->HasPing();
}

void LevelSession::Ping(std::shared_ptr<::Ping> ping) {
  // Without a routine the ping is dropped.
  if (Callback) Callback->Ping(std::move(ping));
}

void LevelSession::ExitSequenceOnlyIfActiveNow(const std::string& sequence) {
  if (Callback) Callback->ExitSequenceOnlyIfActiveNow(sequence);
}

void LevelSession::ExitSequence(const std::string& sequence) {
  if (Callback) Callback->ExitSequence(sequence);
}

std::vector<std::string> LevelSession::GetAllActiveSequenceIDs() {
  // The routine returns a copy made under a lock. The sequencer is read directly only while no
  // routine is attached.
  return Callback ? Callback->GetAllActiveSequenceIDs() : _sequencer.GetAllActiveSequenceIDs();
}

std::string LevelSession::GetAllActiveSequenceIdsAsAString() {
  return Callback ? Callback->GetAllActiveSequenceIdsAsAString() : std::string();
}
