/*
 * Plays an order level with its customers, their order bubbles and the bell, and checks that the
 * views keep up with the rules. Some tests start the session and swap pieces; others send the
 * packages by hand to force a timing that play would rarely give. The stage counts the blocks it
 * puts on the session's completion in the controller. These must return to zero once all customers
 * have left or grieved, or the level could not end.
 */
#include "engine/widgets/Canvas.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/input/PlayerInputBeginMechanic.h"
#include "level/match3/stages/OrderModule.h"
#include "level/view/BoardPlay.h"
#include "level/view/stage/FulfillOrdersHudStageWindowExtensionView.h"
#include "level/view/stage/FulfillOrdersStageView.h"
#include "presentation/PresentationComponents.h"

namespace {

/// An order level with its customers, as in the level scene.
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
    // The level is loaded before its data goes to the stage, and the stage joins the controller
    // before `Begin` starts the session, so it misses no package.
    Load("06");
    Stage->GlobalProfile = Data;
    Controller->SetCanvases({window.GetRect()});
    Controller->AddView(*Stage);
  }
  void Begin(int piecesForEach) {
    // The amounts are changed before the start, so that the rules and the bubbles begin with the
    // same small orders. The cast throws if the loaded level has no orders.
    for (auto& customer : dynamic_cast<IFulfillOrdersProfile&>(*Profile).GetCustomerProfiles()) {
      customer->AmountRequested = piecesForEach;
    }
    Start();
    Orders = Session->GetCommunicator<StageCommunicator>()->GetModuleAs<OrderModule>();
  }
  FulfillOrdersHudStageWindowExtensionView* Window = nullptr;
  FulfillOrdersStageView* Stage = nullptr;
  // Set by `Begin`, so it is null in the tests that only send packages.
  OrderModule* Orders = nullptr;
};

TEST_F(StagePlay, EveryoneIsServedAndLeavesAndTheLevelEndWaitsForThem) {
  Begin(5);
  PlayUntilInput();
  Run(4);
  // A reference, so the later size check sees the customers who are seated then.
  const auto& seated = Stage->StageExtension->ActiveCustomerViews;
  EXPECT_EQ(seated.size(), 3u);
  EXPECT_TRUE(Stage->StageExtension->NextUpCustomerView);
  EXPECT_EQ(Stage->StageExtension->TotalQueuedCustomerCount, 1);
  const auto bellSize = [&] { return Window->QueueBell->GetTransform().LocalScale().X; };
  EXPECT_GT(bellSize(), 0);

  int turns = 0;
  while (!Orders->IsGoalComplete()) {
    // Stops the test if the orders are never completed, instead of looping forever.
    ASSERT_LT(++turns, 20);
    Swap();
    PlayUntilInput();
    Run(6);
    // The bubbles must show the same orders as the rules.
    size_t waiting = 0;
    for (const auto& customer : Orders->ActiveCustomers) {
      // A served customer can still be in the rules' list, but no longer has an order to show.
      if (customer->Order.GetAmountNeeded() <= 0) continue;
      ++waiting;
      const auto bubble = Window->Orders.Get(customer->UniqueId);
      ASSERT_TRUE(bubble) << customer->Name << " in turn " << turns;
      EXPECT_EQ(bubble->LastAmount, customer->Order.GetAmountNeeded());
      EXPECT_TRUE(Stage->StageExtension->FindCustomer(customer->UniqueId));
    }
    // The loop finds missing bubbles; comparing the counts also finds those left over from served
    // customers.
    EXPECT_EQ(Window->Orders.size(), waiting);
  }
  EXPECT_EQ(bellSize(), 0) << "it would ring for nobody";
  // The goal is complete before the last customers have walked out, so they get time to leave.
  Run(8);
  EXPECT_EQ(seated.size(), 0u);
  EXPECT_EQ(Controller->BlocksFromSessionCompletion, 0);
}

