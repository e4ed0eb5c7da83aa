#include "presentation/views/FacebookProfileImage.h"

#include "engine/resources/ObjectLink.h"

void FacebookProfileImage::Describe(Fields& fields) {
  fields("Target", Target);
  fields("DefaultImage", DefaultImage);
}

void FacebookProfileImage::Populate(const std::string& facebookId, const std::string&) {
  FacebookId = facebookId;
  SetDefaultImages();
}

void FacebookProfileImage::SetDefaultImages() {
  if (Target) Target->Object().SetActive(false);
  if (DefaultImage) DefaultImage->Object().SetActive(true);
}
