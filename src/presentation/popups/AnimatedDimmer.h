#pragma once

#include <functional>
#include <vector>

#include "engine/core/EngineObject.h"
#include "engine/resources/ObjectLink.h"
#include "engine/widgets/DimmingPlane.h"

/// The dark plane behind popups and tutorials, with holes over what the player shall touch.
class AnimatedDimmer : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "AnimatedDimmer";

  float VignetteFadeTime = 0.3f;
  /// While it is up.
  float VignetteAlpha = 1;
  /// A child that covers the screen.
  Handle<UiElement> Plane;
  /// An inactive object with a `PlaneHole`. What lies below it, such as soft edges, fades with the plane.
  Handle<EngineObject> ExampleCutout;
  std::vector<Handle<EngineObject>> Cutouts;

  void Describe(Fields& fields) override;

  /// Takes the alpha that the plane was given in its template as the one to fade to, and hides it.
  void Prepare(float fadeTime);
  // The completion runs at once when there is nothing to do, and also when the other fade cuts in.
  void AnimateVignetteIn(Action completion = nullptr);
  void AnimateVignetteOut(Action completion = nullptr);
  /// At once, with alpha 0.
  void ChangeVignetteToState(bool isActive);
  void AddVignette() { ChangeVignetteToState(true); }
  void RemoveVignette() { ChangeVignetteToState(false); }
  /// Up or on its way.
  bool IsActive() const;

  // The holes of the dark plane.
  /// Place and size in the world.
  void PrepareVignetteCutout(Vec3 position, Vec2 size);
  /// Stays over the rectangle wherever that goes.
  void PrepareVignetteCutout(const RectTransform& rect, float sizeFactor = 1);
  /// For the caller to place. Null when the template has no example.
  EngineObject* MakeCutout();
  /// While the plane is up they close softly, and let no touches through meanwhile.
  void RemoveVignetteCutouts();

 protected:
  void OnFrame() override;

 private:
  enum class Fade { None, In, Out };
  void StartFade(Fade fade, Action completion);
  void EndFade();
  void StepHoles();
  void SetAlpha(float alpha);

  Fade _fade = Fade::None;
  float _fromAlpha = 0, _elapsed = 0;
  Action _completion;
  std::vector<Handle<PlaneHole>> _closingHoles;
};
