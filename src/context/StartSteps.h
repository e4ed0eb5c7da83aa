#pragma once

#include "framework/core/OrderedMap.h"
#include "framework/threading/AsyncSeries.h"

/// What services have to do when the game starts. Each room names its steps where it makes its services, in
/// any order; `GameInitializer` runs them in its own. A name that it doesn't know is an error in the log.
class StartSteps {
 public:
  /// Calls its argument exactly once, on failure too.
  void Add(std::string name, AsyncSeries::Step step) { _steps.Set(std::move(name), std::move(step)); }
  void Add(std::string name, std::function<void()> step) {
    Add(std::move(name), AsyncSeries::Step([step = std::move(step)](AsyncSeries::Callback done) {
          step();
          done();
        }));
  }
  /// The service lives as long as the steps.
  void Add(std::string name, IAsyncInitializable& service) {
    Add(std::move(name), AsyncSeries::Step([&service](AsyncSeries::Callback done) {
          service.AsyncInitialize(std::move(done));
        }));
  }
  const OrderedMap<std::string, AsyncSeries::Step>& All() const { return _steps; }

 private:
  OrderedMap<std::string, AsyncSeries::Step> _steps;
};
