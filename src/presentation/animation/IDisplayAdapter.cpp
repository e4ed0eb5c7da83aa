/*
 * Forwards drawing order and visibility to a sprite renderer through a handle that is tested
 * before each use, so an adapter without a renderer ignores changes and has no transform.
 */
#include "presentation/animation/IDisplayAdapter.h"

#include "engine/graphics/SpriteRenderer.h"

SpriteDisplayAdapter::SpriteDisplayAdapter(SpriteRenderer* renderer) : Renderer(renderer) {}

void SpriteDisplayAdapter::SetLayerName(const std::string& name) {
  if (Renderer) Renderer->SetLayerName(name);
}

void SpriteDisplayAdapter::SetLayerOrder(int order) {
  if (Renderer) Renderer->SetLayerOrder(order);
}

void SpriteDisplayAdapter::SetActive(bool isActive) {
  // Switches the renderer's object, not the renderer alone.
  if (Renderer) Renderer->Object().SetActive(isActive);
}

Transform* SpriteDisplayAdapter::GetTransform() const {
  return Renderer ? &Renderer->GetTransform() : nullptr;
}
