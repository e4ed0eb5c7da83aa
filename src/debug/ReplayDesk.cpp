/*
 * Finds the newest reported play in the online database and forwards its recording to a player as
 * a notification of the form {"ir": {"data": recording}}.
 */
#include "debug/ReplayDesk.h"

#include "debug/DebugManager.h"
#include "framework/core/Json.h"

void ReplayDesk::SendLast(const std::string& player, const std::string& watcher,
                          std::function<void(OnlineAnswer<std::monostate>)> answer) {
  Send(
      "SendInstantReplay",
      [=](OnlineDatabase& data) {
        // With an empty player the condition becomes '' IN ('', Account), which holds for every
        // row. Otherwise only rows of that account match.
        const auto plays = data.Run(
            "SELECT Account, Data FROM AccountReports WHERE Collection = 'playerReplayLog' AND ? IN ('', "
            "Account)"
            " ORDER BY Time DESC LIMIT 1",
            player);
        if (plays.empty()) throw OnlineRefusal("no such play has been reported");
        const AnyValue::Map message{{"ir", AnyValue::Map{{"data", plays[0].Text("Data")}}}};
        data.Notify(watcher.empty() ? plays[0].Text("Account") : watcher, DebugManager::InstantReplayMessage,
                    WriteJson(AnyValue(message)));
      },
      std::move(answer));
}
