/*
 * Sends the shared combo count in a package and then sets it back to zero, so each run of matches
 * is reported once. A count of zero sends nothing.
 */
#include "level/match3/matching/BigMatchFeedbackMechanic.h"

#include "level/match3/matching/MatchCommunicator.h"

void BigMatchFeedbackPackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("Level", Level);
  fields("ShouldSuppressAnimation", ShouldSuppressAnimation);
}

BigMatchFeedbackMechanic::BigMatchFeedbackMechanic() {
  AddRequiredCommunicator<MatchCommunicator>();
}

bool BigMatchFeedbackMechanic::Act() {
  auto& matches = *GetCommunicator<MatchCommunicator>();
  if (matches.MatchComboNumber > 0) {
    auto package = std::make_shared<BigMatchFeedbackPackage>();
    package->Level = matches.MatchComboNumber;
    SendPackage(std::move(package));
    matches.ResetMatchCombo();
  }
  return false;
}
