/*
 * Implements the additional actions that an effect's template can list as JSON objects. An
 * extension describes its settings as fields, and its Play starts board hops, a nested flash
 * effect or the delayed end of the effect itself. The converter at the end maps a ClassId to its
 * class, so a new extension must be registered there before templates can name it.
 */
#include "level/view/vfx/VFXViewExtension.h"

#include "context/KQHelperEngine.h"
#include "framework/profiles/ProfileConverter.h"
#include "level/view/vfx/HopEffect.h"
#include "level/view/vfx/VFXConstants.h"
#include "level/view/vfx/VFXContent.h"

template <>
struct EnumNames<VFXBoardRippleHopExtension::RippleType> {
  // In the order of the enum's constants, since a name's index is its value.
  static constexpr const char* Names[] = {"Line", "Area", "Board", "AffectedAreaOnly"};
};

void VFXViewExtension::Describe(Fields& fields) {
  ExtendableProfile::Describe(fields);
  fields("DelayBeforeStart", DelayBeforeStart);
}

void VFXBoardShakeExtension::Describe(Fields& fields) {
  VFXViewExtension::Describe(fields);
  fields("DoesAdditionalBoardRipple", DoesAdditionalBoardRipple);
}

void VFXBoardShakeExtension::Play(VFXView&, const VFXInputPtr& input) {
  if (!input) return;
  if (DoesAdditionalBoardRipple) {
    HopEffect::BoardShakeHop(*input, "");
  } else {
    HopEffect::BoardShakeEffect(*input);
  }
}

void VFXBoardFlashExtension::Play(VFXView&, const VFXInputPtr&) {
  VFXContent::PlayVfx(VFXConstants::VFX_Flash, nullptr);
}

void VFXBoardRippleHopExtension::Describe(Fields& fields) {
  VFXViewExtension::Describe(fields);
  fields("Type", Type);
  fields("DelayBetweenSteps", DelayBetweenSteps);
  fields("OptionalOverrideAnimation", OptionalOverrideAnimation);
}

void VFXBoardRippleHopExtension::Play(VFXView& view, const VFXInputPtr& input) {
  if (!input) return;
  // An unknown name gives -1, which equals no RippleType, so no hops start below.
  const auto type = KQHelperEngine::SafeEnumParse(Type, static_cast<RippleType>(-1));
  const HopEffect hop(view, input, OptionalOverrideAnimation, DelayBetweenSteps);
  for (const VFXInput::Ripple& ripple : input->OptionalRipples) {
    // Board needs no starting cell, so it comes before the check of Start. It runs once per
    // ripple, thus not at all without ripples.
    if (type == RippleType::Board) HopEffect::BoardShakeHop(*input, OptionalOverrideAnimation);
    if (!ripple.Start) continue;
    if (type == RippleType::Line) {
      hop.RippleLineClearHop(*ripple.Start, ripple.Directions);
    } else if (type == RippleType::Area) {
      hop.RippleAreaClearHop(*ripple.Start, ripple.BaseEffectDepth, ripple.FinishingDepth);
    } else if (type == RippleType::AffectedAreaOnly && ripple.Directions.empty()) {
      // Passes 0 and BaseEffectDepth as depths, where Area passes BaseEffectDepth and
      // FinishingDepth.
      hop.RippleAreaClearHop(*ripple.Start, 0, ripple.BaseEffectDepth);
    } else if (type == RippleType::AffectedAreaOnly) {
      hop.RippleAffectedLineClearHop(*ripple.Start, ripple.Directions);
    }
  }
}

void VFXDestroyExtension::Describe(Fields& fields) {
  VFXViewExtension::Describe(fields);
  fields("DelayBeforeDestroySelf", DelayBeforeDestroySelf);
}

void VFXDestroyExtension::Play(VFXView& view, const VFXInputPtr&) {
  // ForceDestroy also ends effects with DoesStayAlive.
  view.Delay([&view] { view.ForceDestroy(); }, DelayBeforeDestroySelf);
}

const std::shared_ptr<const BaseProfileConverter>& KQVFXViewExtensionConfig::Converter() {
  // Built on the first call and shared by later ones.
  static const std::shared_ptr<const BaseProfileConverter> converter = [] {
    auto made = std::make_shared<ClassIdJsonConverter<VFXViewExtension>>();
    made->AddClassIdConverter<VFXBoardShakeExtension>();
    made->AddClassIdConverter<VFXBoardFlashExtension>();
    made->AddClassIdConverter<VFXBoardRippleHopExtension>();
    made->AddClassIdConverter<VFXDestroyExtension>();
    return made;
  }();
  return converter;
}
