#pragma once

/// Payments in the test shop, and the goods that the back end has created for them. Defined here because
/// either side may need the tables first. `PaidAt` is the completion time of a pending payment, 0 for others.
inline constexpr const char* BillingTables[] = {
    R"(CREATE TABLE IF NOT EXISTS StorePayments (
         OrderId TEXT PRIMARY KEY, Buyer TEXT NOT NULL, ProductId TEXT NOT NULL, Json TEXT NOT NULL,
         Signature TEXT NOT NULL, PaidAt INTEGER NOT NULL, IsConsumed INTEGER NOT NULL))",
    R"(CREATE TABLE IF NOT EXISTS BoughtGoods (
         OrderId TEXT PRIMARY KEY, Account TEXT NOT NULL, ProductId TEXT NOT NULL, IsConsumed INTEGER NOT NULL))"};
