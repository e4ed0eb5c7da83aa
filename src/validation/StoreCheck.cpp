/*
 * Finds contradictions between the store's product lists and the list of displayed products, and
 * turns them into error messages. The constructor reads the same content keys twice, with and
 * without the bundle, and runs FindFaults once over the result. CheckDuring puts the content of an
 * event in place of the matching parts, runs FindFaults again for each variant and reports what
 * wasn't known before. Each part carries its file and place along, so that a fault can say where
 * its content was written.
 */
#include "validation/StoreCheck.h"

#include <spdlog/fmt/fmt.h>
#include <spdlog/fmt/ranges.h>

#include "framework/content/LiveOpsVariableDefaultsManager.h"
#include "framework/values/ListUtils.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/store/StoreProfiles.h"
#include "meta/player/BoosterOptions.h"
#include "meta/rewards/TimedRewardId.h"

namespace {

using Store = StoreCheck::Store;
using Faults = std::vector<StoreCheck::Fault>;

// The order matters for duplicates: if two lists have the same UniqueId, the product of the
// earlier key is kept and the later one is reported.
constexpr const char* ProductKeys[] = {
    StoreProductsProfile::StoreIAPSupplierKey, StoreProductsProfile::StoreSoftSupplierKey,
    StoreProductsProfile::PromoHardSupplierKey, StoreProductsProfile::PromoSoftSupplierKey};

// A product together with where it was found, since the messages have to name the file and the
// place. Sold isn't null, because ListProducts skips empty entries.
struct ListedProduct {
  /// Content key of the product's file.
  std::string Key;
  std::string File, Place;
  std::shared_ptr<const Product> Sold;
};

// Each key gets an entry even if its file can't be read. FindFaults relies on that when it looks
// up parts by key, and tests Content instead.
Store ReadStore(const ContentFiles::Source& files) {
  Store store;
  const auto add = [&](const char* key) {
    const std::string name = LiveOpsVariableDefaultsManager::ConvertKeyToDefaultFileName(key);
    const std::string file = "LiveOps/Defaults/" + name + ".json";
    store.Set(key, {file, "", ContentFiles::Read(file, files).Content});
  };
  for (const char* key : ProductKeys) add(key);
  add(StoreFrontProfile::ContentVariableKey);
  return store;
}

std::vector<ListedProduct> ListProducts(const Store& store) {
  std::vector<ListedProduct> products;
  for (const char* key : ProductKeys) {
    const StoreCheck::Part& part = store.At(key);
    const auto profile = std::dynamic_pointer_cast<const StoreProductsProfile>(part.Content);
    // The cast also gives null for unreadable content, so such a file counts as having no
    // products.
    if (!profile) continue;
    // The index counts empty entries too, so it still matches the position in the file. With an
    // empty Place, the third entry becomes "/AvailableProducts/2".
    for (size_t i = 0; i < profile->AvailableProducts.size(); ++i) {
      if (const auto& product = profile->AvailableProducts[i])
        products.push_back({key, part.File, fmt::format("{}/AvailableProducts/{}", part.Place, i), product});
    }
  }
  return products;
}

// CheckSales accepts these products without Rewards.
bool HasOwnEffect(const Product& product) {
  return product.Identifier == Product::GateSkip || product.Identifier == Product::MissionSkip ||
         product.Identifier == Product::DeliveryTimeExtension;
}

/// Returns whether the product is displayed as a booster that isn't among its rewards.
bool LacksItsBooster(const Product& product) {
  const std::string& booster = product.Identifier;
  // A timed reward counts as the booster too, by its base id.
  const auto isBooster = [&](const RewardGrant& reward) {
    const auto timed = TimedRewardId::Parse(reward.Id);
    return reward.Id == booster || (timed && timed->BaseRewardId == booster);
  };
  // A product without Rewards is left to the check for empty products in CheckSales, which would
  // otherwise report it twice.
  return ListUtils::Contains(BoosterOptions::Available(), booster) && !product.Rewards.empty() &&
         std::ranges::none_of(product.Rewards, isBooster);
}

/// Returns the booster whose offer shows the product without a picture, or an empty text.
std::string FindBoosterWithoutPicture(const Product& product) {
  for (const std::string& booster : BoosterOptions::Available()) {
    if (product.UniqueId == "default_" + booster && product.Identifier != booster) return booster;
  }
  return "";
}

/// Finds products for which players would pay in vain, or with the price of another one.
void CheckSales(const OrderedMap<std::string, ListedProduct>& products, Faults& faults) {
  // Holds the first product of each Sku. Further products with that Sku are reported against this
  // first one.
  OrderedMap<std::string, std::string> bySku;
  for (const auto& [id, product] : products) {
    if (product.Sold->Rewards.empty() && !HasOwnEffect(*product.Sold))
      faults.push_back({product.File,
                        fmt::format("players who buy the product \"{}\" get nothing: it has no Rewards at {}",
                                    id, product.Place)});
    if (LacksItsBooster(*product.Sold))
      faults.push_back({product.File, fmt::format("players who buy the product \"{}\" don't get its {} at {}",
                                                  id, product.Sold->Identifier, product.Place)});
    if (const std::string booster = FindBoosterWithoutPicture(*product.Sold); !booster.empty())
      faults.push_back(
          {product.File, fmt::format("the product \"{}\" lacks its picture: its Identifier must be "
                                     "\"{}\" at {}",
                                     id, booster, product.Place)});
    // The cost type is tested first, so that products with other costs don't enter their Sku into
    // the map.
    if (product.Sold->CostType == CostType::RealCurrency && !bySku.Add(product.Sold->Sku, id))
      faults.push_back(
          {product.File,
           fmt::format("the products \"{}\" and \"{}\" have the same Sku, and so the same price, at {}",
                       bySku.At(product.Sold->Sku), id, product.Place)});
  }
}

/// Finds a product by any id that `StoreManager::GetProduct` accepts.
const ListedProduct* FindListed(const OrderedMap<std::string, ListedProduct>& products,
                                const std::string& id) {
  // Exact ids win over the prefixed ones, and both win over a Sku. For "abc", this looks for
  // "abc", then for "default_abc".
  for (const std::string& uniqueId : {id, "default_" + id}) {
    if (const ListedProduct* product = products.Find(uniqueId)) return product;
  }
  const auto sold =
      std::ranges::find_if(products, [&](const auto& entry) { return entry.second.Sold->Sku == id; });
  // An empty id must not match a product whose Sku is empty. The result points into the map, so
  // the map has to outlive it unchanged.
  return sold == products.end() || id.empty() ? nullptr : &(*sold).second;
}

// Collects products by UniqueId first, since the later steps look them up there. The shipped store
// only tells which products must still exist; its own faults aren't searched.
Faults FindFaults(const Store& store, const Store& shipped) {
  Faults faults;
  OrderedMap<std::string, ListedProduct> products;
  for (const ListedProduct& product : ListProducts(store)) {
    const std::string& id = product.Sold->UniqueId;
    // Only the first product with an id goes on to CheckSales. Later ones are reported here as
    // duplicates.
    if (products.Add(id, product)) continue;
    const ListedProduct& other = products.At(id);
    faults.push_back({product.File, fmt::format("the UniqueId \"{}\" at {} is also at {} in {}", id,
                                                product.Place, other.Place, other.File)});
  }
  CheckSales(products, faults);
  // A shipped product may move to another list, since the map spans all product keys. It's only a
  // fault if none of them has it.
  for (const ListedProduct& product : ListProducts(shipped)) {
    const StoreCheck::Part& part = store.At(product.Key);
    // All products of an unreadable file are missing. Its error is already reported.
    if (!products.Contains(product.Sold->UniqueId) && part.Content)
      faults.push_back({part.File, fmt::format("the game sells the product \"{}\", which is missing at "
                                               "{}/AvailableProducts",
                                               product.Sold->UniqueId, part.Place)});
  }
  const StoreCheck::Part& part = store.At(StoreFrontProfile::ContentVariableKey);
  const auto front = std::dynamic_pointer_cast<const StoreFrontProfile>(part.Content);
  // Without a readable store front, the faults found so far still count.
  if (!front) return faults;
  const std::string place = part.Place + "/DisplayProductList";
  if (front->DisplayProductList.empty())
    faults.push_back({part.File, "the store has no products at " + place});
  for (size_t i = 0; i < front->DisplayProductList.size(); ++i) {
    const std::string& id = front->DisplayProductList[i];
    const ListedProduct* product = FindListed(products, id);
    // Unlike CheckSales, this makes no exception for products that HasOwnEffect accepts.
    if (!product)
      faults.push_back({part.File, fmt::format("unknown product \"{}\" (valid: {}) at {}/{}", id,
                                               fmt::join(products.Keys(), ", "), place, i)});
    else if (product->Sold->Rewards.empty())
      faults.push_back({part.File, fmt::format("players who buy the product \"{}\" in the store get nothing: "
                                               "it has no Rewards at {}/{}",
                                               id, place, i)});
  }
  return faults;
}

}  // namespace

