#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

class RewardGrant;
class RewardableItemGroupView;

/// A picture and a short text with one button. Usually opened by the key of its template, without further
/// data.
class SimpleInfoPopup : public Popup {
 public:
  static constexpr const char* ClassName = "SimpleInfoPopup";
  Handle<Button> OkayButton;
  /// For texts set by the caller.
  Handle<Label> OptionalTitleLbl, OptionalBodyLbl;
  Handle<RewardableItemGroupView> OptionalRewards;

  void Describe(Fields& fields) override;
  /// Text keys.
  void SetTexts(const std::string& titleKey, const std::string& bodyKey);
  void ShowRewards(const std::vector<RewardGrant>& rewards);
  void OnStart() override;
};
