#pragma once

#include <memory>
#include <string>

#include "level/engine/profiles/InputEventProfileParser.h"
#include "level/match3/board/MatchThreeLevelProfileParser.h"
#include "level/rules/session/KQSessionSetup.h"

/// Reads the levels of this game, and keeps one board factory for every kind of level. A level that needs a
/// mode or an element that isn't built yet gives none, and the log says what it needs.
class KQLevelProfileParser : public MatchThreeLevelProfileParser {
 public:
  KQLevelProfileParser();
  /// The one of the process, made at its first use.
  static const KQLevelProfileParser& Instance();

  std::shared_ptr<const SessionSetup> GetDefaultSessionSetup() const override {
    return GetDefaultSessionSetupWithoutInstance();
  }
  static std::shared_ptr<KQSessionSetup> GetDefaultSessionSetupWithoutInstance();

 protected:
  std::shared_ptr<LevelProfile> MakeProfileWithSessionId(const std::string& sessionId,
                                                         std::shared_ptr<const SessionSetup> setup,
                                                         const std::string& text,
                                                         const ConverterList& converters) const override;
  std::shared_ptr<BoardFactory> MakeDefaultBoardFactory(const SessionSetup* setup) const override;
  ConverterList MakeSessionProfileConverters() const override;
  std::shared_ptr<const CellElementConverter> MakeCellElementConverter(
      std::shared_ptr<const SessionSetup> setup) const override;
  std::shared_ptr<const BoardElementConverter> MakeBoardElementConverter(
      std::shared_ptr<const SessionSetup> setup) const override;
};

/// Reads the presets that all levels share.
class KQGlobalProfileParser : public GlobalProfileParser {
 public:
  std::shared_ptr<RequiredLevelDataProfile> Import(const std::string& text) const override;
};

/// Knows everything that a player can do in a level of this game.
class KQInputEventProfileParser : public InputEventProfileParser {
 public:
  KQInputEventProfileParser();
};
