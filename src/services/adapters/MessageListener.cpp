/*
 * Checks, parses, records and forwards raw live-ops messages. The result says whether the sender
 * is finished with the text: empty or malformed messages return true, because sending them again
 * wouldn't help.
 */
#include "services/adapters/MessageListener.h"

#include "context/ApplicationContext.h"
#include "framework/core/Log.h"

namespace {
const Logger logger("MessageListener");
}

bool MessageListener::MessageArrived(const std::string& text) {
  if (text.empty() || text == ";") {
    logger.Error("Incoming Message was null or empty");
    return true;
  }
  const auto* context = ApplicationContext::Instance();
  if (!context || !context->IsInitialized() || !Queue) {
    logger.Debug("Skipped: {0}", text);
    return false;
  }
  const auto message = LiveOpsInputData::MakeFromRawMessage(text);
  if (!message) {
    logger.Error("Malformed Incoming Message: {0}", text);
    return true;
  }
  // Recorded before it is queued, so code called by Queue already finds the message in the log.
  MessageLog.push_back(*message);
  logger.Debug("Received: {0}", message->DebugLoggingString());
  Queue(*message);
  return true;
}
