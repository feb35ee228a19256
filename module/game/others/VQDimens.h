// Converts sizes for games that were designed for another screen size: from units of that design to
// points of this screen. The fishing game doesn't need it, since it is designed for 1280 x 720.
//   const VQDimens dimens({854, 480});
//   button.setContentSize({dimens.getDimens(120), dimens.getDimens(40)});
#pragma once

#include <string>

#include "engine/core/Geometry.h"
#include "engine/core/Value.h"

class VQDimens {
 public:
  // If no resolution is passed, it is derived from the design.
  explicit VQDimens(Size designSize, std::string resolution = {});

  const std::string resolution;  // "480", "720", "1080", or "user" for any other size

  // --- From units to points. getDimens() keeps proportions; use the others for one direction ---
  float getDimens(float units) const { return units * scale_.width; }
  float getXDimens(float units) const { return units * scale_.width; }
  float getYDimens(float units) const { return units * scale_.height; }
  // The same for a design of 1280 x 720. getDimensHD() uses the smaller of the two scales, so that
  // everything fits on the screen.
  float getDimensHD(float units) const;
  float getXDimensHD(float units) const { return units * scaleHD_.width; }
  float getYDimensHD(float units) const { return units * scaleHD_.height; }
  // For units of the 720 design, which are also used with the other resolutions.
  float getDimensByDynAdapt(float units) const { return getDimens(fromDesign720(units)); }
  float getYDimensByDynAdapt(float units) const { return getYDimens(fromDesign720(units)); }
  // For a table with a value for each resolution: {"480": 20, "720": 30}. 0 if the value is
  // missing.
  float getOriginalById(const Value& valueByResolution) const {
    return float(valueByResolution[resolution].toDouble());
  }
  float getDimensById(const Value& valueByResolution) const {
    return getDimens(getOriginalById(valueByResolution));
  }

  // The part of the screen that the design covers, centred.
  Rect coveredArea() const { return coveredArea_; }

 private:
  float fromDesign720(float units) const { return resolution == "720" ? units : units / 1.5f; }

  Size scale_, scaleHD_;
  Rect coveredArea_;
};
