/*
 * Minimizes the focused SDL window; without one, nothing happens.
 */
#include "engine/graphics/MinimizeWindow.h"

#include <SDL.h>

void MinimizeWindow() {
  if (SDL_Window* window = SDL_GetKeyboardFocus()) SDL_MinimizeWindow(window);
}
