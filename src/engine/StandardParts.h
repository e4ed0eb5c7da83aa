#pragma once

class Engine;

/// Gives an engine all the parts that the game's scenes use: window and drawing, sound, canvases. The order
/// in which they are told of a frame's steps is set here.
void AddStandardParts(Engine& engine);
