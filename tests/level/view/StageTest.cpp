#include "engine/ui/Canvas.h"
#include "level/match3/stages/OrderModule.h"
#include "level/view/BoardPlay.h"
#include "level/view/stage/FulfillOrdersHudStageWindowExtensionView.h"
#include "level/view/stage/FulfillOrdersStageView.h"
#include "presentation/PresentationComponents.h"

namespace {

/// A level of orders with its customers, as the level's scene has them.
class StagePlay : public BoardPlay {
 protected:
  StagePlay() {
    AddPresentationComponents(Game->GetClasses());
    auto& resources = Game->GetResources();
    resources.Load<ObjectTemplate>("level/character-animations")->Instantiate();
    EngineObject& canvas = Game->Create("Canvas");
    canvas.AddComponent<Canvas>();
    EngineObject& window = resources.Load<ObjectTemplate>("level/stage/orders-window")->Instantiate(&canvas);
    Window = window.GetComponent<FulfillOrdersHudStageWindowExtensionView>();
    Stage = resources.Load<ObjectTemplate>("level/stage/orders")
                ->Instantiate()
                .GetComponent<FulfillOrdersStageView>();
    Load("06");
    Stage->GlobalProfile = Data;
    Controller->SetCanvases({window.GetRect()});
    Controller->AddView(*Stage);
  }
  void Begin(int piecesForEach) {
    for (auto& customer : dynamic_cast<IFulfillOrdersProfile&>(*Profile).GetCustomerProfiles()) {
      customer->AmountRequested = piecesForEach;
    }
    Start();
    Orders = Session->GetCommunicator<StageCommunicator>()->GetModuleAs<OrderModule>();
  }
  FulfillOrdersHudStageWindowExtensionView* Window = nullptr;
  FulfillOrdersStageView* Stage = nullptr;
  OrderModule* Orders = nullptr;
};

TEST_F(StagePlay, EveryoneIsServedAndLeavesAndTheLevelEndWaitsForThem) {
  Begin(5);
  PlayUntilInput();
  Run(4);
  const auto& seated = Stage->StageExtension->ActiveCustomerViews;
  EXPECT_EQ(seated.size(), 3u);
  EXPECT_TRUE(Stage->StageExtension->NextUpCustomerView);
  EXPECT_EQ(Stage->StageExtension->TotalQueuedCustomerCount, 1);

  int turns = 0;
  while (!Orders->IsGoalComplete()) {
    ASSERT_LT(++turns, 20);
    Swap();
    PlayUntilInput();
    Run(6);
    // The bubbles say what the rules have.
    size_t waiting = 0;
    for (const auto& customer : Orders->ActiveCustomers) {
      if (customer->Order.GetAmountNeeded() <= 0) continue;
      ++waiting;
      const auto bubble = Window->Orders.Get(customer->UniqueId);
      ASSERT_TRUE(bubble) << customer->Name << " in turn " << turns;
      EXPECT_EQ(bubble->LastAmount, customer->Order.GetAmountNeeded());
      EXPECT_TRUE(Stage->StageExtension->FindCustomer(customer->UniqueId));
    }
    EXPECT_EQ(Window->Orders.size(), waiting);
  }
  Run(8);
  EXPECT_EQ(seated.size(), 0u);
  EXPECT_EQ(Controller->BlocksFromSessionCompletion, 0);
}

}  // namespace
