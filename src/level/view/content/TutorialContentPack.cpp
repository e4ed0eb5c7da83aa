/*
 * Finds the panel templates of a tutorial and loads the packs that hold them. Both the loading and
 * the lookup put the class's prefix before a tutorial id and compare the result with the states
 * that a pack's entries require. LoadTutorialContentForIds comes first, since GetObjectSet only
 * reads the packs and starts no loading. Subclasses change the prefix or the way in which a
 * matching entry yields its panels.
 */
#include "level/view/content/TutorialContentPack.h"

#include <algorithm>

#include "context/DeviceInfo.h"

namespace {

bool Requires(const DynamicPrefabLoader::Content& content, const std::string& state) {
  return std::ranges::find(content.RequiredState, state) != content.RequiredState.end();
}

}  // namespace

void TutorialContentPack::Describe(Fields& fields) {
  fields("Prefabs", Prefabs);
}

void TutorialExplanationContent::Describe(Fields& fields) {
  fields("AvailableContent", AvailableContent);
}

void TutorialExplanationContent::OnCreate() {
  DynamicPrefabLoader::SetDefaultParent(AvailableContent, Object());
  _loader = std::make_unique<DynamicPrefabLoader>([this] { return AvailableContent; }, nullptr,
                                                  "TutorialContent", false);
  _loader->WillLoadAsync = DeviceInfo::AllowAsyncLoading;
  _loader->WillUnloadAssets = DeviceInfo::AllowUnloading;
}

void TutorialExplanationContent::OnDestroy() {
  if (_loader) _loader->Destroy();
}

void TutorialExplanationContent::LoadTutorialContentForIds(const std::vector<std::string>& ids) {
  for (const auto& pack : AvailableContent) {
    const bool isWanted = std::ranges::any_of(pack->Contents, [&](const auto& content) {
      return std::ranges::any_of(
          ids, [&](const std::string& id) { return Requires(*content, GetTutorialPrefix() + id); });
    });
    // One matching entry is enough to load its whole pack.
    if (isWanted) _loader->ForceImmediateLoadOfPack(*pack);
  }
}

TutorialExplanationContent::PanelList TutorialExplanationContent::GetObjectSet(const std::string& key) const {
  for (const auto& pack : AvailableContent) {
    const DynamicPrefabLoader::Content* match = nullptr;
    for (const auto& content : pack->Contents) {
      // There is no early exit, so if several entries of a pack match, the last one is used.
      if (Requires(*content, GetTutorialPrefix() + key)) match = content.get();
    }
    if (!match) continue;
    if (PanelList panels = GetPanels(*match); !panels.empty()) return panels;
  }
  return {};
}

TutorialExplanationContent::PanelList TutorialExplanationContent::GetPanels(
    const DynamicPrefabLoader::Content& content) const {
  // The cast gives null both for a missing behavior and for one of another type; either way the
  // list is empty.
  const auto* pack = dynamic_cast<const TutorialContentPack*>(content.OptionalContentBehavior.Get());
  return pack ? pack->Prefabs : PanelList{};
}

TutorialExplanationContent::PanelList TutorialAnimatedContent::GetPanels(
    const DynamicPrefabLoader::Content& content) const {
  return content.Asset && content.Prefab ? PanelList{content.Prefab} : PanelList{};
}
