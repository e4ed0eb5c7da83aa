#pragma once

/// Opens the page with the game and its updates: `KQConstants::AppURL` if possible, or else the URL set in
/// the build. Returns false if nothing could be opened.
bool OpenGamePage();
