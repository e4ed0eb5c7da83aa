#pragma once

/// Opens the page with the game and its updates: the device's store if available, or else the URL set in the
/// build. Returns false if nothing could be opened.
bool OpenGamePage();
