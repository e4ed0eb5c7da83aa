/*
 * Handles the player's answer in two steps. The input receiver stores the event in the shared
 * communicator, and the mechanic later takes it from there, announces it, and either applies the
 * boosters and leaves the active sequence or ends the game.
 */
#include "level/match3/boosters/ContinueGameMechanic.h"

#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/LevelSequence.h"
#include "level/match3/boosters/Booster.h"
#include "level/match3/boosters/BoosterUsedUpdate.h"

void ContinueGameEvent::Describe(Fields& fields) {
  InputEvent::Describe(fields);
  fields("DidInsertCoinForContinue", DidInsertCoinForContinue);
  fields("RequestedBoosterAddition", RequestedBoosterAddition);
}

void ContinueGameUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("ContinueEvent", ContinueEvent);
}

ContinueGameInputReceiver::ContinueGameInputReceiver() {
  AllowedInputTypes.push_back(ContinueGameEvent::CLASS_ID);
  AddRequiredCommunicator<ContinueGameCommunicator>();
}

bool ContinueGameInputReceiver::ProcessInput(const std::shared_ptr<InputEvent>& input) {
  if (!As<ContinueGameEvent>(input.get()) || !IsRequiredSessionActive()) return false;
  // Replaces an earlier answer that the mechanic hasn't taken yet.
  GetCommunicator<ContinueGameCommunicator>()->RequestedEvent =
      std::static_pointer_cast<ContinueGameEvent>(input);
  return true;
}

ContinueGameMechanic::ContinueGameMechanic() {
  AddRequiredCommunicator<ContinueGameCommunicator>();
  AddRequiredCommunicator<MoveLimitCommunicator>();
  AddRequiredCommunicator<BoosterCommunicator>();
}

bool ContinueGameMechanic::Act() {
  // Taking the request also clears it, so one answer is handled once and the next `Act` returns
  // false until another arrives.
  const auto request = std::exchange(GetCommunicator<ContinueGameCommunicator>()->RequestedEvent, nullptr);
  if (!request) return false;
  auto package = std::make_shared<ContinueGameUpdate>();
  package->ContinueEvent = request;
  // Sent before the boosters are used, because its id becomes the parent of their packages.
  const std::string referenceId = SendPackage(std::move(package));
  if (request->DidInsertCoinForContinue) {
    UseBoosters(request->RequestedBoosterAddition, referenceId);
    AssociatedSequence->SequenceExiter()->CommandActiveSequenceToExit();
  } else {
    ForceGamePlaySequenceEnd();
  }
  return true;
}

void ContinueGameMechanic::UseBoosters(const std::vector<std::string>& boosterIds,
                                       const std::string& referenceId) {
  // There is no target cell here, so a booster that needs one has to refuse.
  const MidGameBoosterActivationInformation information{nullptr, referenceId, AssociatedSequence};
  for (const std::string& id : boosterIds) {
    const std::shared_ptr<Booster> booster = GetCommunicator<BoosterCommunicator>()->Factory->Make(id);
    // An unknown id or a booster that refuses is skipped without an update, and the remaining ids
    // are still tried.
    if (!booster || !booster->Use(Booster::Time::Post, &information, GetCommunication(), GetWorkerAccessor(),
                                  AssociatedSequence, referenceId)) {
      continue;
    }
    SendPackage(std::make_shared<BoosterUsedUpdate>(id), referenceId);
  }
}
