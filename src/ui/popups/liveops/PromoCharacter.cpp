/*
 * Turns the names of a rig, a skin and an animation into the start data of a Spine view, replacing
 * the rig with the asset of a known character where there is one.
 */
#include "ui/popups/liveops/PromoCharacter.h"

#include "presentation/skeletons/SimpleSpineView.h"
#include "presentation/skeletons/SpineAnimationContent.h"

void PromoCharacter::ShowIn(SimpleSpineView& view) const {
  SimpleSpineView::SimpleSpineViewInitData data;
  data.UniqueId = Rig;
  data.Skin = Skin;
  const auto* content = SpineAnimationCharacterContent::Instance();
  if (const auto known = content ? content->GetInfoForCharacterName(Rig) : nullptr) {
    data.UniqueId = known->Identifier.AssetIdentifier;
    // A skin that was chosen explicitly wins; only "default" gives way to the character's own
    // skin.
    if (Skin == "default") data.Skin = known->Identifier.SkinIdentifier;
  }
  data.StartingAnimation = 0;
  data.ConvertAnimToString = [name = Animation](int) { return name; };
  data.NeedsAsset = data.AllowReInitialization = data.UseStaticSpineIfAvailable = true;
  view.Initialize(std::move(data));
}
