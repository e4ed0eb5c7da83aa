#pragma once

#include "framework/core/OrderedMap.h"
#include "framework/threading/AsyncSeries.h"

/// Steps of the start. Each module adds its steps in any order when it creates its services;
/// `GameInitializer` runs them in the right order and logs an error for unknown names.
class StartSteps {
 public:
  /// The step must call its argument exactly once, even if it fails.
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
