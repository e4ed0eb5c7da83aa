#pragma once

#include <memory>

#include "debug/menu/SimpleDebugWindowPanel.h"

class LiveOpsEventProfile;

/// Shows what runs and waits of events, and starts events for trying them out.
class LiveOpsDebugPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;

 private:
  void AddRunning();
  void AddMessages();
  void AddTestEvents();
  static void Start(const std::string& messageKey, const std::shared_ptr<LiveOpsEventProfile>& event);

  /// Test events start when they are tapped; otherwise when the game has a moment for them.
  static inline bool _immediateDisplayOfInternalTests = true;
};

/// Shows the state of downloaded content.
class OTAViewerDebugPanel : public SimpleDebugWindowPanel {
 protected:
  void AddOptions() override;
};
