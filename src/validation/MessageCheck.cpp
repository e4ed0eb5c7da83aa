/*
 * Checks a message that starts an event by following its parts: the text is split, its key gives
 * the ids of the event, variant and prompt, and the event's file is read to compare them with. An
 * empty message, an unknown event or an unreadable file ends the check at once, since the later
 * steps need the event. After that, problems are collected, so a wrong variant, prompt and end are
 * reported together.
 */
#include "validation/MessageCheck.h"

#include <spdlog/fmt/fmt.h>
#include <spdlog/fmt/ranges.h>

#include "framework/values/ListUtils.h"
#include "framework/values/TimeUtils.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/KQLiveOpsManager.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/events/MessageDate.h"
#include "meta/account/AccountData.h"

namespace {

void CheckEnd(const std::string& end, const LiveOpsEventProfile& event, const LiveOpsEventIdentifier& id,
              ContentProblems& problems) {
  if (end == "IGNORE") return;
  const auto timer = event.GetExtension<TimedLiveOpsExtension>(id);
  const bool hasDate = timer && timer->IsPremiumTimer && timer->Type == TimerType::SpecificDate;
  const auto date = ReadMessageDate(end);
  // Without a fitting timer the date has no effect. It doesn't matter then whether it is in the
  // past, so the check ends here.
  if (date && !hasDate) {
    problems.Warnings.push_back("the end is ignored: the event needs a timer with Type 3 and IsPremiumTimer");
    return;
  }
  if (date && *date < TimeUtils::GetTimeNowInMilliseconds())
    problems.Warnings.push_back(fmt::format("the end \"{}\" is in the past, which ends the event", end));
  if (!date && !end.empty())
    problems.Errors.push_back(fmt::format(
        "the end \"{}\" can't be read, so the event would have none: write it like \"12-24-2030 18:00 Z\"",
        end));
  // EndTime is read last, because hasDate is only true if there is a timer. An end in the event's
  // own file makes one in the message unnecessary.
  if (end.empty() && hasDate && timer->EndTime == 0)
    problems.Warnings.push_back("the event has no end: add one, like \"; 12-24-2030 18:00 Z\"");
}

}  // namespace

ContentProblems MessageCheck::Check(const std::string& message, const std::vector<std::string>& events,
                                    const ContentFiles::Source& files) {
  const auto read = LiveOpsInputData::MakeFromRawMessage(message);
  if (!read) return {{"the message is empty: it needs the form Default_<event id>_<prompt id>"}, {}};
  const LiveOpsEventIdentifier id(read->MessageKey);
  if (!ListUtils::Contains(events, id.EventId))
    return {{fmt::format("unknown event \"{}\" (valid: {})", id.EventId, fmt::join(events, ", "))}, {}};
  const auto event = std::dynamic_pointer_cast<const LiveOpsEventProfile>(
      ContentFiles::Read(KQLiveOpsManager::DownloadDirectory + id.EventId + ".json", files).Content);
  // The id is in the list of events, so null means that its file can't be read or holds something
  // other than an event.
  if (!event) return {{fmt::format("the event \"{}\" can't be read", id.EventId)}, {}};
  ContentProblems problems;
  std::vector<std::string> variants = event->Variants;
  // The default variant can be used with each event, although it is added here and not taken from
  // the event's own list.
  variants.emplace_back(LiveOpsEventIdentifier::DefaultVariant);
  if (!ListUtils::Contains(variants, id.VariantId)) {
    problems.Errors.push_back(
        fmt::format("unknown variant \"{}\" (valid: {})", id.VariantId, fmt::join(variants, ", ")));
  }
  // A message may leave out the prompt. That is worth a warning only if the event has prompts that
  // could have been named.
  if (!id.HasContent()) {
    if (!event->PromptsById.empty())
      problems.Warnings.push_back(
          fmt::format("players see no message: none of the event's prompts is named ({})",
                      fmt::join(event->PromptsById.Keys(), ", ")));
  } else if (!event->PromptsById.Contains(id.ContentId)) {
    problems.Errors.push_back(fmt::format("the event has no prompt \"{}\" (valid: {})", id.ContentId,
                                          fmt::join(event->PromptsById.Keys(), ", ")));
  }
  CheckEnd(read->EventEndTimerOverride, *event, id, problems);
  return problems;
}
