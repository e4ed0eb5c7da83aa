#pragma once

class Engine;

/// Adds all services that the game's scenes need: window, graphics, sound, canvases. Also defines the order
/// in which services are called during a frame.
void AddStandardParts(Engine& engine);
