// Visual effects in a room: explosions, flashes, signs and banners. Each effect is a row of
// kelporaconfig/effects.json, which says what figure it plays.
//   showEffect("bomb", parent, point, [this] { … });  // the callback is called at the end
// An effect ends on time even if its pictures are missing. So game logic can wait for it.
#pragma once

#include <functional>
#include <string_view>

#include "engine/core/Signal.h"
#include "engine/layout/Skeleton.h"
#include "module/kelpora/script/data/TableEffects.h"

inline Signal<const Effect&> effectStarted;  // for tests

// Starts an effect as a child of "parent" and returns its node. The caller may move, rotate or
// remove it. When the effect ends, it calls `done` and removes itself. An effect that loops and has
// no durationSeconds never ends, so it doesn't call `done`.
Node& showEffect(std::string_view effectName, Node& parent, Vec2 position,
                 std::function<void()> done = {});
// The part of an effect's figure with this name. If there is none, the effect's node itself.
Node& effectPart(Node& effect, std::string_view partName);
// Sets the text of a label in an effect. If `maxWidth` isn't 0 and the text is wider, it is
// squeezed.
void setEffectText(Node& effect, std::string_view partName, std::string_view text,
                   float maxWidth = 0);
