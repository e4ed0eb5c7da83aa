#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Fields.h"
#include "framework/core/Kind.h"

/// A message from the rules to the session's responders. Immutable once the responders have received it,
/// since other threads read it.
class BaseUpdatePackage : public Describable {
 public:
  KIND_ROOT(BaseUpdatePackage)
  /// Additional data from the sender or a responder.
  class Extension : public Describable {
   public:
    KIND_ROOT(Extension)
  };

  void Describe(Fields& fields) override;
  /// Outline of the package tree.
  virtual std::string ToString() const;
  /// Does nothing here: only `UpdatePackage` can contain other packages.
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

/// A package that can contain other packages.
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
