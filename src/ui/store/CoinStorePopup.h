/*
 * Declares the coin store popup and its shopkeeper. The popup is also the data source of its
 * scroller: it answers the list's questions from _activeProductsInOrder, which is rebuilt when the
 * store changes. Two entrance animations and one repeated animation are configured separately and
 * run on the rows in view.
 */
#pragma once

#include "presentation/skeletons/SimpleSpineView.h"
#include "ui/store/CoinStoreBuyOptionCell.h"
#include "ui/store/CoinStorePromo.h"
#include "ui/store/StoreUIController.h"

/// The shopkeeper.
class CoinStoreCharacterSpineView : public SimpleSpineView {
 public:
  static constexpr const char* ClassName = "CoinStoreCharacterSpineView";
  enum class State { UpAndSit, Idle, React };

  void InitializeView();
  // The popup calls this shortly after it has opened.
  void DoUpAndSitEnterAnimation() { Play(static_cast<int>(State::UpAndSit)); }
  void DoReactAnimation();
};
// The names must stay in the order of State, whose values are passed on as plain integers:
// UpAndSit is 0, Idle 1 and React 2.
template <>
struct EnumNames<CoinStoreCharacterSpineView::State> {
  static constexpr const char* Names[] = {"UpAndSit", "Idle", "React"};
};

/// Sells packs of coins and other items.
class CoinStorePopup : public BaseStorePopup, public RecyclingListSource {
 public:
  static constexpr const char* ClassName = "CoinStorePopup";

  /// Timing of an animation that plays on the visible rows one after the other.
  struct EnterAnimationConfiguration {
    // Both times are in seconds.
    float DelayBeforeActivation = 0, IntervalBetweenItems = 0;
    std::string AnimationName;
    void Describe(Fields& fields);
  };
  /// Timing of a repeated animation on all visible rows.
  struct IdleAnimationConfiguration {
    // In seconds. Intervals below 0.1 are treated as 0.1.
    float DelayBeforeActivation = 0, IntervalBetweenAnimations = 0;
    std::string ButtonAnimationName;
    void Describe(Fields& fields);
  };

  Handle<Label> TitleLbl;
  /// Hidden if the shopkeeper has nothing to say.
  Handle<EngineObject> DialogueCtn;
  Handle<Label> DialogueLbl;
  // Templates of the rows, by the product's `DisplayType`.
  Handle<CoinStoreBuyOptionCell> CoinsBuyOptionCell, TallCoinsBuyOptionCell, PromoCoinsBuyOptionCell;
  Handle<CoinStoreLiveOpsPromoWindow> PromoWindow;
  Handle<RecyclingList> Scroller;
  Handle<CoinStoreCharacterSpineView> PellCharacterSpineView;
  // The first plays on each row's CellAnimator, the second on the animator of its SaleTag; rows
  // without the animator are left still.
  EnterAnimationConfiguration EnterSkuConfiguration, EnterSaleConfiguration;
  IdleAnimationConfiguration IdleConfiguration;

  CoinStorePopup();
  void Describe(Fields& fields) override;
  void OnStart() override;
  void Populate(bool lacksCoins);
  void DidOpen() override;

  int GetNumberOfCells(RecyclingList& list) override {
    return static_cast<int>(_activeProductsInOrder.size());
  }
  float GetCellViewSize(RecyclingList& list, int dataIndex) override;
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

 protected:
  void OnEnable() override;

 private:
  // Identifier is also the key for the product's visual overrides. Sold is never null, since
  // Refresh only adds products it has found.
  struct ProductData {
    std::string Identifier;
    std::shared_ptr<const Product> Sold;
  };
  void Refresh();
  CoinStoreBuyOptionCell& GetOptionByProduct(const Product& product) const;
  std::vector<Handle<CoinStoreBuyOptionCell>> CellsInSight() const;
  Routine EnterCells(EnterAnimationConfiguration settings, bool isSaleTag);
  Routine Idle(IdleAnimationConfiguration settings);

  // Indexed by the scroller's dataIndex, so any change must be followed by ReloadData.
  std::vector<ProductData> _activeProductsInOrder;
  // The listener captures this popup, so the subscription is kept as a member and ends with it.
  Subscription _storeChanges;
};
