#pragma once

#include "framework/core/Signal.h"

class Engine;

/// With FILM set to a folder, saves about four screenshots there for each second of game time.
class Film {
 public:
  void Start(Engine& game);

 private:
  int _frame = 0;
  Subscription _frames;
};
