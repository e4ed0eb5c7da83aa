/*
 * Runs the validator over the shipped data and over the data that the developer tools add, and
 * turns each problem it reports into a test failure.
 */
#include <gmock/gmock.h>

#include "debug/DeveloperTools.h"
#include "engine/platform/DeviceInformation.h"
#include "validation/ContentValidator.h"

namespace {

EngineOptions Shipped() {
  EngineOptions options;
  options.DataFolder = GAME_SOURCE_FOLDER "/data";
  return options;
}

// ADD_FAILURE doesn't end the test, so one run lists all problems. Warnings fail it just as errors
// do.
void ExpectNone(const ContentProblems& problems) {
  for (const std::string& error : problems.Errors) ADD_FAILURE() << error;
  for (const std::string& warning : problems.Warnings) ADD_FAILURE() << warning;
}

}  // namespace

TEST(DataFiles, HaveNoUnknownKeys) {
  ContentValidator validator(Shipped().DataFolder);
  EXPECT_NE(Engine::Current().GetDevice().GetVersion(), "0.0.0") << "the shipped version is not found";
  ExpectNone(validator.CheckContent());
  ExpectNone(validator.CheckShippedFiles(Shipped().DataFolder));
}

TEST(DataFiles, DeveloperFilesHaveNoUnknownKeys) {
  EngineOptions options = Shipped();
  // Has to come before the validator is built from these options and before back() reads the added
  // folder.
  DeveloperTools::AddData(options);
  ContentValidator validator(options, {}, DeveloperTools::Add);
  ExpectNone(validator.CheckShippedFiles(options.ExtraDataFolders.back()));
}
