/*
 * Stores levels and their summaries, and moves level data between profiles when a level is
 * converted to another setup.
 */
#include "level/engine/profiles/LevelProfile.h"

void LevelProfile::Describe(Fields& fields) {
  ExtendableProfile::Describe(fields);
  fields("SchemaVersion", SchemaVersion);
  fields("Version", Version);
  fields("UniqueIdentifier", UniqueIdentifier);
}

bool LevelProfile::UpgradeSchemaVersion() {
  // Any difference counts, so a higher number is also set to this code's version and reported as a
  // change.
  const bool isOld = SchemaVersion != CodeVersion();
  SchemaVersion = CodeVersion();
  return isOld;
}

void LevelProfile::ReplaceDataWithProfile(const LevelProfile& other) {
  const std::shared_ptr<BoardProfile> board = other.GetBoardProfile();
  // The board is copied so that later edits to one level don't reach the other. The attached setup
  // is not taken over.
  SetBoardProfile(board ? board->Copy() : nullptr);
  UniqueIdentifier = other.UniqueIdentifier;
  Version.FileNumber = other.Version.FileNumber;
  SchemaVersion = other.SchemaVersion;
}

void MiniLevelProfile::Describe(Fields& fields) {
  ExtendableProfile::Describe(fields);
  fields("UniqueIdentifier", UniqueIdentifier);
  fields("Description", Description);
  fields("LongDescription", LongDescription);
  fields("Setup", Setup);
}

std::shared_ptr<MiniLevelProfile> MiniLevelProfile::Copy() const {
  // Make is virtual, so the copy can have the subclass's type. The setup is shared with the
  // original.
  std::shared_ptr<MiniLevelProfile> copy = Make();
  copy->UniqueIdentifier = UniqueIdentifier;
  copy->Description = Description;
  copy->LongDescription = LongDescription;
  copy->Setup = Setup;
  return copy;
}