/// The second customer's order is served while the first one still celebrates in the same place.
TEST_F(StagePlay, ACustomerServedBeforeThePlaceIsFreeArrivesAndLeaves) {
  auto creation = std::make_shared<OrderModule::CreationUpdatePackage>();
  creation->Slots = 3;
  creation->NonActiveCustomerCount = 2;
  Send(creation);
  for (const char* id : {"0", "1"}) {
    Customer customer;
    customer.UniqueId = id;
    customer.Name = "bear-red";
    // Both customers get the same place, so the second has to wait for the first to go.
    customer.CurrentSlot = 1;
    customer.Order.Amount = 2;
    // Each package gets a copy, since `Delivered` goes from 0 to 2 after the entry has been sent.
    const auto send = [&](auto package) {
      package->Customer = customer.Copy();
      Send(package);
    };
    send(std::make_shared<CustomerEnterUpdatePackage>());
    // Only the first customer has time to sit down. The second is served and sent away before it
    // could even enter.
    if (customer.UniqueId == "0") Run(5);
    customer.Order.Delivered = 2;
    send(std::make_shared<ItemDeliveryUpdatePackage>());
    send(std::make_shared<CustomerLeaveUpdatePackage>());
    Settle();
  }
  EXPECT_TRUE(Stage->StageExtension->FindCustomer("0"));
  // Customer "1" exists only as waiting packages so far, because "0" still holds the place.
  EXPECT_FALSE(Stage->StageExtension->FindCustomer("1"));
  Run(20);
  EXPECT_EQ(Window->Orders.size(), 0u);
  EXPECT_TRUE(Game->FindComponents<KQCustomerView>().empty());
  EXPECT_EQ(Controller->BlocksFromSessionCompletion, 0);
}

TEST_F(StagePlay, CustomersServedOnTheWayArriveAndLeave) {
  auto creation = std::make_shared<OrderModule::CreationUpdatePackage>();
  creation->Slots = 3;
  creation->NonActiveCustomerCount = 1;
  Send(creation);
  auto customer = std::make_shared<Customer>();
  customer->UniqueId = "0";
  customer->Name = "bear-red";
  customer->CurrentSlot = 1;
  customer->Order.Amount = 2;
  const auto enter = std::make_shared<CustomerEnterUpdatePackage>();
  // A copy with nothing delivered yet; the delivery below must not change what this package says.
  enter->Customer = customer->Copy();
  Send(enter);
  customer->Order.Delivered = 2;
  const auto delivery = std::make_shared<ItemDeliveryUpdatePackage>();
  delivery->Customer = customer->Copy();
  Send(delivery);
  const auto leave = std::make_shared<CustomerLeaveUpdatePackage>();
  leave->Customer = customer->Copy();
  Send(leave);
  Settle();
  EXPECT_TRUE(Stage->StageExtension->FindCustomer("0"));
  // The customer is still on the way, so there is no bubble yet although the order is already
  // served.
  EXPECT_EQ(Window->Orders.size(), 0u);
  bool wasSeenServed = false;
  // The served bubble shows only for a while, so every frame is looked at instead of only the end.
  for (int frames = 0; frames < 500; ++frames) {
    Game->RunFrame();
    const auto bubble = Window->Orders.Get("0");
    wasSeenServed |= bubble && bubble->LastAmount == 0 && bubble->Checkmark->Object().IsActive();
  }
  EXPECT_TRUE(wasSeenServed);
  EXPECT_EQ(Window->Orders.size(), 0u);
  EXPECT_TRUE(Game->FindComponents<KQCustomerView>().empty());
  EXPECT_EQ(Controller->BlocksFromSessionCompletion, 0);
}

