/*
 * Provides a content variable service whose default texts come from a test or, failing that, from
 * the usual loader. `Add` registers a type, stores its text under the default file name and loads
 * the defaults again, so calls can be chained.
 */
#pragma once

#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Services.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/ProfileLoader.h"
#include "framework/storage/MemoryDataStore.h"

/// Serves content variables from the texts of a test, and from the shipped files where the test gives no
/// text.
class TestContent {
 public:
  template <class T>
  TestContent& Add(const std::string& text = "", const std::string& key = T::ContentVariableKey) {
    _parser->AddContent<T>(key);
    if (!text.empty()) {
      _loader->Texts.Set(LiveOpsVariableDefaultsManager::ConvertKeyToDefaultFileName(key), text);
    }
    // Must follow the registration and the text, as the loader looks into `Texts` when it is asked
    // for a file.
    _service.Defaults().Load(&_store, nullptr, false);
    return *this;
  }

 private:
  class Loader : public ProfileLoader {
   public:
    Loader() : ProfileLoader("", "Data/") {}
    OrderedMap<std::string, std::string> Texts;
    Text Load(const std::string& fileName, const std::string& filePath) override {
      // A missing entry means that `Add` got no text, so the file is loaded as usual.
      const std::string* text = Texts.Find(fileName);
      return text ? *text : ProfileLoader::Load(fileName, filePath);
    }
  };

  MemoryDataStore _store;
  std::shared_ptr<LiveOpsVariableParser> _parser = std::make_shared<LiveOpsVariableParser>();
  std::shared_ptr<Loader> _loader = std::make_shared<Loader>();
  Provided<LiveOpsVariableService> _service{
      _store, std::make_shared<LiveOpsVariableDefaultsManager>(_parser, _loader)};
};
