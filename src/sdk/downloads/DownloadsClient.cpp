/*
 * Asks the online service for the manifest and for bundle addresses, and reduces each answer's map
 * to a single text. Outcome, error and time are passed on unchanged, so callers can tell a failure
 * from an empty text.
 */
#include "sdk/downloads/DownloadsClient.h"

#include "framework/core/MapValue.h"
#include "framework/network/AddressText.h"

void DownloadsClient::GetDlcMetaData(int version, std::function<void(OnlineAnswer<std::string>)> answer) {
  Ask("GetDlcMetaData", {{"version", version}},
      [answer = std::move(answer)](const OnlineAnswer<AnyValue::Map>& came) {
        answer({came.Outcome, came.Error, came.Time, TextIn(came.Value, "manifest")});
      });
}

void DownloadsClient::GetDownloadable(const std::string& shortCode,
                                      std::function<void(OnlineAnswer<std::string>)> answer) {
  Ask("GetDownloadable", {{"shortCode", shortCode}},
      [this, answer = std::move(answer)](const OnlineAnswer<AnyValue::Map>& came) {
        const std::string path = TextIn(came.Value, "path");
        // A `path` is relative to the store's file address and is escaped before it is appended.
        // Without one, the answer's `url` is used as it is.
        answer({came.Outcome, came.Error, came.Time,
                path.empty() ? TextIn(came.Value, "url")
                             : Store().FilesAddress() + "/" + EscapeForAddress(path, "/")});
      });
}