TEST_F(StagePlay, CustomersComeFromBeyondEveryWindowAndAreThereAsSoon) {
  auto customer = std::make_shared<Customer>();
  customer->Name = "bear-red";
  CustomerView& view = Stage->StageExtension->BuildCustomer(*customer);
  std::vector<float> times;
  // A portrait window, a narrower one and a wide one, so the edges of the view lie at very
  // different distances.
  for (const Vec2 size : {Vec2{540, 960}, Vec2{400, 900}, Vec2{1920, 1080}}) {
    Game->SetScreenSize(size);
    Run(0.1f);
    const Vec3 entrance = Window->GetQueuedOffscreenCustomerPosition();
    // Customers must start more than one unit beyond the right edge and leave as far beyond the
    // left one, so that nobody pops up in view.
    EXPECT_GT(entrance.X, Camera::Main()->ScreenToWorld({size.X, 0, 0}).X + 1) << size.X;
    EXPECT_LT(Window->GetCompletedOffscreenCustomerPosition().X, Camera::Main()->ScreenToWorld({}).X - 1)
        << size.X;
    view.GetTransform().SetPosition(entrance);
    times.push_back(Stage->StageExtension->GetWalkDuration(Window->GetCustomerPositionAt(0), view));
  }
  // The way in is longer in a wide window, but the time must match the first window's to within
  // 0.01, so the pace has to follow the distance.
  EXPECT_THAT(times, testing::Each(testing::FloatNear(times[0], 0.01f)));
}

TEST_F(StagePlay, CustomersWorryWhenMovesRunLowAndTheEndWaitsForTheirGrief) {
  Begin(5);
  PlayUntilInput();
  Run(4);
  const auto moodAt = [&](int movesLeft) {
    auto turn = std::make_shared<PlayerInputBeginUpdate>();
    turn->NumberOfMovesLeft = movesLeft;
    Send(turn);
    Run(0.1f);
    return Stage->StageExtension->CurrentSpecialGlobalCharacterIdle;
  };
  EXPECT_EQ(moodAt(6), CharacterAnimationOptions::Idle);
  // Worry begins at exactly 5 moves, the count at which the HUD's label also takes its low colour.
  EXPECT_EQ(moodAt(5), CharacterAnimationOptions::Worry);
  EXPECT_EQ(moodAt(0), CharacterAnimationOptions::NoMoves);
  auto answer = std::make_shared<ContinueGameUpdate>();
  // `false` means that the player does not go on, so the level is lost.
  answer->ContinueEvent = std::make_shared<ContinueGameEvent>(false, std::vector<std::string>());
  Send(answer);
  Run(1);
  // One block for each of the three seated customers; all are lifted when their grief is over.
  EXPECT_EQ(Controller->BlocksFromSessionCompletion, 3);
  Run(2);
  EXPECT_EQ(Controller->BlocksFromSessionCompletion, 0);
}

TEST_F(StagePlay, CustomersDontGrieveWhenMovesAreAddedAtOnce) {
  Begin(5);
  PlayUntilInput();
  Run(4);
  // Collects the distinct animations that the seated customers are set to keep playing, so two
  // moments can be compared without naming the animations.
  const auto findMoods = [&] {
    std::set<std::string> moods;
    for (const auto& [slot, customer] : Stage->StageExtension->ActiveCustomerViews) {
      const SpineDisplayAdapter& adapter = *dynamic_cast<KQCustomerView&>(*customer).SpineAdapter;
      moods.insert(adapter.Animation->GetHighestPersistantBundle()->GetNextAnimationId()->EnumId);
    }
    return moods;
  };
  const auto calm = findMoods();
  for (const bool isSlow : {false, true}) {
    Send(std::make_shared<LimitReachedUpdate>());
    Run(isSlow ? 3 : 1);
    // After a short wait the customers must still be calm; after the longer one their mood must
    // have changed.
    EXPECT_EQ(findMoods() == calm, !isSlow);
    auto answer = std::make_shared<ContinueGameUpdate>();
    answer->ContinueEvent = std::make_shared<ContinueGameEvent>(true, std::vector<std::string>());
    Send(answer);
    Run(3);
    // Both answers add moves, so the customers end up calm either way, which also gives the second
    // round the same start as the first.
    EXPECT_EQ(findMoods(), calm) << (isSlow ? "late" : "at once");
  }
}

}  // namespace
