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

/// Button of a map node. Created by its world's section, and updated when the progress or the catalogue
/// changes.
class BaseNodeButton : public Component {
 public:
  using Action = std::function<void()>;

  float DelayBeforeNodeActivate = 0, DelayAfterNodeActivate = 0.3f;
  Handle<Animator> Animate;
  Handle<::Button> Button;
  std::shared_ptr<::NodeProfile> NodeProfile;
  std::shared_ptr<KQWorldProfile> WorldProfile;
  /// First level of the node. Null before `LoadWithProfiles`.
  std::shared_ptr<::MiniLevelProfile> MiniLevelProfile;
  UniverseProgressModule* ProgressModule = nullptr;
  NodeLocation Index;

  void Describe(Fields& fields) override;

  virtual void LoadWithProfiles(std::shared_ptr<::MiniLevelProfile> level,
                                std::shared_ptr<KQWorldProfile> world, std::shared_ptr<::NodeProfile> node,
                                UniverseProgressModule& progress);
  virtual bool NodeIsLocked() = 0;
  virtual bool NodeIsInteractable() = 0;
  /// Handles a tap.
  virtual void OnClick();

  const NodeLocation& GetNodeIndex() const { return Index; }
  void AnimateActivatedNode(Action onCompletion);

 protected:
  void OnFirstFrame() override;

  virtual void LoadSettings() {}
  /// Shows the node's current state, without the changes that the return from a level will animate.
  virtual void PrepareAndSetStateAlterations() = 0;
  virtual std::string GetPressAnimation() = 0;
  virtual std::string GetActivateState() const = 0;
  /// Called if the player has a life or unlimited lives.
  virtual void HaveEnoughtLivesAction() = 0;

  void CheckForOutOfLives();
  std::shared_ptr<SagaMapProgressProfile> Progress() const;
  /// Calls the action with 0 to count - 1, every `step` seconds.
  Routine DoInTurn(int count, float step, std::function<void(int)> action, float delayAtEnd,
                   Action onCompletion);

 private:
  Routine Activate(Action onCompletion);
};
