/*
 * Runs the coin store popup and its shopkeeper. Populate starts listening to the store, and
 * Refresh turns the store's product identifiers into the list that the scroller reads by index.
 * The scroller then asks for the height and the cell of a row, and both answers rely on the same
 * choice of template. Each cell gets a buy action that makes the shopkeeper celebrate after a
 * completed purchase. Separate routines animate the visible rows while the popup is in use.
 */
#include "ui/store/CoinStorePopup.h"

#include "engine/core/ComponentClasses.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "liveops/events/StoreLiveOps.h"
#include "liveops/store/StoreManager.h"
#include "presentation/popups/StorePopups.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "ui/UiComponents.h"
#include "ui/store/PaymentSuccessPopup.h"

namespace {

const Logger logger("CoinStorePopup");
constexpr float SecondsBeforeGreeting = 0.5f;

/// Maps State to the rig's animation names.
std::string Convert(int state) {
  switch (static_cast<CoinStoreCharacterSpineView::State>(state)) {
    case CoinStoreCharacterSpineView::State::UpAndSit:
      return "arrive";
    case CoinStoreCharacterSpineView::State::React:
      return "celebrate";
    default:
      return "idle";
  }
}

}  // namespace

void CoinStoreCharacterSpineView::InitializeView() {
  // Populate calls this each time, but the view must only be set up once.
  if (IsInitialized()) return;
  SimpleSpineViewInitData data;
  data.UniqueId = "StorePell";
  data.AnimationType = AnimationEnum::Of<State>();
  data.StartingAnimation = static_cast<int>(State::Idle);
  data.ConvertAnimToString = Convert;
  data.DoesInterruptAll = true;
  data.SetAlphaZeroAtInitialize = true;
  Initialize(std::move(data));
}

void CoinStoreCharacterSpineView::DoReactAnimation() {
  // A purchase can finish at any later moment, so the reaction is skipped when the view isn't able
  // to play it.
  if (IsRunning() && IsInitialized()) Play(static_cast<int>(State::React));
}

void CoinStorePopup::EnterAnimationConfiguration::Describe(Fields& fields) {
  fields("DelayBeforeActivation", DelayBeforeActivation);
  fields("IntervalBetweenItems", IntervalBetweenItems);
  fields("AnimationName", AnimationName);
}

void CoinStorePopup::IdleAnimationConfiguration::Describe(Fields& fields) {
  fields("DelayBeforeActivation", DelayBeforeActivation);
  fields("IntervalBetweenAnimations", IntervalBetweenAnimations);
  fields("ButtonAnimationName", ButtonAnimationName);
}

void CoinStorePopup::Describe(Fields& fields) {
  BaseStorePopup::Describe(fields);
  fields("TitleLbl", TitleLbl, FieldRule::Required);
  fields("DialogueCtn", DialogueCtn, FieldRule::Required);
  fields("DialogueLbl", DialogueLbl, FieldRule::Required);
  fields("CoinsBuyOptionCell", CoinsBuyOptionCell, FieldRule::Required);
  fields("TallCoinsBuyOptionCell", TallCoinsBuyOptionCell, FieldRule::Required);
  fields("PromoCoinsBuyOptionCell", PromoCoinsBuyOptionCell, FieldRule::Required);
  fields("PromoWindow", PromoWindow, FieldRule::Required);
  fields("Scroller", Scroller, FieldRule::Required);
  fields("PellCharacterSpineView", PellCharacterSpineView, FieldRule::Required);
  fields("EnterSkuConfiguration", EnterSkuConfiguration);
  fields("EnterSaleConfiguration", EnterSaleConfiguration);
  fields("IdleConfiguration", IdleConfiguration);
}

CoinStorePopup::CoinStorePopup() {
  AnimationDuration = 0.4f;
  AllowsDisplayBehindOtherPopups = true;
}

void CoinStorePopup::OnStart() {
  // The source must be set before the reload, since the list gets the number, heights and cells of
  // its rows from it.
  Scroller->SetSource(this);
  Scroller->ReloadData();
}

void CoinStorePopup::Populate(bool lacksCoins) {
  // Without this case the title keeps the text it already has.
  if (lacksCoins) LocalizedRichUiText::Show(TitleLbl, "NOT_ENOUGH_COINS_TITLE");
  PellCharacterSpineView->InitializeView();
  _storeChanges = Services::Need<StoreManager>().StoreChanged.Listen([this] { Refresh(); });
  Refresh();
}

void CoinStorePopup::DidOpen() {
  BaseStorePopup::DidOpen();
  Delay([this] { PellCharacterSpineView->DoUpAndSitEnterAnimation(); }, SecondsBeforeGreeting);
}

void CoinStorePopup::Refresh() {
  const StoreManager& store = Services::Need<StoreManager>();
  const StoreData& data = store.GetCurrentStore();
  // The position in this vector is the dataIndex of the scroller, so the vector is rebuilt
  // completely and the scroller is reloaded at the end.
  _activeProductsInOrder.clear();
  for (const std::string& id : data.ProductIdentifiersInDisplayOrder()) {
    if (auto product = store.GetProduct(id)) {
      _activeProductsInOrder.push_back({id, std::move(product)});
    } else if (!id.empty()) {
      // An unknown product is logged and gets no row, so the remaining rows close up. For
      // identifiers A, B, C without a product for B, the rows are A and C. Empty identifiers are
      // skipped without a log entry.
      logger.Error("StoreData.ProductIdentifiersInDisplayOrder product not found, ID: {}", id);
    }
  }
  const LocalizedText* line = data.StoreFrontData.DialogueText.GetRandom();
  if (const auto promoted = PromoWindow->Refresh()) {
    if (const LocalizedText* own = promoted->DialogueTextForStore.GetRandom()) line = own;
  }
  DialogueLbl->Text = line ? line->GetText() : "";
  DialogueCtn->SetActive(!DialogueLbl->Text.empty());
  Scroller->ReloadData();
}

