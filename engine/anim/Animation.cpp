/*
 * Collects the pictures of an animation by their names. A pattern is first expanded into names, so
 * both constructors share the same loading and the same treatment of missing pictures.
 */
#include "engine/anim/Animation.h"

#include "engine/core/Text.h"

namespace {

// Inserts the number for %d, or %02d for at least two digits. Other formats aren't supported.
std::string numberedName(std::string_view pattern, int number) {
  // Without a '%' the second search begins at npos and finds nothing, so the pattern is returned
  // as it is.
  const size_t percent = pattern.find('%'), letter = pattern.find('d', percent);
  if (percent == pattern.npos || letter == pattern.npos) return std::string(pattern);
  // In "swim_%02d.png" the text between the two is "02", so the width is 2 and number 7 gives
  // "swim_07.png".
  const int digits = int(toNumber(pattern.substr(percent + 1, letter - percent - 1)));
  return textf("%.*s%0*d%s", int(percent), pattern.data(), digits, number,
               std::string(pattern.substr(letter + 1)).c_str());
}

std::vector<std::string> numberedNames(std::string_view pattern, int first, int last) {
  std::vector<std::string> names;
  // Both ends are included: 1 to 8 gives 8 names. There are none if last is less than first.
  for (int number = first; number <= last; ++number) names.push_back(numberedName(pattern, number));
  return names;
}

std::vector<Ref<Picture>> loadFrames(const std::vector<std::string>& names, Size placeholder) {
  std::vector<Ref<Picture>> frames;
  for (auto& name : names)
    if (pictures().has(name)) frames.push_back(pictures().get(name));
  if (frames.empty() && !names.empty())
    frames.assign(names.size(), pictures().get(names[0], placeholder));
  return frames;
}

}  // namespace

Animation::Animation(const std::vector<std::string>& names, double secondsPerFrame,
                     Size placeholder)
    : frames(loadFrames(names, placeholder)), secondsPerFrame(secondsPerFrame) {}

Animation::Animation(std::string_view pattern, int first, int last, double secondsPerFrame,
                     Size placeholder)
    : Animation(numberedNames(pattern, first, last), secondsPerFrame, placeholder) {}
