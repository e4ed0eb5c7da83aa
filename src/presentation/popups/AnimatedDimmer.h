#pragma once

#include <functional>
#include <vector>

#include "engine/core/EngineObject.h"
#include "engine/resources/ObjectLink.h"
#include "engine/widgets/DimmingPlane.h"

/// A dark plane, for example behind popups and tutorials, with holes for highlighted elements.
class AnimatedDimmer : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "AnimatedDimmer";

  float VignetteFadeTime = 0.3f;
  /// Alpha of the visible plane.
  float VignetteAlpha = 1;
  /// A child that covers the screen.
  Handle<UiElement> Plane;
  /// An inactive object with a `PlaneHole`, used as a template.
  Handle<EngineObject> ExampleCutout;
  std::vector<Handle<EngineObject>> Cutouts;

  void Describe(Fields& fields) override;

  /// Stores the plane's alpha as the target for fading in, and hides the plane.
  void Prepare(float fadeTime);
  // The completion runs immediately if there is nothing to do, and also if the other fade interrupts this
  // one.
  void AnimateVignetteIn(Action completion = nullptr);
  void AnimateVignetteOut(Action completion = nullptr);
  /// Activates the transparent plane, or deactivates it, without a fade.
  void ChangeVignetteToState(bool isActive);
  void AddVignette() { ChangeVignetteToState(true); }
  void RemoveVignette() { ChangeVignetteToState(false); }
  /// Returns whether the plane is active and isn't fading out.
  bool IsActive() const;

  // Holes in the plane.
  // Position and size are in world coordinates.
  void PrepareVignetteCutout(Vec3 position, Vec2 size);
  /// The hole follows the rectangle.
  void PrepareVignetteCutout(const RectTransform& rect, float sizeFactor = 1);
  /// Creates a hole to be positioned by the caller. Returns null if `Plane` or `ExampleCutout` is missing.
  EngineObject* MakeCutout();
  /// For touches, the holes are closed immediately. If the plane is visible, soft ones fade out gradually.
  void RemoveVignetteCutouts();

 protected:
  void OnFrame() override;

 private:
  enum class Fade { None, In, Out };
  void StartFade(Fade fade, Action completion);
  void EndFade();
  void StepHoles();

  Fade _fade = Fade::None;
  float _fromAlpha = 0, _elapsed = 0;
  Action _completion;
  std::vector<Handle<PlaneHole>> _closingHoles;
};
