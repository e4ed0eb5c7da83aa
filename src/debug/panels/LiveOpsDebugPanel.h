#pragma once

#include <memory>

#include "debug/menu/SimpleDebugWindowPanel.h"

class LiveOpsEventProfile;

/// Shows running and waiting live events, and starts events for testing.
class LiveOpsDebugPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;

 private:
  void AddRunning();
  void AddMessages();
  void AddTestEvents();
  static void Start(const std::string& messageKey, const std::shared_ptr<LiveOpsEventProfile>& event);

  /// If true, test events start immediately, otherwise at the next suitable moment.
  static inline bool _immediateDisplayOfInternalTests = true;
};

/// Shows the state of downloaded content.
class OTAViewerDebugPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;
};
