// Includes all widgets.
#pragma once

#include "engine/node/Label.h"
#include "engine/node/Sprite.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/PageView.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Progress.h"
#include "engine/ui/RichText.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"
