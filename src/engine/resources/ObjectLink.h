#pragma once

#include "engine/core/EngineObject.h"
#include "framework/core/Fields.h"

/// A described member that refers to an engine object, its transform or one of its components (by class, base
/// class or interface). Templates use paths: "Frame/Title" from the template's root, "./Title" from the
/// component's object, "." for that object itself.
class ObjectLink : public FieldLink {
 public:
  virtual EngineObject* Get() const = 0;
  /// Returns false if the object lacks the requested component.
  virtual bool Set(EngineObject* object) = 0;
};

template <class T>
void VisitField(Fields& fields, Handle<T>& member) {
  struct Link : ObjectLink {
    Handle<T>& Member;
    explicit Link(Handle<T>& m) : Member(m) {}
    EngineObject* Get() const override {
      T* target = Member.Get();
      if (!target) return nullptr;
      if constexpr (std::same_as<T, EngineObject>) {
        return target;
      } else if constexpr (requires { target->Object(); }) {
        return &target->Object();
      } else {
        return &dynamic_cast<Component*>(target)->Object();
      }
    }
    bool Set(EngineObject* object) override {
      if (!object) {
        Member = nullptr;
      } else if constexpr (std::same_as<T, EngineObject>) {
        Member = object;
      } else if constexpr (std::same_as<T, Transform>) {
        Member = &object->GetTransform();
      } else if constexpr (std::same_as<T, RectTransform>) {
        Member = object->GetRect();
      } else {
        Member = object->GetComponent<T>();
      }
      return !object || Member;
    }
  } link(member);
  fields.VisitLink(link);
}
