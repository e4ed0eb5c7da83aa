/*
 * Keeps one list of tutorial extension types, from which both the choices for editors and the JSON
 * converters are made. AllKinds passes the types to Kinds, which can create an object of each or
 * register each with a converter. A type added to that list is therefore both offered and
 * readable.
 */
#include "ui/tutorials/TutorialExtensionOptions.h"

#include "guidance/tutorials/OverlayTutorialExtensions.h"
#include "guidance/tutorials/TutorialSequence.h"
#include "level/view/tutorials/BoardInteractionTutorialExtension.h"
#include "ui/tutorials/BoosterInteractionTutorialExtension.h"
#include "ui/tutorials/UiTutorialExtensions.h"

namespace {

// Expands T once per type, in the order listed. Make needs every T to have a default constructor
// and to derive from TutorialExtension.
template <class... T>
struct Kinds {
  static std::vector<std::shared_ptr<TutorialExtension>> Make() { return {std::make_shared<T>()...}; }
  static void AddTo(ClassIdJsonConverter<NarrativeExtension>& converter) {
    (converter.AddClassIdConverter<T>(), ...);
  }
};
using AllKinds =
    Kinds<AnimatedPopupTutorialExtension, AreaShowcaseTutorialExtension, BannerTutorialExtension,
          BoardInteractionTutorialExtension, BoosterInteractionTutorialExtension, ButtonTutorialExtension,
          ClaimBoosterTutorialExtension, EmphasisComponentTutorialExtension, EnterGateTutorialExtension,
          Static3PanelPopupTutorialExtension, NavigatorSelectorTutorialExtension,
          ShopNodeButtonTutorialExtension, PopupWithButtonTutorialExtension,
          MysteryBoxRewardHighlightTutorialExtension, MysteryBoxPopupTutorialExtension,
          DiamondFragmentInventoryHighlightTutorialExtension>;

}  // namespace

std::vector<std::shared_ptr<TutorialExtension>> TutorialExtensionOptions::GetAllPossibleExtensions() {
  return AllKinds::Make();
}

OrderedMap<std::string, std::shared_ptr<TutorialExtension>>
TutorialExtensionOptions::GetAllPossibleByDisplayName() {
  OrderedMap<std::string, std::shared_ptr<TutorialExtension>> result;
  // The display name is the key, so two kinds need different names for both to appear.
  for (const auto& extension : AllKinds::Make()) result.Set(extension->GetDisplayName(), extension);
  return result;
}

ConverterList TutorialExtensionOptions::MakeConverters() {
  auto extensions = std::make_shared<ClassIdJsonConverter<NarrativeExtension>>();
  // Chat pages can be read from JSON, but they aren't in AllKinds and so aren't offered as
  // tutorial extensions.
  extensions->AddClassIdConverter<ChatPageNarrativeExtension>();
  AllKinds::AddTo(*extensions);
  auto steps = std::make_shared<ClassIdJsonConverter<NarrativeStep>>();
  steps->AddClassIdConverter<TutorialStep>();
  return {extensions, steps};
}
