#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Fields.h"
#include "framework/core/Kind.h"

/// A message from the rules to whoever watches the play: one change, described completely. Built before it is
/// sent and never changed after its delivery, since other threads read it.
class BaseUpdatePackage : public Describable {
 public:
  KIND_ROOT(BaseUpdatePackage)
  /// Data attached by the sender or by a responder.
  class Extension : public Describable {
   public:
    KIND_ROOT(Extension)
  };

  void Describe(Fields& fields) override;
  /// The package tree in outline, by prefixes.
  virtual std::string ToString() const;
  /// A plain package can't hold others and ignores them.
  virtual void AddToGroup(std::shared_ptr<BaseUpdatePackage> package) {}

  template <class T>
  std::shared_ptr<T> AddExtension(std::shared_ptr<T> item) {
    Extensions.push_back(item);
    return item;
  }
  template <class T>
  std::shared_ptr<T> GetExtension() const {
    for (const auto& extension : Extensions) {
      if (extension->GetKind().Is(T::ClassKind)) return std::static_pointer_cast<T>(extension);
    }
    return nullptr;
  }

  std::string ReferencePrefixId;
  bool IsTopLevelContainer = false;
  std::vector<std::shared_ptr<Extension>> Extensions;
};

/// A package that can hold the packages it caused.
class UpdatePackage : public BaseUpdatePackage {
 public:
  KIND(UpdatePackage, BaseUpdatePackage)
  void Describe(Fields& fields) override;
  std::string ToString() const override;
  void AddToGroup(std::shared_ptr<BaseUpdatePackage> package) override {
    Tasks.push_back(std::move(package));
  }

  std::vector<std::shared_ptr<BaseUpdatePackage>> Tasks;
  std::string TopLevelId;
};
