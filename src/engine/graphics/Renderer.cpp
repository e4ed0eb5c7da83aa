/*
 * Keeps the list of active renderers in `Graphics` up to date and stores the sorting place, whose
 * layer is described by name.
 */
#include "engine/graphics/Renderer.h"

#include "engine/graphics/Graphics.h"

void Renderer::Describe(Fields& fields) {
  std::string layer = LayerName();
  fields("SortingLayer", layer);
  if (fields.IsReading() && layer != LayerName()) SetLayerName(layer);
  fields("SortingOrder", _place.Order);
}

void Renderer::OnEnable() {
  if (Graphics::Exists()) Graphics::Current()._renderers.push_back(this);
}

void Renderer::OnDisable() {
  if (!Graphics::Exists()) return;
  auto& renderers = Graphics::Current()._renderers;
  // Leaves a null entry instead of erasing, so other entries keep their positions; loops over the
  // list must expect nulls.
  std::replace(renderers.begin(), renderers.end(), this, static_cast<Renderer*>(nullptr));
}
