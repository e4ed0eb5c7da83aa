#pragma once

class Engine;

/// Teaches the engine rigs ("rigs/<name>.json") and the components that show them.
void InstallSkeletons(Engine& engine);
