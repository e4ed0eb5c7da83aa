/*
 * Adds the two support windows, help and conversation, to the given component classes.
 */
#include "presentation/popups/SupportPopups.h"

#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/popups/support/ConversationPopup.h"
#include "ui/popups/support/HelpPopup.h"

void AddSupportPopups(ComponentClasses& classes) {
  classes.Add<ConversationPopup>();
  classes.Add<HelpPopup>();
}
