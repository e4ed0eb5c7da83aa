#include "framework/content/LiveOpsVariableParser.h"

std::shared_ptr<LiveOpsVariableProfile> LiveOpsVariableParser::ImportContentForKey(
    const std::string& key, std::string_view data) const {
  const ContentType* type = _contentTypes.Find(key);
  return type && !data.empty() ? type->Import(data) : nullptr;
}

std::shared_ptr<LiveOpsVariableProfile> LiveOpsVariableParser::MakeDefaultProfileForContent(
    const std::string& key) const {
  const ContentType* type = _contentTypes.Find(key);
  return type ? type->Make() : nullptr;
}
