/*
 * Looks up the functions registered for a content key and uses them to turn a text into a profile
 * or to make one with built-in values.
 */
#include "framework/content/LiveOpsVariableParser.h"

#include "framework/core/Log.h"
#include "framework/resources/DebugLoggingUtil.h"

namespace {
const Logger logger("LiveOpsVariableParser");
}

std::shared_ptr<LiveOpsVariableProfile> LiveOpsVariableParser::ImportContentForKey(
    const std::string& key, std::string_view data) const {
  const ContentType* type = _contentTypes.Find(key);
  // Empty text counts as no data and gives null, not built-in values; the defaults manager relies
  // on this for missing files.
  if (!type || data.empty()) return nullptr;
  DebugLoggingUtil::ReportTime(logger, "Will LiveOps Import: " + key);
  auto profile = type->Import(data);
  DebugLoggingUtil::ReportTime(logger, "Did LiveOps Import: " + key);
  return profile;
}

std::shared_ptr<LiveOpsVariableProfile> LiveOpsVariableParser::MakeDefaultProfileForContent(
    const std::string& key) const {
  const ContentType* type = _contentTypes.Find(key);
  return type ? type->Make() : nullptr;
}
