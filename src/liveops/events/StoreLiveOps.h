#pragma once

#include "liveops/events/LiveOpsExtension.h"
#include "liveops/events/LiveOpsPrompt.h"
#include "meta/store/Product.h"

/// Product sold by an event.
class ProductLiveOpsExtension : public LiveOpsExtension {
 public:
  static constexpr const char* CLASS_ID = "ProductLiveOpsExtension";
  /// The purchase ends the event.
  bool IsOneTimePurchase = true;
  /// Content id of the prompt that the coin store uses for its banner.
  std::string StoreDisplayPromptId;
  /// Any id that `StoreManager::GetProduct` accepts. Ignored if OverrideProduct is set.
  std::string ExternalProductId;
  std::shared_ptr<Product> OverrideProduct;
  /// The external product if the event's own Variables have it. The store only has it during the event. Set
  /// when the event is read.
  std::shared_ptr<const Product> OwnProduct;

  ProductLiveOpsExtension() : LiveOpsExtension(CLASS_ID) {}
  bool IsExtensionValid() const override { return OverrideProduct || !ExternalProductId.empty(); }
  /// Returns null if there is none.
  std::shared_ptr<const Product> GetProduct() const;
  void Describe(Fields& fields) override;
};

/// Character shown with an offer.
class CharacterConfiguration : public Describable {
 public:
  bool IsEnabled = true;
  std::string RigName, SkinName;
  /// Animations for the message and for the store's banner.
  std::string AnimationName, StoreBannerAnimationName;

  bool HasCustomCharacter() const { return !RigName.empty() && !SkinName.empty() && !AnimationName.empty(); }
  void Describe(Fields& fields) override;
};

/// Advertises the event's product in a message and on a banner in the coin store.
class PromoLiveOpsPrompt : public SimpleLiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "PromoLiveOpsPrompt";
  LiveOpsPromptButton BuyButton;
  LiveOpsPromptImage ImageForMessage, ImageForStoreSlot;
  /// Badge of the message and of the banner. Empty: none.
  LocalizedText SaleBadgeText;
  /// Text of the shopkeeper while the banner is shown.
  GroupedLocalizedText DialogueTextForStore;
  CharacterConfiguration Character;

  PromoLiveOpsPrompt() : SimpleLiveOpsPrompt(CLASS_ID) {}
  bool StartPrompt(LiveOpsEventTracker& tracker) override;
  bool IsMessageValid() const override { return !BuyButton.Action || BuyButton.Action->IsActionValid(); }
  void Describe(Fields& fields) override;
};

/// Buys the event's product.
class PurchaseLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "PurchaseLiveOpsPromptAction";
  /// Set by StartPrompt and then never null. Not serialized.
  std::shared_ptr<ProductLiveOpsExtension> Product;

  PurchaseLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "Action_Purchase") {}
  bool StartPrompt(LiveOpsEventTracker& tracker) override;
  /// Returns the price, or a placeholder until the device's store has responded. Ask again each frame.
  std::string GetButtonText() const;
  CostType GetCostType() const;

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};

/// Opens the coin store.
class OpenStoreLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "OpenStoreLiveOpsPromptAction";
  OpenStoreLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "") {}

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};
