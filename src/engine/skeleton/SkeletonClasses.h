#pragma once

class Engine;

/// Adds rigs ("rigs/<name>.json") and the components that show them to the engine.
void InstallSkeletons(Engine& engine);
