/*
 * Builds the text that describes an objective to the player. GetDescription looks up the key
 * assembled by GetDescriptionKey, whose middle part comes from the subclass.
 */
#include "guidance/missions/model/Objective.h"

#include "framework/localization/LocalizationManager.h"

// The number is passed on only if it is positive. A missing manager or translation gives an empty
// text.
std::string Objective::GetDescription() const {
  const LocalizationManager* texts = LocalizationManager::Instance;
  if (!texts) return "";
  const TextArguments numbers =
      DescriptionNumber() > 0 ? TextArguments{DescriptionNumber()} : TextArguments();
  return texts->GetTranslation(texts->GetCurrentLanguage(), GetDescriptionKey(), numbers).value_or("");
}

void Objective::Describe(Fields& fields) {
  CopiedProfile::Describe(fields);
  fields("ProgressRequired", ProgressRequired);
  fields("ProgressPrereqs", ProgressPrereqs);
}

// A single condition describes itself, while several, or a single null one, share a general key.
// Without conditions, the full key becomes "mission_MISSION_OBJECTIVE_ERROR_".
std::string StateBasedObjective::LocalizedDescriptionKey() const {
  if (CompletionPrereqs.empty()) return "MISSION_OBJECTIVE_ERROR";
  return CompletionPrereqs.size() == 1 && CompletionPrereqs[0]
             ? CompletionPrereqs[0]->LocalizedDescriptionKey()
             : "OBJECTIVE_PREREQS";
}

void StateBasedObjective::Describe(Fields& fields) {
  Objective::Describe(fields);
  fields("CompletionPrereqs", CompletionPrereqs);
}
