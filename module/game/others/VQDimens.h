// Sizes of a game that was drawn for another screen than this one: its units become the screen's
// points. What is drawn for 1280 x 720, as the fishing game is, stands in those points already.
//   const VQDimens dimens({854, 480});
//   button.setContentSize({dimens.getDimens(120), dimens.getDimens(40)});
#pragma once

#include <string>

#include "engine/core/Geometry.h"
#include "engine/core/Value.h"

class VQDimens {
 public:
  // The resolution follows from the design unless it is given.
  explicit VQDimens(Size design, std::string resolution = {});

  const std::string resolution;  // "480", "720", "1080", or "user" for any other size

  // --- From units to points; the plain one keeps shapes, the others follow one side ---
  float getDimens(float units) const { return units * scale_.width; }
  float getXDimens(float units) const { return units * scale_.width; }
  float getYDimens(float units) const { return units * scale_.height; }
  // The same for units of 1280 x 720; the plain one fits both sides.
  float getDimensHD(float units) const;
  float getXDimensHD(float units) const { return units * scaleHD_.width; }
  float getYDimensHD(float units) const { return units * scaleHD_.height; }
  // Units that were meant for "720" and serve the others, too.
  float getDimensByDynAdapt(float units) const { return getDimens(adapted(units)); }
  float getYDimensByDynAdapt(float units) const { return getYDimens(adapted(units)); }
  // A size that has a number for each resolution, {"480": 20, "720": 30}; 0 for one it leaves out.
  float getOriginalById(const Value& table) const { return float(table[resolution].toDouble()); }
  float getDimensById(const Value& table) const { return getDimens(getOriginalById(table)); }

  Rect match() const { return match_; }  // what the design covers of the screen, from its middle

 private:
  float adapted(float units) const { return resolution == "720" ? units : units / 1.5f; }

  Size scale_, scaleHD_;
  Rect match_;
};
