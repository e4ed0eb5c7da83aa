#pragma once

#include <algorithm>
#include <deque>
#include <memory>

#include "level/match3/stages/Customer.h"

/// Customers who wait for the same place on the stage, in order of arrival.
class CustomerQueue {
 public:
  using CustomerPtr = std::shared_ptr<const Customer>;

  void Enqueue(CustomerPtr customer) { _list.push_back(std::move(customer)); }
  /// `Dequeue` and `Peek` require a non-empty queue.
  CustomerPtr Dequeue() {
    CustomerPtr first = std::move(_list.front());
    _list.pop_front();
    return first;
  }
  const CustomerPtr& Peek() const { return _list.front(); }
  /// Finds the customer by id. Returns false if it isn't in the queue.
  bool Remove(const Customer& customer) {
    const auto found =
        std::ranges::find_if(_list, [&](const auto& one) { return one->UniqueId == customer.UniqueId; });
    if (found == _list.end()) return false;
    _list.erase(found);
    return true;
  }
  size_t Count() const { return _list.size(); }

 private:
  std::deque<CustomerPtr> _list;
};
