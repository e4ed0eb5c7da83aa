/*
 * Lists the fields of packages for reading and writing, and renders a package tree as text by
 * recursion through the contained packages.
 */
#include "level/engine/session/UpdatePackage.h"

void BaseUpdatePackage::Describe(Fields& fields) {
  // Only needed for writing: on reading, the class id has already selected the class.
  std::string classId(GetKind().Name());
  fields("ClassId", classId);
  fields("ReferencePrefixId", ReferencePrefixId);
  fields("IsTopLevelContainer", IsTopLevelContainer);
  fields("Extensions", Extensions);
}

std::string BaseUpdatePackage::ToString() const {
  return '"' + ReferencePrefixId + '"';
}

void UpdatePackage::Describe(Fields& fields) {
  BaseUpdatePackage::Describe(fields);
  fields("Tasks", Tasks);
  fields("TopLevelId", TopLevelId);
}

std::string UpdatePackage::ToString() const {
  // A package "a" that contains the plain packages "b" and "c" gives {"a" : ["b","c"]}.
  std::string text = "{\"" + ReferencePrefixId + "\" : [";
  for (size_t i = 0; i < Tasks.size(); ++i) {
    if (i > 0) text += ',';
    text += Tasks[i]->ToString();
  }
  return text + "]}";
}
