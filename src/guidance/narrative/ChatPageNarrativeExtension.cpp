/*
 * Hands the chats to a view that can show them, or else reports completion immediately so the step
 * can continue.
 */
#include "guidance/narrative/ChatPageNarrativeExtension.h"

void ChatPageNarrativeExtension::Start(const StartExtensionData& data) {
  auto* view = dynamic_cast<IDeliveryNarrativeView*>(data.View);
  if (view && !ChatDataInOrder.empty()) {
    view->DisplayCharacterChatViewPage(ChatDataInOrder, data.DoneAction);
  } else if (data.DoneAction) {
    data.DoneAction();
  }
}
