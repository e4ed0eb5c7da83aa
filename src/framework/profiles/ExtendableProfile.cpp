/*
 * Detects changes by comparing a compact export with the last saved text, stripped of whitespace.
 */
#include "framework/profiles/ExtendableProfile.h"

#include "framework/profiles/Helper.h"
#include "framework/profiles/ProfileParser.h"

bool ExtendableProfile::Save(const std::function<void(const std::string& text)>& saveAction,
                             bool changeFileVersion) {
  if (ProfileParser::ExportProfile(*this, true) == _save) return false;
  SaveVersion* version = GetVersion();
  // Raised after the comparison, so that it can't itself cause a save.
  if (version && changeFileVersion) ++version->FileNumber;
  const std::string text = ProfileParser::ExportProfile(*this, false);
  saveAction(text);
  // If the action throws, the old text stays and the next call tries again.
  SetOptionalRecentSave(text);
  return true;
}

void ExtendableProfile::SetOptionalRecentSave(const std::string& text) {
  _save = Helper::RemoveWhitespace(text);
}
