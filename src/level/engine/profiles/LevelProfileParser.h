#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/profiles/ProfileParser.h"
#include "level/engine/board/BoardFactory.h"
#include "level/engine/profiles/LevelProfile.h"
#include "level/engine/profiles/RequiredLevelDataProfile.h"

/// Reads and writes level files. The session setup, not the file, determines the class of the level and the
/// converters of its board. Several threads can read levels with different setups at the same time.
class LevelProfileParser : public ProfileParser {
 public:
  virtual ~LevelProfileParser() = default;
  virtual std::shared_ptr<const SessionSetup> GetDefaultSessionSetup() const = 0;
  virtual std::shared_ptr<BoardFactory> GetFactoryForSessionSetup(const SessionSetup* setup) const = 0;

  const std::vector<std::shared_ptr<const SessionSetup>>& GetAllPossibleSessions() const { return AllSetups; }
  std::string ExportLevel(const LevelProfile& profile) const { return ExportProfile(profile, false); }
  /// Returns null if the text is empty or invalid, or if the setup isn't supported.
  std::shared_ptr<LevelProfile> ImportLevel(std::shared_ptr<const SessionSetup> setup,
                                            const std::string& text) const {
    return MakeProfileOfType(std::move(setup), text, false);
  }
  std::shared_ptr<LevelProfile> ConvertLevelToSessionSetup(
      const LevelProfile& profile, std::shared_ptr<const SessionSetup> conversionSetup) const;

 protected:
  virtual std::shared_ptr<LevelProfile> MakeProfileOfType(std::shared_ptr<const SessionSetup> setup,
                                                          const std::string& text,
                                                          bool allowDefault) const = 0;
  /// Creates a new level if the text is empty. The given converters take precedence over the registered ones.
  template <class T>
  std::shared_ptr<T> MakeProfile(std::shared_ptr<const SessionSetup> setup, const std::string& text,
                                 ConverterList converters) const {
    std::shared_ptr<T> profile;
    if (text.empty()) {
      profile = std::make_shared<T>();
      profile->CreateNew();
    } else {
      for (auto& registered : GetConverters()) converters.push_back(std::move(registered));
      profile = ImportProfileWith<T>(text, std::move(converters));
    }
    if (profile) profile->AttachSetup(std::move(setup));
    return profile;
  }

  std::vector<std::shared_ptr<const SessionSetup>> AllSetups;
  /// By the hash string of the setup.
  OrderedMap<std::string, std::shared_ptr<BoardFactory>> Factories;
};

/// Reads the data shared by all levels. Games subclass it to read their own class.
class GlobalProfileParser : public ProfileParser {
 public:
  virtual ~GlobalProfileParser() = default;
  virtual std::shared_ptr<RequiredLevelDataProfile> Import(const std::string& text) const;
};
