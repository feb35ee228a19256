// Lists that are stored on the device, for each player of the fishing game.
#pragma once

#include "engine/core/Value.h"

struct KelporaSaveDataToLocal {
  static Value getSavedCannonSkills();  // the energy skills next to the cannon, {id} each
  // Lucky draws, the newest first: {time, index, drawType, count} each.
  static Value getLuckyDrawData();
};
