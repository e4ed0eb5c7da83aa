/*
 * Turns zone updates into animations of single cells. Two package handlers pass an element's id
 * and its borders to one shared path, which derives an animation name from the four straight
 * borders and plays it on the element's rig. Diagonal borders don't affect the name; they help
 * decide which corner slots stay visible, and that is applied whenever the animation starts. A
 * formation first plays its sound and the board's own formation, then takes the same path with a
 * prefixed name.
 */
#include "level/view/board/ZoneViewExtension.h"

#include "engine/skeleton/Skeleton.h"
#include "level/engine/board/SquareLayout.h"
#include "level/rules/elements/HarvestCollector.h"
#include "level/rules/obstacles/FrostSpread.h"
#include "level/rules/obstacles/ObstaclePackages.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/board/KQCellElementView.h"
#include "presentation/audio/BaseAudioManager.h"

namespace {

constexpr const char* FormPrefix = "form_";

bool ContainsBorder(const std::vector<int>& borders, int direction) {
  return std::ranges::find(borders, direction) != borders.end();
}

/// Prefix of the rig's slot names; depends on the kind of zone.
std::string GetAttachmentPrefix(const CellElement* element) {
  return As<FrostSpread>(element) ? "frost" : As<HarvestZone>(element) ? "honey" : "";
}

// Hides the corner slots that aren't concave corners by setting their alpha to 0. It doesn't make
// a slot visible again, so the slots must have been reset before it runs. With the prefix "frost",
// the top right slot is looked up as "frost/frost_corner_TR"; a slot that the rig lacks is
// skipped.
void SetSlots(const std::vector<int>& borders, Skeleton& skeleton, const std::string& prefix) {
  const auto visible = ZoneViewExtension::GetInnerCorners(borders);
  for (const char* corner : {"TR", "BR", "BL", "TL"}) {
    if (std::ranges::find(visible, corner) != visible.end()) continue;
    Color* tint = skeleton.SlotTint(prefix + "/" + prefix + "_corner_" + corner);
    if (tint) tint->A = 0;
  }
}

}  // namespace

ZoneViewExtension::ZoneViewExtension() {
  using Mark = PackageHandlers::Mark;
  Packages.On<ZoneDisplayUpdate>([this](const ZoneDisplayUpdate& update, const WatcherPtr&, const Mark&) {
    Display(update.ElementId, "", update.AvailableBorders);
  });
  Packages.On<ZoneFormUpdate>([this](const ZoneFormUpdate& update, const WatcherPtr&, const Mark&) {
    BaseAudioManager::PlayAudio("anim_zone_form");
    // The cast isn't checked at run time, so this extension must belong to a MatchThreeBoardView.
    static_cast<MatchThreeBoardView&>(*Accessor).DoFormation(update);
    if (update.ElementToForm) Display(update.ElementToForm->UniqueId(), FormPrefix, update.AvailableBorders);
  });
}

std::string ZoneViewExtension::GetLocationString(const std::vector<int>& borders) {
  // Indexed by the sum of the side bits below, so the order of the names must match those bits.
  static constexpr const char* names[] = {
      "full",
      "bottom",
      "top",
      "river_h_middle",
      "left_side",
      "left_corner_bottom",
      "left_corner_top",
      "river_h_left",
      "right_side",
      "right_corner_bottom",
      "right_corner_top",
      "river_h_right",
      "river_v_middle",
      "river_v_bottom",
      "river_v_top",
      "1x1",
  };
  const auto bit = [&](int direction, int value) { return ContainsBorder(borders, direction) ? value : 0; };
  // Top and left give 2 + 4 = 6, "left_corner_top". No straight border gives 0, "full"; all four
  // give 15, "1x1".
  return names[bit(SquareDirection::Bottom, 1) + bit(SquareDirection::Top, 2) +
               bit(SquareDirection::Left, 4) + bit(SquareDirection::Right, 8)];
}

std::vector<std::string> ZoneViewExtension::GetInnerCorners(const std::vector<int>& borders) {
  struct Corner {
    const char* Name;
    int Vertical, Horizontal, Between;
  };
  static constexpr Corner corners[] = {
      {"TR", SquareDirection::Top, SquareDirection::Right, SquareDirection::TopRight},
      {"BR", SquareDirection::Bottom, SquareDirection::Right, SquareDirection::BottomRight},
      {"BL", SquareDirection::Bottom, SquareDirection::Left, SquareDirection::BottomLeft},
      {"TL", SquareDirection::Top, SquareDirection::Left, SquareDirection::TopLeft},
  };
  std::vector<std::string> inner;
  for (const Corner& corner : corners) {
    // With only TopRight in the borders, "TR" is a concave corner. If Top or Right is there too,
    // the zone ends at that side and the corner isn't listed.
    if (!ContainsBorder(borders, corner.Vertical) && !ContainsBorder(borders, corner.Horizontal) &&
        ContainsBorder(borders, corner.Between)) {
      inner.emplace_back(corner.Name);
    }
  }
  return inner;
}

void ZoneViewExtension::Display(int elementId, const std::string& prefix, const std::vector<int>& borders) {
  KQCellElementView* view = KQCellElementView::Of(Accessor->GetElementView(elementId));
  if (!view || !view->SpineAdapter->Animation) return;
  const std::string name = prefix + GetLocationString(borders);
  PlayDirectPauseAnimation(name, *view, borders);
}

void ZoneViewExtension::PlayDirectPauseAnimation(const std::string& name, KQCellElementView& view,
                                                 const std::vector<int>& borders) {
  SpineDisplayAdapter& adapter = *view.SpineAdapter;
  const SpineAnimationBundlePtr bundle = adapter.MakeBundlesWithDirectAnimations({name}, {});
  bundle->DoesHoldPoseUntilInterrupt = true;
  // Each animation resets the slots' visibility when it starts.
  bundle->OnAnimationStartAction = [borders, view = Handle<KQCellElementView>(&view)](const auto&) {
    // The animation may start after a form animation has ended, so the view is checked again and
    // its element is read only now.
    Skeleton* skeleton = view ? view->SpineAdapter->Skel() : nullptr;
    if (skeleton) SetSlots(borders, *skeleton, GetAttachmentPrefix(view->LastElement.get()));
  };
  const SpineAnimationBundlePtr playing = adapter.Animation->GetActiveBundle();
  // Recognizes a form animation by the prefix that Display puts before its name. No active bundle,
  // or one without animations, counts as not forming.
  const bool isForming = playing && !playing->AnimationIds.empty() &&
                         playing->AnimationIds.front()->SpineId.starts_with(FormPrefix);
  // A running form animation is played to its end; the new shape follows.
  if (!isForming) adapter.RemoveAllPersistantAnimations();
  adapter.Animation->AddPersistantBundleAtPriority(bundle, 99, !isForming);
}
