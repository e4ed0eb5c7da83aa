#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

class RewardGrant;
class RewardableItemGroupView;

/// A picture and a few words, with one button that closes it. Most are opened by their key alone.
class SimpleInfoPopup : public Popup {
 public:
  static constexpr const char* ClassName = "SimpleInfoPopup";
  Handle<Button> OkayButton;
  /// For callers that know more than the template.
  Handle<Label> OptionalTitleLbl, OptionalBodyLbl;
  Handle<RewardableItemGroupView> OptionalRewards;

  void Describe(Fields& fields) override;
  /// Keys of the tables.
  void SetTexts(const std::string& titleKey, const std::string& bodyKey);
  void ShowRewards(const std::vector<RewardGrant>& rewards);
  void OnStart() override;
};
