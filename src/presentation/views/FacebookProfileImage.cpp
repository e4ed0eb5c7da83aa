/*
 * Shows either the downloaded picture or the default one. Populate resets the display, subscribes
 * to the server's return and starts a download, whose result arrives in Show, possibly before
 * Populate returns.
 */
#include "presentation/views/FacebookProfileImage.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "presentation/views/FacebookImageDownloadManager.h"

void FacebookProfileImage::Describe(Fields& fields) {
  fields("Target", Target);
  fields("DefaultImage", DefaultImage);
}

void FacebookProfileImage::Populate(const std::string& facebookId, const std::string& alternateAddress) {
  FacebookId = facebookId;
  // Must come before Load: a cached picture is shown immediately and would be cleared again.
  Show(nullptr);
  // Ends the previous player's subscription even when the new id is empty, so a cleared image
  // doesn't load again.
  _serverReturned.Reset();
  if (facebookId.empty() || !Target) return;
  _serverReturned =
      Services::Need<FacebookImageDownloadManager>().ServerReturned.Listen([this, alternateAddress] {
        // A picture that has already arrived is kept.
        if (!Target->Sprite) Load(alternateAddress);
      });
  Load(alternateAddress);
}

void FacebookProfileImage::Load(const std::string& alternateAddress) {
  Services::Need<FacebookImageDownloadManager>().StartImageDownload(
      FacebookId,
      [self = Handle(this), id = FacebookId](const std::shared_ptr<Sprite>& picture) {
        // The id may have changed during the download.
        if (self && self->FacebookId == id) self->Show(picture);
      },
      alternateAddress);
}

void FacebookProfileImage::Show(const std::shared_ptr<Sprite>& picture) {
  if (Target) {
    Target->Sprite = picture;
    Target->Object().SetActive(picture != nullptr);
  }
  if (DefaultImage) DefaultImage->Object().SetActive(picture == nullptr);
}
