#pragma once

class Engine;

/// Adds rigs ("rigs/<name>.json") and the components of this folder to the engine.
void InstallSkeletons(Engine& engine);
