#pragma once

/// The environments of the game's back end.
enum class ServerEnvironment { Dev = 0, Qa = 1, Stage = 2, Prod = 3, Experiments = 4 };
