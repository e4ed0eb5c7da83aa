#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/animation/Animator.h"
#include "engine/widgets/Button.h"
#include "meta/catalogue/NodeLocation.h"

class KQWorldProfile;
class MiniLevelProfile;
class SagaMapProgressProfile;
class UniverseProgressModule;

/// A place on the map that can be tapped. Its world's section makes it, binds it to its node and binds it
/// anew when progress or catalogue change.
class BaseNodeButton : public Component {
 public:
  using Action = std::function<void()>;

  float DelayBeforeNodeActivate = 0, DelayAfterNodeActivate = 0.3f;
  Handle<Animator> Animate;
  Handle<::Button> Button;
  std::shared_ptr<::NodeProfile> NodeProfile;
  std::shared_ptr<KQWorldProfile> WorldProfile;
  /// The node's first level; null while it isn't loaded.
  std::shared_ptr<::MiniLevelProfile> MiniLevelProfile;
  UniverseProgressModule* ProgressModule = nullptr;
  NodeLocation Index;

  void Describe(Fields& fields) override;

  virtual void LoadWithProfiles(std::shared_ptr<::MiniLevelProfile> level,
                                std::shared_ptr<KQWorldProfile> world, std::shared_ptr<::NodeProfile> node,
                                UniverseProgressModule& progress);
  virtual bool NodeIsLocked() = 0;
  virtual bool NodeIsInteractable() = 0;
  /// The tap.
  virtual void OnClick();

  const NodeLocation& GetNodeIndex() const { return Index; }
  void AnimateActivatedNode(Action onCompletion);

 protected:
  void OnFirstFrame() override;

  virtual void LoadSettings() {}
  /// Its state on the map, and whether the way back from a level will still animate it.
  virtual void PrepareAndSetStateAlterations() = 0;
  virtual std::string GetPressAnimation() = 0;
  virtual std::string GetActivateState() const = 0;
  /// With a life left.
  virtual void HaveEnoughtLivesAction() = 0;

  void CheckForOutOfLives();
  std::shared_ptr<SagaMapProgressProfile> Progress() const;
  /// One step after the other, each that much later than the one before.
  Routine DoInTurn(int count, float step, std::function<void(int)> action, float delayAtEnd,
                   Action onCompletion);

 private:
  Routine Activate(Action onCompletion);
};
