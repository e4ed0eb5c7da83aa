/*
 * Shortens a runtime type's demangled name to the part after its last "::".
 */
#include "framework/profiles/DtoJsonConverter.h"

#include <cxxabi.h>

#include <cstdlib>

std::string SimpleClassName(const std::type_info& type) {
  int status = 0;
  char* plain = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
  // If demangling fails, `plain` is null and the mangled name serves; `free` accepts null.
  std::string name = plain ? plain : type.name();
  std::free(plain);
  const size_t scope = name.rfind("::");
  return scope == std::string::npos ? name : name.substr(scope + 2);
}
