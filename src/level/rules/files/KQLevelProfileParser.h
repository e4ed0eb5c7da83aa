#pragma once

#include <memory>
#include <string>

#include "level/engine/profiles/InputEventProfileParser.h"
#include "level/match3/board/MatchThreeLevelProfileParser.h"
#include "level/rules/session/KQSessionSetup.h"

/// Reads this game's levels, with a board factory for each kind of level. Returns null for levels of an
/// unknown mode, and logs an error.
class KQLevelProfileParser : public MatchThreeLevelProfileParser {
 public:
  KQLevelProfileParser();
  /// The shared instance, created on first use.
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

/// Reads the presets shared by all levels.
class KQGlobalProfileParser : public GlobalProfileParser {
 public:
  std::shared_ptr<RequiredLevelDataProfile> Import(const std::string& text) const override;
};

/// Reads all inputs that a player can make in a level of this game.
class KQInputEventProfileParser : public InputEventProfileParser {
 public:
  KQInputEventProfileParser();
};
