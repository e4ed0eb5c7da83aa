#pragma once

#include <string>

#include "engine/core/Handle.h"

class SpriteRenderer;
class Transform;

/// Display of a piece or character: a sprite or a skeleton, with its position in the drawing order.
class IDisplayAdapter {
 public:
  virtual ~IDisplayAdapter() = default;
  virtual void SetLayerName(const std::string& name) = 0;
  virtual void SetLayerOrder(int order) = 0;
  virtual void SetActive(bool isActive) = 0;
  /// Transform of the displayed sprite or skeleton, or null if there is none.
  virtual Transform* GetTransform() const = 0;
};

class SpriteDisplayAdapter : public IDisplayAdapter {
 public:
  explicit SpriteDisplayAdapter(SpriteRenderer* renderer = nullptr);
  void SetLayerName(const std::string& name) override;
  void SetLayerOrder(int order) override;
  void SetActive(bool isActive) override;
  Transform* GetTransform() const override;

  Handle<SpriteRenderer> Renderer;
};
