/*
 * Splits a world's nodes into small groups, stacks a section view for each and resizes its own
 * rectangle to hold them. BuildWorld fills the section data first and then attaches the views,
 * which node selection later searches.
 */
#include "ui/map/DebugWorldView.h"

#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "engine/widgets/Layout.h"
#include "meta/catalogue/WorldProfile.h"

void DebugWorldView::Describe(Fields& fields) {
  fields("DebugExampleSectionPrefab", DebugExampleSectionPrefab, FieldRule::Required);
}

void DebugWorldView::BuildSectionData(const KQWorldProfile& world) {
  AllSectionsData.clear();
  for (const auto& node : world.Nodes) {
    // Starts a new section for the first node and whenever the last one is full: 25 nodes give
    // sections of 10, 10 and 5.
    if (AllSectionsData.empty() || AllSectionsData.back().MainPathNodes.size() == NodesPerSection) {
      AllSectionsData.push_back({static_cast<int>(AllSectionsData.size()), nullptr, {}, {}});
    }
    AllSectionsData.back().MainPathNodes.push_back(node);
  }
}

void DebugWorldView::BuildWorld(std::shared_ptr<KQWorldProfile> profile, UniverseProgressModule& progress,
                                std::shared_ptr<ObjectTemplate>, const SerializedPrefabDictionary& nodes,
                                const NodeProfile*) {
  Profile = std::move(profile);
  if (!Profile) return;
  BuildSectionData(*Profile);
  float sectionHeight = 0;
  // The first section is created last, so that the layout puts it at the bottom.
  for (auto data = AllSectionsData.rbegin(); data != AllSectionsData.rend(); ++data) {
    EngineObject& made = HelperEngine::MakeFromPrefab(*DebugExampleSectionPrefab, &Object(), true);
    data->View = made.GetComponent<WorldSectionView>();
    if (data->View) data->View->LoadLevels(*data, Profile, progress, nodes);
    if (made.GetRect()) sectionHeight = PreferredSizeOf(*made.GetRect()).Y;
  }
  RectTransform& rect = *GetRect();
  const float before = rect.Size().Y, height = sectionHeight * static_cast<float>(AllSectionsData.size());
  rect.SetSize({rect.Size().X, height});
  // Moves up by half of the growth. With a centred pivot this keeps the bottom edge in place:
  // growing from 1000 to 3000 gives y = 1000.
  rect.SetAnchoredPosition({0, (height - before) / 2});
}

void DebugWorldView::SelectButtonForNodeLocation(const NodeLocation& location) {
  for (const WorldSectionViewData& data : AllSectionsData) {
    // Sections whose template gave no view are skipped, and an unknown location selects nothing.
    if (data.View && data.Contains(location)) return data.View->SelectButtonForNodeLocation(location);
  }
}
