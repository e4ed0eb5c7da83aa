#pragma once

#include <memory>
#include <string>

class RecordedSessionProfile;
class UniverseSelector;

/// Determines whether to show a recorded play, and which one. Owned by the level scene's controller.
class LevelReplayBuilder {
 public:
  /// Type of level selections that contain a recording.
  static constexpr const char* ReplaySelectionKey = "selection_level_replay";

  void Setup(const UniverseSelector& selector);
  /// Returns null if the recording can't be read.
  std::shared_ptr<const RecordedSessionProfile> GetReplayProfile() const;
  const std::string& GetReplayData() const { return _autoReplayData; }
  bool ShouldRunAReplay() const { return _shouldAutoReplay; }

 private:
  bool _shouldAutoReplay = false;
  std::string _autoReplayData;
};
