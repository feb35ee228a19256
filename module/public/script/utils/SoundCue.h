// The sounds of buttons and windows. They are played if sound effects are switched on.
#pragma once

#include <string>

enum class SoundCue { None, Click, Open, Close, Reward };

// The file for SoundCue::Click. A game can replace it.
inline constexpr const char* kDefaultClickSound = "audio/btn_sound.mp3";
inline std::string currentClickSound = kDefaultClickSound;

void playCue(SoundCue cue);
