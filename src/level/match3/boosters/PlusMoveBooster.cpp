/*
 * Adds moves to the level's limit and reports the new total in a package. For a booster chosen
 * before the level, CreateBoosterPreTimeUpdate returns that package. For one that continues the
 * game, Use sends it through the sequence. Both paths share AddAdditionalMoves.
 */
#include "level/match3/boosters/PlusMoveBooster.h"

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/LevelSequence.h"
#include "level/match3/boosters/ContinueGameMechanic.h"

void PlusBoosterUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("Moves", Moves);
}

PlusMoveBooster::PlusMoveBooster() {
  AppendId("plus-moves");
  AddActivationType(Time::Pre);
  AddActivationType(Time::Post);
}

std::shared_ptr<Booster> PlusMoveBooster::Copy() const {
  std::shared_ptr<Booster> copy = Booster::Copy();
  // The cast is unchecked and relies on Booster::Copy returning a PlusMoveBooster.
  static_cast<PlusMoveBooster&>(*copy).AdditionalMoves = AdditionalMoves;
  return copy;
}

std::shared_ptr<UpdatePackage> PlusMoveBooster::CreateBoosterPreTimeUpdate(LevelCommunicationAccessor& comm,
                                                                           LevelWorkerAccessor&) {
  return MakePackage(AddAdditionalMoves(comm, true));
}

bool PlusMoveBooster::Use(Time activationTime, const MidGameBoosterActivationInformation* input,
                          LevelCommunicationAccessor& comm, LevelWorkerAccessor& work,
                          LevelSequence* sequence, const std::string& referenceId) {
  if (!Booster::Use(activationTime, input, comm, work, sequence, referenceId)) return false;
  // A Pre activation adds nothing here, because CreateBoosterPreTimeUpdate adds those moves and
  // they would otherwise count twice.
  if (activationTime == Time::Post) sequence->SendPackage(MakePackage(AddAdditionalMoves(comm, false)), "");
  return true;
}

int PlusMoveBooster::AddAdditionalMoves(LevelCommunicationAccessor& comm, bool isPreLevel) const {
  auto* limit = comm.GetCommunicator<MoveLimitCommunicator>();
  limit->AddMoves(AdditionalMoves, isPreLevel);
  auto* more = isPreLevel ? nullptr : comm.GetCommunicator<ContinueGameCommunicator>();
  // Counts only the moves added to continue: two uses with 5 moves each raise it by 10. The count
  // is skipped if the communicator is absent.
  if (more) more->NumberOfContinuedMoves += AdditionalMoves;
  return limit->GetMoves();
}

std::shared_ptr<PlusBoosterUpdate> PlusMoveBooster::MakePackage(int moves) const {
  auto package = std::make_shared<PlusBoosterUpdate>();
  package->Moves = moves;
  return package;
}
