#pragma once

#include <memory>

#include "level/match3/board/MatchThreeBoardFactory.h"
#include "level/rules/boosters/KQBoosterFactory.h"
#include "level/rules/session/KQSessionSetup.h"

/// Everything that the levels of one session setup build their boards from: the elements that exist there,
/// the boosters and the layout.
class KQBoardFactory : public MatchThreeBoardFactory {
 public:
  KIND(KQBoardFactory, MatchThreeBoardFactory)
  explicit KQBoardFactory(std::shared_ptr<const KQSessionSetup> setup = nullptr)
      : Setup(std::move(setup)), Boosters(std::make_shared<KQBoosterFactory>()) {}

  std::shared_ptr<const KQSessionSetup> Setup;
  std::shared_ptr<KQBoosterFactory> Boosters;
};
