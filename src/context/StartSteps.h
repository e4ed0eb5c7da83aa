#pragma once

#include "framework/core/OrderedMap.h"
#include "framework/threading/AsyncSeries.h"

/// Named steps of the start or of a log-in. Modules add their steps in any order when they create their
/// services; `GameInitializer` and `PlayerInitializer` run them in the right order.
class StartSteps {
 public:
  /// The step must call its argument when it has finished, even if it has failed.
  void Add(std::string name, AsyncSeries::Step step) { _steps.Set(std::move(name), std::move(step)); }
  void Add(std::string name, std::function<void()> step) {
    Add(std::move(name), AsyncSeries::Step([step = std::move(step)](AsyncSeries::Callback done) {
          step();
          done();
        }));
  }
  /// service must outlive the steps.
  void Add(std::string name, IAsyncInitializable& service) {
    Add(std::move(name), AsyncSeries::Step([&service](AsyncSeries::Callback done) {
          service.AsyncInitialize(std::move(done));
        }));
  }
  const OrderedMap<std::string, AsyncSeries::Step>& All() const { return _steps; }

 private:
  OrderedMap<std::string, AsyncSeries::Step> _steps;
};
