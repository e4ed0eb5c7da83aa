#pragma once

#include <spdlog/fmt/fmt.h>
#include <spdlog/fmt/ranges.h>

#include "liveops/events/ContentReferences.h"

/// Collects the findings of the rules for one object.
class ReferenceReporter {
 public:
  ReferenceReporter(std::vector<ContentReferences::Finding>& findings, std::string place)
      : _findings(findings), _place(std::move(place)) {}

  /// Returns a reporter for a part of the object, such as "/PromptsById/gift".
  ReferenceReporter At(const std::string& part) const { return {_findings, _place + part}; }

  template <class... Values>
  void Fault(fmt::format_string<Values...> reason, Values&&... values) {
    Add(fmt::format(reason, std::forward<Values>(values)...), false);
  }
  template <class... Values>
  void Advice(fmt::format_string<Values...> reason, Values&&... values) {
    Add(fmt::format(reason, std::forward<Values>(values)...), true);
  }
  /// Reports a name that isn't among the valid ones, and lists these.
  void Unknown(const std::string& kind, const std::string& name, const std::vector<std::string>& valid) {
    Fault("unknown {} \"{}\" (valid: {})", kind, name, fmt::join(valid, ", "));
  }

 private:
  void Add(const std::string& reason, bool isAdvice) {
    _findings.push_back({fmt::format("{} at {}", reason, _place.empty() ? "/" : _place), isAdvice});
  }

  std::vector<ContentReferences::Finding>& _findings;
  const std::string _place;
};
