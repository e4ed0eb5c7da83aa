#pragma once

/// Puts the window with the keyboard's focus away; the player brings it back.
void MinimizeWindow();
