/*
 * Cuts the type name for the error out of a function signature: "[with T = Store]" gives "Store".
 */
#include "framework/core/Services.h"

#include <stdexcept>
#include <string>

void Services::TerminateForMissing(const char* need) {
  std::string service = need;
  service.erase(0, service.find("T = ") + 4);
  service.erase(service.find_first_of(";]"));
  throw std::logic_error("The game has no " + service + " here");
}
