/*
 * Checks that the key after the # identifies an https server, while a plain http server is
 * identified by its scheme, host and port.
 */
#include "framework/network/ServerAddress.h"

#include <gtest/gtest.h>

TEST(ServerAddressTest, OnlyEncryptedServersAreKnownByTheirKey) {
  EXPECT_EQ(ServerAddress::Parse("https://games.example:8443/#KEY.CIRCLE").Id(), "KEY");
  const ServerAddress plain = ServerAddress::Parse("http://127.0.0.1:8080/#KEY.CIRCLE");
  EXPECT_EQ(plain.Id(), "http://127.0.0.1:8080");
  EXPECT_EQ(plain.Circle, "CIRCLE");
}
