#pragma once

#include "engine/core/EngineObject.h"
#include "presentation/skeletons/SpineDisplayAdapter.h"

/// A character that plays requested animations, and an idle animation between them. Requests to a disabled
/// view wait until it is enabled.
class SimpleSpineView : public Component {
 public:
  static constexpr const char* ClassName = "SimpleSpineView";
  using Action = std::function<void()>;
  enum class SimpleAnimation { Default };

  struct SimpleSpineViewInitData {
    std::string UniqueId;
    /// Default: `SimpleAnimation`.
    std::optional<::AnimationEnum> AnimationType;
    /// Initial and idle animation. Negative: the first one of the enum.
    int StartingAnimation = -1;
    /// Returns the rig's name of an animation. If empty, "default" is played for all animations.
    std::function<std::string(int animation)> ConvertAnimToString;
    /// Negative: the starting animation.
    int PersistantAnimation = -1;
    std::string Skin;
    /// Loads the rig from the character content instead of the template.
    bool NeedsAsset = false;
    bool DoesInterruptAll = false;
    bool SetAlphaZeroAtInitialize = false;
    bool AllowReInitialization = false;
    bool UseStaticSpineIfAvailable = false;
  };

  void Describe(Fields& fields) override { fields("SpineAdapter", *SpineAdapter); }

  void Initialize(SimpleSpineViewInitData data, Action onCompleteInitialize = {});
  void Play(int animation, Action completion = {});
  void SetAlphaZero() { SpineAdapter->SetAlpha(0); }
  void SetAlphaOne() { SpineAdapter->SetAlpha(1); }

  bool IsInitialized() const { return _isInitialized; }

  std::shared_ptr<SpineDisplayAdapter> SpineAdapter = std::make_shared<SpineDisplayAdapter>();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void StartSafe_Initialize(const SimpleSpineViewInitData& data);
  void WhenEnabled(Action action);

  bool _isInitialized = false;
  std::vector<Action> _onEnable;
};

template <>
struct EnumNames<SimpleSpineView::SimpleAnimation> {
  static constexpr const char* Names[] = {"Default"};
};
