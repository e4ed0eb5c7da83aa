#pragma once

#include "engine/core/EngineObject.h"
#include "presentation/skeletons/SpineDisplayAdapter.h"

/// A character that idles and plays what it is asked to. While it is disabled, requests wait for the next
/// enabling.
class SimpleSpineView : public Component {
 public:
  static constexpr const char* ClassName = "SimpleSpineView";
  using Action = std::function<void()>;
  enum class SimpleAnimation { Default };

  struct SimpleSpineViewInitData {
    std::string UniqueId;
    /// None: `SimpleAnimation`.
    std::optional<::AnimationEnum> AnimationType;
    /// The first pose, and what it idles with. Below 0: the first of the enum.
    int StartingAnimation = -1;
    /// None: the rig calls everything "default".
    std::function<std::string(int animation)> ConvertAnimToString;
    /// Below 0: the idle animation.
    int PersistantAnimation = -1;
    std::string Skin;
    /// The rig comes from the characters' content, not from the template.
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
