#pragma once

#include "engine/core/Handle.h"
#include "engine/widgets/Label.h"

/// Shows the latest log lines on top of the game while its object is active. For devices without a terminal.
class LogConsole : public Component {
 public:
  static constexpr const char* ClassName = "LogConsole";
  static constexpr size_t LinesShown = 24;

  void Describe(Fields& fields) override { fields("Lines", Lines, FieldRule::Required); }
  Handle<Label> Lines;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

 private:
  class Target;
  std::shared_ptr<Target> _target;
};
