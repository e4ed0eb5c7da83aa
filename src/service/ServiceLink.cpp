/*
 * Turns a status and body of the service into a map or an exception: 200 returns the object, 400
 * throws its "error" as a refusal, and other statuses or unreadable JSON become a failure.
 */
#include "service/ServiceLink.h"

#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "service/OnlineDatabase.h"

AnyValue::Map ServiceLink::Read(int status, const std::string& body) {
  if (status != 200 && status != 400) throw OnlineFailure("the service answers " + std::to_string(status));
  try {
    const AnyValue read = ParseJson(body);
    const auto* answer = read.As<AnyValue::Map>();
    if (!answer) throw OnlineFailure("the service's answer is no object");
    if (status == 400) throw OnlineRefusal(TextIn(*answer, "error"));
    return *answer;
  } catch (const JsonError& error) {
    throw OnlineFailure(error.what());
  }
}
