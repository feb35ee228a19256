// The sounds that controls make, heard while sound effects are on.
#pragma once

enum class Cue { None, Click, Open, Close, Reward };

void playCue(Cue cue);
