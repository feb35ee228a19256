/*
 * Turns picture names, or a name pattern with a number, into the frames of an Animation. The
 * pattern constructor expands the names and delegates to the name list constructor.
 */
#include "engine/node/Animation.h"

#include "engine/core/Text.h"

namespace {

// Inserts the number for %d, or %02d for at least two digits. Other formats aren't supported.
std::string numberedName(std::string_view pattern, int number) {
  const size_t formatStart = pattern.find('%'), formatEnd = pattern.find('d', formatStart);
  if (formatStart == pattern.npos || formatEnd == pattern.npos) return std::string(pattern);
  // For "fish_%02d.png" the text in between is "02", so number 7 gives "fish_07.png".
  const int digitCount =
      int(toNumber(pattern.substr(formatStart + 1, formatEnd - formatStart - 1)));
  // A string_view needn't end with a null character, so the first part is passed with its length
  // and the last part is copied into a string.
  return textf("%.*s%0*d%s", int(formatStart), pattern.data(), digitCount, number,
               std::string(pattern.substr(formatEnd + 1)).c_str());
}

std::vector<std::string> numberedNames(std::string_view pattern, int firstNumber, int lastNumber) {
  std::vector<std::string> names;
  // Both ends are included. If lastNumber is below firstNumber, the list is empty.
  for (int number = firstNumber; number <= lastNumber; ++number)
    names.push_back(numberedName(pattern, number));
  return names;
}

std::vector<Ref<Picture>> loadFrames(const std::vector<std::string>& pictureNames,
                                     Size placeholderSize) {
  std::vector<Ref<Picture>> frames;
  for (auto& name : pictureNames)
    if (pictures().has(name)) frames.push_back(pictures().get(name));
  // The placeholder is repeated once per name because durationSeconds() counts frames: 5 missing
  // pictures at 0.1 s still last 0.5 s.
  if (frames.empty() && !pictureNames.empty())
    frames.assign(pictureNames.size(), pictures().get(pictureNames[0], placeholderSize));
  return frames;
}

}  // namespace

Animation::Animation(const std::vector<std::string>& pictureNames, double secondsPerFrame,
                     Size placeholderSize)
    : frames(loadFrames(pictureNames, placeholderSize)), secondsPerFrame(secondsPerFrame) {}

Animation::Animation(std::string_view pattern, int firstNumber, int lastNumber,
                     double secondsPerFrame, Size placeholderSize)
    : Animation(numberedNames(pattern, firstNumber, lastNumber), secondsPerFrame, placeholderSize) {
}
