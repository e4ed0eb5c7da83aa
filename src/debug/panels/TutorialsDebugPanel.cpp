/*
 * Lists the known tutorials with their state and lets one of them be forced to appear. The choice
 * lives in the tutorial service as a preview, a copy without conditions, so the page itself keeps
 * no state and reads the service again when its rows are built. Reading the files again drops that
 * preview and hands freshly parsed defaults to the service.
 */
#include "debug/panels/TutorialsDebugPanel.h"

#include "framework/content/LiveOpsVariableDefaultsManager.h"
#include "framework/core/Services.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/KQProfileLoader.h"
#include "guidance/tutorials/TutorialManagerService.h"
#include "guidance/tutorials/TutorialViewManager.h"

namespace {

template <class T>
std::shared_ptr<T> ReadDefault() {
  const std::string name = LiveOpsVariableDefaultsManager::ConvertKeyToDefaultFileName(T::ContentVariableKey);
  const auto text = KQProfileLoader::Shared()->Load(name, "LiveOps/Defaults/");
  // Null if no text was loaded, so the parser sees only text that exists.
  return text ? ProfileParser::ImportProfile<T>(*text) : nullptr;
}

void ReadFiles(TutorialManagerService& tutorials) {
  tutorials.EditorTutorialPreview = nullptr;
  tutorials.Preview(ReadDefault<TutorialManagementDataProfile>(),
                    ReadDefault<TutorialManagementOptionSelectionProfile>());
}

/// Copies the tutorial without its conditions, such as being shown only once.
std::shared_ptr<TutorialSequence> MakeEager(const TutorialSequence& tutorial) {
  const auto copy = std::static_pointer_cast<TutorialSequence>(tutorial.Copy());
  // Changes only the copy, so the tutorial in the list keeps its conditions.
  copy->ConditionalTriggerOptions = {};
  return copy;
}

}  // namespace

void TutorialsDebugPanel::AddOptions() {
  auto& tutorials = Services::Need<TutorialManagerService>();
  ActionOption("Read Files Again", [this, &tutorials] {
    ReadFiles(tutorials);
    Load();
  });
  ActionOption("Tap one: it always comes at its place");
  ActionOption(Separator);
  for (const auto& [identifier, tutorial] : tutorials.GetTutorialSequencesByIdentifier()) {
    AddTutorial(identifier, tutorial);
  }
}

void TutorialsDebugPanel::AddTutorial(const std::string& identifier,
                                      const std::shared_ptr<TutorialSequence>& tutorial) {
  // A reference to the service's own pointer, so the callback below can replace the preview
  // itself.
  auto& preview = Services::Need<TutorialManagerService>().EditorTutorialPreview;
  const bool isChosen = preview && preview->Identifier == tutorial->Identifier;
  const bool isSeen = TutorialViewManager::HasSeenLimitedToOneTimeTutorial(tutorial->ConceptKey);
  const char* state = isChosen ? "always" : isSeen ? "seen" : "new";
  ActionOption(fmt::format("{} ({}): {}", identifier, tutorial->TriggerPoint, state),
               [this, &preview, tutorial, isChosen] {
                 // Tapping the chosen one clears the preview; tapping another replaces it, so one
                 // at most is forced.
                 preview = isChosen ? nullptr : MakeEager(*tutorial);
                 Load();
               });
}
