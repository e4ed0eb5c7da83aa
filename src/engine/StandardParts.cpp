#include "engine/StandardParts.h"

#include "engine/core/Engine.h"
#include "engine/graphics/Graphics.h"

void AddStandardParts(Engine& engine) {
  GraphicsOptions graphics;
  graphics.Title = "Scoop Trail";
  graphics.CacheFolder = engine.Options().CacheFolder;
  engine.AddService<Graphics>(engine, graphics);
}
