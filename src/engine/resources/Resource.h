#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <typeindex>

#include "framework/core/Fields.h"

/// Base of resources such as templates, sprites and sounds. They are loaded by name from the data folder and
/// shared by all users.
class Resource {
 public:
  virtual ~Resource() = default;
  /// Name for `Resources::Load`. Empty for resources created by code.
  std::string ResourceName;
};

/// A described member that holds a resource. Templates refer to it by name.
class ResourceLink : public FieldLink {
 public:
  virtual std::type_index Kind() const = 0;
  virtual std::shared_ptr<Resource> Get() const = 0;
  virtual bool Set(std::shared_ptr<Resource> resource) = 0;
};

template <class T>
requires std::derived_from<T, Resource>
void VisitField(Fields& fields, std::shared_ptr<T>& member) {
  struct Link : ResourceLink {
    std::shared_ptr<T>& Member;
    explicit Link(std::shared_ptr<T>& m) : Member(m) {}
    std::type_index Kind() const override { return typeid(T); }
    std::shared_ptr<Resource> Get() const override { return Member; }
    bool Set(std::shared_ptr<Resource> resource) override {
      Member = std::dynamic_pointer_cast<T>(resource);
      return Member || !resource;
    }
  } link(member);
  fields.VisitLink(link);
}
