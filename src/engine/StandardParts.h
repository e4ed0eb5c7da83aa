#pragma once

class Engine;

/// Adds the services for the game's scenes, such as graphics, canvases and sound.
void AddStandardParts(Engine& engine);
