/*
 * Shows a product with its price and turns the player's choice into an answer. `Ask` fills the
 * labels and stores the callback. `OnFirstFrame` connects the four buttons and the back key to
 * `Close`, which passes the answer on and destroys the window's object.
 */
#include "sdk/billing/BillingWindow.h"

#include "engine/core/Engine.h"
#include "engine/platform/Input.h"
#include "engine/resources/ObjectLink.h"

void BillingWindow::Describe(Fields& fields) {
  fields("Product", Product, FieldRule::Required);
  fields("Price", Price, FieldRule::Required);
  fields("PayButton", PayButton, FieldRule::Required);
  fields("CancelButton", CancelButton, FieldRule::Required);
  fields("PendingButton", PendingButton, FieldRule::Required);
  fields("FailButton", FailButton, FieldRule::Required);
}

void BillingWindow::Ask(const BillingSkuInfo& product, std::function<void(Answer)> onAnswer) {
  Product->Text = product.Description;
  Price->Text = product.Price;
  _onAnswer = std::move(onAnswer);
}

void BillingWindow::OnFirstFrame() {
  const std::pair<Handle<Button>, Answer> answers[] = {{PayButton, Answer::Pay},
                                                       {CancelButton, Answer::Cancel},
                                                       {PendingButton, Answer::Pending},
                                                       {FailButton, Answer::Fail}};
  for (const auto& [button, answer] : answers) {
    // Copies the answer into the lambda, because the local array is gone by the time of a click.
    button->Clicked.ListenForever([this, answer = answer] { Close(answer); });
  }
  _backKey = GetEngine().GetInput().TakeBack([this] { Close(Answer::Cancel); });
}

void BillingWindow::Close(Answer answer) {
  // Empties `_onAnswer` before the call, so that a second `Close`, even one from inside the
  // callback, has nobody left to answer.
  SafeInvoke(std::exchange(_onAnswer, nullptr), answer);
  Object().Destroy();
}
