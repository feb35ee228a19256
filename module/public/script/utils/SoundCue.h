// The sounds that controls make, heard while sound effects are on.
#pragma once

#include <string>

enum class SoundCue { None, Click, Open, Close, Reward };

// That of a plain click; a game may have its own.
inline constexpr const char* kClickSound = "audio/btn_sound.mp3";
inline std::string clickSound = kClickSound;

void playCue(SoundCue cue);
