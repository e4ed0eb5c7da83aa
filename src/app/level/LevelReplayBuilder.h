#pragma once

#include <memory>
#include <string>

class RecordedSessionProfile;
class UniverseSelector;

/// Knows whether a recorded play is to be shown, and which. Owned by the level scene's controller.
class LevelReplayBuilder {
 public:
  /// The type under which the recording is selected.
  static constexpr const char* ReplaySelectionKey = "selection_level_replay";

  void Setup(const UniverseSelector& selector);
  /// Null when it can't be read.
  std::shared_ptr<const RecordedSessionProfile> GetReplayProfile() const;
  const std::string& GetReplayData() const { return _autoReplayData; }
  bool ShouldRunAReplay() const { return _shouldAutoReplay; }

 private:
  bool _shouldAutoReplay = false;
  std::string _autoReplayData;
};
