#include <gmock/gmock.h>

#include <fstream>

#include "GamePlayer.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/resources/TextResources.h"
#include "framework/values/TimeUtils.h"
#include "level/rules/session/KQSessionProfile.h"
#include "services/content/BundlePublisher.h"
#include "services/content/DLCManager.h"

namespace {

class NewContentTest : public testing::Test, protected GamePlayer {
 protected:
  int Moves() const {
    const auto level = std::dynamic_pointer_cast<const KQSessionProfile>(
        Scene()->SessionBuilder.GetSession()->GetLevelProfile());
    return level ? level->Moves : -1;
  }
  ~NewContentTest() override { TimeUtils::DevOffset = 0; }
  static DLCManager& Content() { return *Services::Get<DLCManager>(); }
  void GoToMap() {
    BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
    ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
  }
  /// To all games: the level that is selected with other moves, and another text.
  void Offer(int shippedMoves, int moves) {
    _level = Services::Get<UniverseAccessor>()
                 ->GetManager()
                 .GetSelector()
                 .GetActiveLevelSelection()
                 ->UniqueIdentifier;
    const std::string name = "\"Moves\": ";
    Change("Universes/Levels/Level_" + _level + ".json", name + std::to_string(shippedMoves),
           name + std::to_string(moves));
    Change("Localizations/English/English.json", "\"LEVEL_ALLCAPS\": \"Level\"",
           "\"LEVEL_ALLCAPS\": \"Stop\"");
    BundlePublisher(Folder / "online").Publish("Level Bundle", Folder / "source");
  }
  /// The shipped file with one text in the place of another.
  void Change(const std::string& file, const std::string& from, const std::string& to) {
    std::string text = TextResources::ReadFile("data/" + file).value_or("");
    const size_t at = text.find(from);
    ASSERT_NE(at, text.npos) << file;
    text.replace(at, from.size(), to);
    std::filesystem::create_directories((Folder / "source" / file).parent_path());
    std::ofstream(Folder / "source" / file) << text;
  }
  std::string _level;
};

TEST_F(NewContentTest, ComesAtTheNextVisitToTheMapAndNotIntoALevel) {
  ASSERT_TRUE(StartFirstLevel());
  const int shipped = Moves();
  Offer(shipped, 7);
  // The sync of the start may have found nothing.
  ASSERT_TRUE(RunUntil([&] {
    const DLCManifest* offered = Content().RemoteManifest();
    if (offered && !offered->bundles.empty() && Content().IsReadyToPromote()) return true;
    Content().PromoteDLC(nullptr);
    Content().Sync(nullptr);
    return false;
  }));
  ASSERT_TRUE(MakeMove());
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  EXPECT_EQ(Moves(), shipped);

  GoToMap();
  EXPECT_EQ(Content().GetPromotionStatus(), DLCManager::DLCStatusSynced);
  EXPECT_EQ(LocalizationManager::Instance->Localize("LEVEL_ALLCAPS"), "Stop");
  SelectLevel(_level);
  ASSERT_TRUE(StartLevel());
  EXPECT_EQ(Moves(), 7);
}

TEST_F(NewContentTest, IsThereAfterAnAbsenceOfHalfAnHour) {
  ASSERT_TRUE(StartFirstLevel());
  Offer(Moves(), 7);
  GoToMap();
  const auto comeBackAfter = [&](int minutes) {
    Game->SetPaused(true);
    TimeUtils::DevOffset += minutes * TimeUtils::MILLISECONDS_IN_A_MIN;
    Game->SetPaused(false);
    return RunUntil([&] { return IsOnMap(); });
  };
  const auto isNew = [] { return LocalizationManager::Instance->Localize("LEVEL_ALLCAPS") == "Stop"; };
  EXPECT_TRUE(comeBackAfter(29));
  EXPECT_FALSE(isNew());
  EXPECT_TRUE(comeBackAfter(30));
  EXPECT_TRUE(RunUntil(isNew));
}

}  // namespace
