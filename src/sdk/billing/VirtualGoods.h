#pragma once

#include <string>
#include <vector>

class BackEnd;

/// Lets the back end verify the test shop's receipts. Valid ones become virtual goods of the player's
/// account, until the game has delivered them.
void AddVirtualGoods(BackEnd& backEnd, std::vector<std::string> productIds);
