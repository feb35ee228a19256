// Displays an error in a separate window if the game can't start. The desktop's message boxes have
// no Chinese characters.
#pragma once

#include <string>

// Returns when the player closes the window. The folder is for its files, and is then deleted.
void showStartError(const std::string& title, const std::string& text,
                    const std::string& temporaryFolder);
