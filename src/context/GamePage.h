#pragma once

/// Opens the page where the game and its updates are to be had: the phone's store where the system knows it,
/// else the page that the build names. False when nothing could be opened.
bool OpenGamePage();
