#pragma once

#include "liveops/events/LiveOpsExtension.h"
#include "liveops/events/LiveOpsPrompt.h"
#include "meta/store/Product.h"

/// An event that sells something.
class ProductLiveOpsExtension : public LiveOpsExtension {
 public:
  static constexpr const char* CLASS_ID = "ProductLiveOpsExtension";
  /// The event is over once the player bought it.
  bool IsOneTimePurchase = true;
  /// The content id of the prompt that the coin store shows as its banner.
  std::string StoreDisplayPromptId;
  /// What is sold: a product of the catalogue, by any of its ids, or one that only the event has. The second
  /// wins.
  std::string ExternalProductId;
  std::shared_ptr<Product> OverrideProduct;

  ProductLiveOpsExtension() : LiveOpsExtension(CLASS_ID) {}
  bool IsExtensionValid() const override { return OverrideProduct || !ExternalProductId.empty(); }
  /// Null when there is none.
  std::shared_ptr<const Product> GetProduct() const;
  void Describe(Fields& fields) override;
};

/// Who stands beside a promotion.
class CharacterConfiguration : public Describable {
 public:
  bool IsEnabled = true;
  std::string RigName, SkinName;
  /// In the message, and on the store's banner.
  std::string AnimationName, StoreBannerAnimationName;

  bool HasCustomCharacter() const { return !RigName.empty() && !SkinName.empty() && !AnimationName.empty(); }
  void Describe(Fields& fields) override;
};

/// Advertises what its event sells: as a message, and as a banner in the coin store.
class PromoLiveOpsPrompt : public SimpleLiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "PromoLiveOpsPrompt";
  LiveOpsPromptButton BuyButton;
  LiveOpsPromptImage ImageForMessage, ImageForStoreSlot;
  /// On the banner; empty: none.
  LocalizedText SaleBadgeText;
  /// What the shopkeeper says beside the banner.
  GroupedLocalizedText DialogueTextForStore;
  CharacterConfiguration Character;

  PromoLiveOpsPrompt() : SimpleLiveOpsPrompt(CLASS_ID) {}
  bool StartPrompt(LiveOpsEventTracker& tracker) override;
  bool IsMessageValid() const override { return !BuyButton.Action || BuyButton.Action->IsActionValid(); }
  void Describe(Fields& fields) override;
};

/// Buys what the event sells.
class PurchaseLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "PurchaseLiveOpsPromptAction";
  /// Found when the prompt starts; never null after that. Not part of the data.
  std::shared_ptr<ProductLiveOpsExtension> Product;

  PurchaseLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "Action_Purchase") {}
  bool StartPrompt(LiveOpsEventTracker& tracker) override;
  /// The price, which the phone's store may tell later: ask each frame.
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
