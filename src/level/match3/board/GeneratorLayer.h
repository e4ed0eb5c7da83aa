/*
 * Defines board layers that differ only in their kind and in the name given to `BoardLayer`. That
 * name can differ from the class name: `LayoutEditLayer` is called "Mechanic".
 */
#pragma once

#include "level/engine/board/BoardLayer.h"

class GeneratorLayer : public BoardLayer {
 public:
  KIND(GeneratorLayer, BoardLayer)
  GeneratorLayer() : BoardLayer("Generator") {}
};

class LayoutEditLayer : public BoardLayer {
 public:
  KIND(LayoutEditLayer, BoardLayer)
  LayoutEditLayer() : BoardLayer("Mechanic") {}
};

class OverlayLayer : public BoardLayer {
 public:
  KIND(OverlayLayer, BoardLayer)
  OverlayLayer() : BoardLayer("Overlay 1") {}
};

class UnderlayLayer : public BoardLayer {
 public:
  KIND(UnderlayLayer, BoardLayer)
  UnderlayLayer() : BoardLayer("Underlay 1") {}
};
