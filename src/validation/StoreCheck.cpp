#include "validation/StoreCheck.h"

#include <spdlog/fmt/fmt.h>
#include <spdlog/fmt/ranges.h>

#include "framework/content/LiveOpsVariableDefaultsManager.h"
#include "framework/core/Json.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/store/StoreProfiles.h"

namespace {

std::string PathOfContent(const char* key) {
  return "LiveOps/Defaults/" + LiveOpsVariableDefaultsManager::ConvertKeyToDefaultFileName(key) + ".json";
}

struct ListedProduct {
  std::string Id, File, Place;
  std::shared_ptr<const Product> Sold;
};

std::vector<ListedProduct> ListProducts(const ContentFiles::Source& files) {
  std::vector<ListedProduct> products;
  for (const char* key :
       {StoreProductsProfile::StoreIAPSupplierKey, StoreProductsProfile::StoreSoftSupplierKey,
        StoreProductsProfile::PromoHardSupplierKey, StoreProductsProfile::PromoSoftSupplierKey}) {
    const std::string file = PathOfContent(key);
    const auto profile =
        std::dynamic_pointer_cast<const StoreProductsProfile>(ContentFiles::Read(file, files).Content);
    if (!profile) continue;
    for (size_t i = 0; i < profile->AvailableProducts.size(); ++i) {
      if (const auto& product = profile->AvailableProducts[i])
        products.push_back({product->UniqueId, file, "/AvailableProducts/" + std::to_string(i), product});
    }
  }
  return products;
}

bool HasOwnEffect(const Product& product) {
  return product.Identifier == Product::GateSkip || product.Identifier == Product::MissionSkip ||
         product.Identifier == Product::DeliveryTimeExtension;
}

/// Finds products for which players would pay in vain, or with the price of another one.
void CheckSales(const OrderedMap<std::string, ListedProduct>& products, ContentProblems& problems) {
  OrderedMap<std::string, std::string> bySku;
  for (const auto& [id, product] : products) {
    if (product.Sold->Rewards.empty() && !HasOwnEffect(*product.Sold))
      problems.Errors.push_back(
          fmt::format("{}: players who buy the product \"{}\" get nothing: it has no Rewards at {}",
                      product.File, id, product.Place));
    if (product.Sold->CostType == CostType::RealCurrency && !bySku.Add(product.Sold->Sku, id))
      problems.Errors.push_back(
          fmt::format("{}: the products \"{}\" and \"{}\" have the same Sku, and so the same price, at {}",
                      product.File, bySku.At(product.Sold->Sku), id, product.Place));
  }
}

}  // namespace

void StoreCheck::Check(const ContentFiles::Source& files, const ContentFiles::Source& shipped,
                       ContentProblems& problems) {
  OrderedMap<std::string, ListedProduct> products;
  for (const ListedProduct& product : ListProducts(files)) {
    if (products.Add(product.Id, product)) continue;
    const ListedProduct& other = products.At(product.Id);
    problems.Errors.push_back(fmt::format("{}: the UniqueId \"{}\" at {} is also at {} in {}", product.File,
                                          product.Id, product.Place, other.Place, other.File));
  }
  CheckSales(products, problems);
  for (const ListedProduct& product : ListProducts(shipped)) {
    // All products of an unreadable file are missing. Its error is already reported.
    if (!products.Contains(product.Id) && ContentFiles::Read(product.File, files).Content)
      problems.Errors.push_back(
          fmt::format("{}: the product \"{}\" is missing, but the game sells it", product.File, product.Id));
  }
  const std::string path = PathOfContent(StoreFrontProfile::ContentVariableKey);
  const auto front =
      std::dynamic_pointer_cast<const StoreFrontProfile>(ContentFiles::Read(path, files).Content);
  if (!front) return;
  if (front->DisplayProductList.empty())
    problems.Errors.push_back(path + ": the store has no products at /DisplayProductList");
  for (size_t i = 0; i < front->DisplayProductList.size(); ++i) {
    const std::string& id = front->DisplayProductList[i];
    if (!products.Contains(id))
      problems.Errors.push_back(
          fmt::format("{}: unknown product \"{}\" (valid: {}) at /DisplayProductList/{}", path, id,
                      fmt::join(products.Keys(), ", "), i));
  }
}

void StoreCheck::CheckDuring(const LiveOpsEventProfile& event, const std::string& path,
                             const ContentFiles::Source& files, const ContentFiles::Source& shipped,
                             ContentProblems& problems) {
  if (event.Variables.empty()) return;
  std::vector<std::string> variants = event.Variants;
  variants.emplace_back(LiveOpsEventIdentifier::DefaultVariant);
  for (const std::string& variant : variants) {
    const ContentFiles::Source changed = [&](const std::string& file) {
      for (const auto& [key, group] : event.Variables) {
        const auto content = group.Get(variant);
        if (content && file == PathOfContent(key.c_str())) return std::optional(WriteJson(*content));
      }
      return files(file);
    };
    ContentProblems found;
    Check(changed, shipped, found);
    for (const std::string& error : found.Errors) problems.Errors.push_back(path + ": Variables: " + error);
  }
}
