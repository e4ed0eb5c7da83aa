#pragma once

#include <functional>
#include <vector>

#include "engine/core/EngineObject.h"
#include "engine/resources/ObjectLink.h"
#include "engine/widgets/UiElement.h"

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
  /// An inactive object with a `PlaneHole`.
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

  /// In the world.
  void PrepareVignetteCutout(Vec3 position, Vec2 size);
  void PrepareVignetteCutout(const RectTransform& rect);
  void RemoveVignetteCutouts();

 protected:
  void OnFrame() override;

 private:
  enum class Fade { None, In, Out };
  void StartFade(Fade fade, Action completion);
  void EndFade();
  EngineObject* MakeCutout();

  Fade _fade = Fade::None;
  float _fromAlpha = 0, _elapsed = 0;
  Action _completion;
};
