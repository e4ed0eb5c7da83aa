/*
 * Shows a message that closes by itself. DisplayBannerAfterDelay builds the banner, sets its
 * opening delay and then shows it, while DidOpen starts the countdown to closing. The two times
 * are separate, so a longer opening delay doesn't shorten the display.
 */
#include "ui/popups/general/BannerPopup.h"

#include "engine/resources/ObjectLink.h"
#include "presentation/popups/GeneralPopups.h"
#include "presentation/popups/LivesPopups.h"
#include "presentation/views/LocalizedRichUiText.h"

void BannerPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("OptionalStylizedText", OptionalStylizedText);
  fields("TimeToPersistAfterOpenAndBeforeClose", TimeToPersistAfterOpenAndBeforeClose);
}

void BannerPopup::Populate(const std::string& optionalBannerTextKey, Action onCloseCompletion) {
  if (!optionalBannerTextKey.empty()) LocalizedRichUiText::Show(OptionalStylizedText, optionalBannerTextKey);
  if (onCloseCompletion) OnCloseCompletion.ListenForever(std::move(onCloseCompletion));
}

void BannerPopup::DidOpen() {
  Popup::DidOpen();
  // For example, the lives banner has an opening delay of 0.3 seconds and, with the default field
  // value, is closed 1.2 seconds after this call.
  Delay([this] { Close(); }, TimeToPersistAfterOpenAndBeforeClose);
}

BannerPopup* GeneralPopups::DisplayBannerAfterDelay(const std::string& key, const std::string& textKey,
                                                    float delay, std::function<void()> completion) {
  auto* banner = Make<BannerPopup>(key, &BannerPopup::Populate, textKey, std::move(completion));
  // Must be set before Show, which is why the banner is built with Make and not with Open. If Make
  // returns null, the caller gets null too.
  if (banner) banner->DelayBeforeOpen = delay;
  Show(banner);
  return banner;
}

void LivesPopups::ShowLivesFullBanner(Action afterBannerDismissalAction) {
  GeneralPopups::DisplayBannerAfterDelay("LivesRefilledBanner", "", 0.3f,
                                         std::move(afterBannerDismissalAction));
}
