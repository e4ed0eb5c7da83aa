#pragma once

/// What was paid in the test shop, and what the back end has of it for the players. Either side may be the
/// first to need them. `PaidAt` is when a payment that waits is there, and 0 for all others.
inline constexpr const char* BillingTables[] = {
    R"(CREATE TABLE IF NOT EXISTS StorePayments (
         OrderId TEXT PRIMARY KEY, Buyer TEXT NOT NULL, ProductId TEXT NOT NULL, Json TEXT NOT NULL,
         Signature TEXT NOT NULL, PaidAt INTEGER NOT NULL, IsConsumed INTEGER NOT NULL))",
    R"(CREATE TABLE IF NOT EXISTS BoughtGoods (
         OrderId TEXT PRIMARY KEY, Account TEXT NOT NULL, ProductId TEXT NOT NULL, IsConsumed INTEGER NOT NULL))"};
