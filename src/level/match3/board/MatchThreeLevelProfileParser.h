#pragma once

#include <memory>
#include <string>

#include "level/engine/board/CellElementConverter.h"
#include "level/engine/profiles/LevelProfileParser.h"

/// Reads levels whose elements depend on the session setup. Creates new converters for every import, so
/// several threads can read levels with different setups. The game's subclass fills `AllSetups`, `Factories`
/// and `DefaultFactory` in its constructor.
class MatchThreeLevelProfileParser : public LevelProfileParser {
 public:
  std::shared_ptr<BoardFactory> GetFactoryForSessionSetup(const SessionSetup* setup) const override;
  /// Returns the converters for this setup. If the setup is null or unknown, returns converters that don't
  /// depend on a setup.
  ConverterList MakeConverters(const std::shared_ptr<const SessionSetup>& setup = nullptr) const;

 protected:
  virtual std::shared_ptr<LevelProfile> MakeProfileWithSessionId(const std::string& sessionId,
                                                                 std::shared_ptr<const SessionSetup> setup,
                                                                 const std::string& text,
                                                                 const ConverterList& converters) const = 0;
  virtual std::shared_ptr<BoardFactory> MakeDefaultBoardFactory(const SessionSetup* setup) const = 0;
  /// Converters in addition to the three for boards.
  virtual ConverterList MakeSessionProfileConverters() const { return {}; }
  virtual std::shared_ptr<const CellElementConverter> MakeCellElementConverter(
      std::shared_ptr<const SessionSetup> setup) const {
    return std::make_shared<CellElementConverter>(std::move(setup));
  }
  virtual std::shared_ptr<const BoardElementConverter> MakeBoardElementConverter(
      std::shared_ptr<const SessionSetup> setup) const {
    return std::make_shared<BoardElementConverter>(std::move(setup));
  }
  std::shared_ptr<LevelProfile> MakeProfileOfType(std::shared_ptr<const SessionSetup> setup,
                                                  const std::string& text, bool allowDefault) const override;

  std::shared_ptr<BoardFactory> DefaultFactory;
};
