/*
 * Limits the number of values in a request's JSON text, and hands a request to the handler with
 * its name, together with the account that its session proves.
 */
#include "service/OnlineRequests.h"

#include <vector>

#include "service/Secrets.h"
#include "service/requests/AccountRequests.h"

void OnlineRequests::CheckValues(const std::string& json) {
  // The time for a list or object grows faster than its size.
  constexpr int most = 300'000, mostInOne = 50'000;
  int count = 0;
  /// The number of values in each open list and object.
  std::vector<int> open = {0};
  bool isText = false, isEscaped = false;
  for (const char letter : json) {
    const bool isStart = letter == '[' || letter == '{', isSeparator = letter == ',';
    // The JSON library's errors describe each line break.
    const bool isControl = letter >= 0 && letter < ' ';
    // Counts inside texts, too: `[1,2]` adds two, one for the bracket and one for the comma.
    if (isStart || isSeparator || isControl || (isEscaped && letter == 'u')) ++count;
    if (letter == '"' && !isEscaped) isText = !isText;
    isEscaped = letter == '\\' && !isEscaped;
    // Brackets within a text open nothing, so documents in texts are limited only by the total.
    if (isText) continue;
    if (isStart) open.push_back(0);
    // The first entry stays even after surplus closing brackets, because `open.back()` needs one.
    if ((letter == ']' || letter == '}') && open.size() > 1) open.pop_back();
    if (isSeparator) ++open.back();
    if (count > most || open.back() > mostInOne) throw OnlineRefusal("the request has too many values");
  }
  // The check in the loop is skipped within texts, so this one covers a text that never closes.
  if (count > most) throw OnlineRefusal("the request has too many values");
}

AnyValue::Map OnlineRequests::Run(OnlineDatabase& data, const std::string& name,
                                  const ServiceSession& session, const AnyValue::Map& said) const {
  const Request* request = _requests.Find(name);
  if (!request) throw OnlineRefusal("unknown request");
  const std::string problem = AccountRequests::CheckSession(data, session);
  if (problem.empty()) return request->Run(data, session.Account, said);
  if (request->NeedsUser) throw OnlineRefusal(problem);
  return request->Run(data, "", said);
}