// Any display type other than Tall and Promo, including an empty one, gets the standard template.
CoinStoreBuyOptionCell& CoinStorePopup::GetOptionByProduct(const Product& product) const {
  using Options = Product::DisplayOptions;
  if (product.DisplayType == Options::Tall) return *TallCoinsBuyOptionCell;
  return product.DisplayType == Options::Promo ? *PromoCoinsBuyOptionCell : *CoinsBuyOptionCell;
}

float CoinStorePopup::GetCellViewSize(RecyclingList& list, int dataIndex) {
  // Measures the template instead of a live cell. It must be the template that GetCellView uses
  // for this index, or the row's height wouldn't fit its content.
  return RecyclingList::HeightOf(GetOptionByProduct(*_activeProductsInOrder[dataIndex].Sold).Object());
}

ListCell* CoinStorePopup::GetCellView(RecyclingList& list, int dataIndex, int cellIndex) {
  const auto& [identifier, product] = _activeProductsInOrder[dataIndex];
  auto* cell = list.TakeCell<CoinStoreBuyOptionCell>(GetOptionByProduct(*product).Object());
  if (!cell) return nullptr;
  // Captures the product itself and not the index, because a refresh may rebuild the list before
  // the click or during the purchase. The handle lets the callback notice that the popup has gone
  // in the meantime.
  const auto buy = [self = Handle(this), product = product] {
    IStoreUIController::Buy(product, "", [self](PurchaseOutcome outcome) {
      if (self && outcome == PurchaseOutcome::Bought) self->PellCharacterSpineView->DoReactAnimation();
    });
  };
  const StoreVisualsProfile& looks = Services::Need<StoreManager>().GetCurrentStore().VisualOverridesData;
  // The overrides are looked up by the identifier from the store's display order. Most products
  // need no entry, as Populate accepts null.
  cell->Populate(*product, buy, looks.VisualOverridesByProductIdentifier.Find(identifier));
  return cell;
}

void CoinStorePopup::OnEnable() {
  // Both entrance routines run side by side with their own delays, one for whole rows and one for
  // sale tags.
  BaseStorePopup::OnEnable();
  StartRoutine(EnterCells(EnterSkuConfiguration, false));
  StartRoutine(EnterCells(EnterSaleConfiguration, true));
  StartRoutine(Idle(IdleConfiguration));
}

// Returns a separate list of handles, so a routine can wait between rows even if the scroller
// changes its active cells.
std::vector<Handle<CoinStoreBuyOptionCell>> CoinStorePopup::CellsInSight() const {
  std::vector<Handle<CoinStoreBuyOptionCell>> cells;
  for (ListCell* cell : Scroller->ActiveCells()) {
    if (auto* option = dynamic_cast<CoinStoreBuyOptionCell*>(cell)) cells.push_back(option);
  }
  return cells;
}

Routine CoinStorePopup::EnterCells(EnterAnimationConfiguration settings, bool isSaleTag) {
  co_await Seconds(settings.DelayBeforeActivation);
  for (const auto& cell : CellsInSight()) {
    // The cell may have been destroyed during a wait. It is passed over without using up an
    // interval, whereas a row that merely has no animator still does.
    if (!cell) continue;
    Animator* animator = cell->CellAnimator.Get();
    if (isSaleTag) animator = cell->SaleTag ? cell->SaleTag->GetComponent<Animator>() : nullptr;
    if (animator && animator->IsRunning()) animator->Play(settings.AnimationName);
    co_await Seconds(settings.IntervalBetweenItems);
  }
}

Routine CoinStorePopup::Idle(IdleAnimationConfiguration settings) {
  co_await Seconds(settings.DelayBeforeActivation);
  while (true) {
    // Collects the cells anew in each round, so rows that scrolled into view take part. There is
    // no wait inside this loop, so the handles need no check here.
    for (const auto& cell : CellsInSight()) {
      if (cell->ButtonAnimator) cell->ButtonAnimator->Play(settings.ButtonAnimationName);
    }
    // The lower limit keeps an interval of 0 from restarting the animations without a pause; 0
    // becomes 0.1, while 3 stays 3.
    co_await Seconds(std::max(settings.IntervalBetweenAnimations, 0.1f));
  }
}

Popup* StorePopups::OpenCoinStorePopup(bool lacksCoins) {
  // lacksCoins makes Populate replace the normal title by the one for a player who can't afford
  // something.
  return Open<CoinStorePopup>("CoinStorePopup", &CoinStorePopup::Populate, lacksCoins);
}

void AddStorePopups(ComponentClasses& classes) {
  classes.Add<CoinStoreBuyOptionCell>();
  classes.Add<CoinStoreCharacterSpineView>();
  classes.Add<CoinStoreLiveOpsPromoCell>();
  classes.Add<CoinStoreLiveOpsPromoWindow>();
  classes.Add<CoinStorePopup>();
  classes.Add<PaymentSuccessPopup>();
}
