#pragma once

#include <string>
#include <utility>
#include <vector>

/// Products that are sold for real money: kinds of SKUs with their prices in US cents. "coins." with 499 is
/// the SKU "coins.499". The service accepts payments for no other products.
inline const std::vector<std::pair<std::string, std::vector<int>>> StorePrices = {
    {"coins.", {99,   199,  399,  499,  599,  899,  999,  1499, 1999, 2099, 2199,
                2299, 2499, 3999, 4499, 4999, 5499, 7499, 7999, 8499, 8999, 9999}},
    {"promo.", {99, 199, 299, 499, 999, 1499, 1999, 2499, 4999, 9999}},
    {"sale.", {99, 199, 299, 399, 499, 599, 799, 899, 999, 1199, 1499, 1599, 1999, 2999, 3999, 5999, 7999}}};

/// Prefix of SKUs in the device's store.
inline const std::string StoreIdPrefix = "com.corvane.qbay.";
