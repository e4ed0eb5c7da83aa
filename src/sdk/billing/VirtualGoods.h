#pragma once

#include <string>
#include <vector>

class BackEnd;

/// Has the back end check the receipts of the test shop. A good one becomes a virtual good of the player's
/// account, until the game has delivered it.
void AddVirtualGoods(BackEnd& backEnd, std::vector<std::string> productIds);