// Members are initialized in the order of their declaration, so _faults has to stay declared after
// both stores, which it is computed from.
StoreCheck::StoreCheck(const ContentFiles::Source& files, const ContentFiles::Source& shipped)
    : _store(ReadStore(files)), _shipped(ReadStore(shipped)), _faults(FindFaults(_store, _shipped)) {}

void StoreCheck::Check(ContentProblems& problems) const {
  for (const auto& [file, reason] : _faults) problems.Errors.push_back(file + ": " + reason);
}

void StoreCheck::CheckDuring(const LiveOpsEventProfile& event, const std::string& path,
                             ContentProblems& problems) const {
  std::vector<std::string> variants = event.Variants;
  // The default is checked as well, so an event without variants still gets one pass.
  variants.emplace_back(LiveOpsEventIdentifier::DefaultVariant);
  // Grows with each reported fault, so that variants sharing the same content report it once.
  // Faults are compared by file and text: one inside replaced content names the event's file and
  // place, and therefore counts as new.
  Faults known = _faults;
  for (const std::string& variant : variants) {
    // Each variant starts from the normal store, or the replacements of the previous variant would
    // leak into this one.
    Store store = _store;
    for (auto& [key, part] : store) {
      const ContentVariableVariantsGroup* group = event.Variables.Find(key);
      const auto content = group ? group->Get(variant) : nullptr;
      if (!content) continue;
      // The place must lead to where the content was written: under Variants if the variant has
      // its own entry, otherwise under DefaultVariable.
      const bool isOwn = group->Variants.Contains(variant);
      part = {path, "/Variables/" + key + (isOwn ? "/Variants/" + variant : "/DefaultVariable"), content};
    }
    for (const StoreCheck::Fault& fault : FindFaults(store, _shipped)) {
      if (std::ranges::find(known, fault) != known.end()) continue;
      known.push_back(fault);
      // An event can cause a fault in a file that it doesn't replace, for instance if its product
      // list lacks a product that the normal store front displays. The message then names both
      // files.
      const std::string elsewhere = fault.File == path ? "" : "during the event, " + fault.File + ": ";
      problems.Errors.push_back(path + ": " + elsewhere + fault.Reason);
    }
  }
}
