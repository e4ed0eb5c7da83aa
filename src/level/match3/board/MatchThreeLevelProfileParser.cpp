/*
 * Chooses the board factory and the converters for a session setup by its hash string, then passes
 * them on to the subclass that builds the level profile.
 */
#include "level/match3/board/MatchThreeLevelProfileParser.h"

std::shared_ptr<BoardFactory> MatchThreeLevelProfileParser::GetFactoryForSessionSetup(
    const SessionSetup* setup) const {
  const auto* factory = setup ? Factories.Find(setup->MakeHashString()) : nullptr;
  return factory ? *factory : MakeDefaultBoardFactory(setup);
}

ConverterList MatchThreeLevelProfileParser::MakeConverters(
    const std::shared_ptr<const SessionSetup>& setup) const {
  const auto* known = setup ? Factories.Find(setup->MakeHashString()) : nullptr;
  const std::shared_ptr<BoardFactory>& factory = known ? *known : DefaultFactory;
  // An unknown setup is treated like a missing one, so the board converters never receive a setup
  // that has no registered factory.
  const std::shared_ptr<const SessionSetup> knownSetup = known ? setup : nullptr;
  ConverterList converters = {
      MakeCellElementConverter(knownSetup),
      std::make_shared<CellElementExtensionConverter>(factory ? factory->ElementFactory : nullptr),
      MakeBoardElementConverter(knownSetup)};
  for (auto& converter : MakeSessionProfileConverters()) converters.push_back(std::move(converter));
  return converters;
}

std::shared_ptr<LevelProfile> MatchThreeLevelProfileParser::MakeProfileOfType(
    std::shared_ptr<const SessionSetup> setup, const std::string& text, bool allowDefault) const {
  if (!setup || (!allowDefault && text.empty())) return nullptr;
  // Copied before the setup is moved in the call below, since the order in which arguments are
  // evaluated isn't fixed.
  const std::string id = setup->Id;
  const ConverterList converters = MakeConverters(setup);
  return MakeProfileWithSessionId(id, std::move(setup), text, converters);
}
