/*
 * Loads the data of a skeleton once and shares it while somebody holds a Ref to it. The
 * constructor lets a Reader build the node tree from the first part of the file, then the
 * animations from the rest; the parts they mention are collected in partNames and restPoses, which
 * have the same indices. What is missing is replaced: the tree by a single sprite, an animation by
 * a pulsing one that animation() creates when it is first asked for.
 */
#include "engine/layout/SkeletonData.h"

#include <map>
#include <set>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/layout/Layout.h"
#include "engine/layout/LayoutLine.h"
#include "engine/node/Sprite.h"

namespace {

double readNumber(std::string_view text) { return readNumbers(text)[0]; }

// Several spaces in a row would give empty words, so these are removed. Empty lines and comments
// give no words at all.
std::vector<std::string> readWords(std::string_view line) {
  auto words = split(trim(line), " ");
  std::erase(words, "");
  if (!words.empty() && words[0].starts_with('#')) words.clear();  // a comment
  return words;
}

// Reads a file into its SkeletonData: first a layout, then the animations.
class Reader {
 public:
  Reader(SkeletonData& data, std::string file) : data_(data), file_(std::move(file)) {}

  // A mistake in an animation line is logged and costs only this line. Errors in the layout aren't
  // caught here, so they end the loading. Without an animation line, the whole text is the layout.
  void read(std::string_view text) {
    const auto lines = split(text, "\n");
    const auto startsAnimation = [](auto& line) { return line.starts_with("Animation "); };
    const auto firstAnimationLine = std::ranges::find_if(lines, startsAnimation);
    readLayout({lines.begin(), firstAnimationLine});
    for (auto line = firstAnimationLine; line != lines.end(); ++line) {
      try {
        if (const auto words = readWords(*line); !words.empty()) readAnimationLine(words);
      } catch (const LayoutError& error) {
        logError("%s:%d: %s", file_.c_str(), int(line - lines.begin()) + 1, error.what());
      }
    }
  }

 private:
  void readLayout(const std::vector<std::string>& lines) {
    std::string layout;
    for (auto& line : lines) layout += line + "\n";
    const bool hasLayout = !std::ranges::all_of(lines, &std::vector<std::string>::empty, readWords);
    if (hasLayout) data_.root = parseLayout(layout, file_);
    if (!data_.root) {
      const Size size = artManifest().pictureSize(data_.name);
      data_.root = make<Sprite>(data_.name + ".svg", size.empty() ? Size{120, 80} : size);
    }
    // The root comes first, even if no animation moves it: animation() takes restPoses[0] as the
    // pose of the root.
    findOrAddPart(data_.root->getName());
  }

  void readAnimationLine(const std::vector<std::string>& words) {
    // Added before the line is checked, so that the lines after an incomplete header don't end up
    // in the previous animation.
    if (words[0] == "Animation") data_.animations.emplace_back();
    if (words.size() < 3) throw LayoutError("the line is incomplete");
    auto& animation = data_.animations.back();
    if (words[0] == "Animation") {
      animation.name = words[1];
      animation.durationSeconds = readNumber(words[2]);
      animation.loops = words.size() > 3 && words[3] == "loop";
    } else if (words[0] == "event") {
      // The events aren't sorted here, but Skeleton::advance() stops at the first one that isn't
      // due yet. So the file must list them by time.
      animation.customEvents.push_back({readNumber(words[2]), words[1]});
    } else {
      readPropertyTrack(words);
    }
  }

  // Example: tail rotation 0:-12 0.5:12 1:-12 even
  void readPropertyTrack(const std::vector<std::string>& words) {
    struct Property {
      int firstNumberIndex, numberCount;
    };
    static const std::map<std::string_view, Property> kProperties{
        {"place", {Pose::X, 2}},
        {"scale", {Pose::ScaleX, 2}},
        {"rotation", {Pose::Rotation, 1}},
        {"opacity", {Pose::Opacity, 1}},
        {"picture", {0, 0}},
    };
    const auto property = kProperties.find(words[1]);
    if (property == kProperties.end()) throw LayoutError("unknown property: " + words[1]);
    SkeletonAnimation::PropertyTrack track{findOrAddPart(words[0]),
                                           property->second.firstNumberIndex,
                                           property->second.numberCount, words.back() == "even"};
    // In the example above, "even" is the last of six words, so the keys are the words 2 to 4.
    for (size_t i = 2; i < words.size() - track.isLinear; ++i) {
      const auto colon = words[i].find(':');
      if (colon == std::string::npos)
        throw LayoutError("a key is written as time:value, not " + words[i]);
      const auto value = words[i].substr(colon + 1);
      SkeletonAnimation::Keyframe keyframe{readNumber(words[i].substr(0, colon))};
      if (track.numberCount == 0) {
        keyframe.picture = pictures().get(value);
      } else {
        const auto numbers = readNumbers(value);
        // A single number counts for both axes: "scale 0:2" doubles the width and the height.
        keyframe.numbers[0] = numbers.front();
        keyframe.numbers[1] = numbers.back();
      }
      track.keyframes.push_back(keyframe);
    }
    // SkeletonAnimation::apply() needs at least one keyframe, so a track without any is left out.
    if (!track.keyframes.empty()) data_.animations.back().propertyTracks.push_back(track);
  }

  // Returns the index of a part in partNames and restPoses. An unknown name throws before either
  // of them grows, so they stay in step.
  size_t findOrAddPart(const std::string& name) {
    const auto found = std::ranges::find(data_.partNames, name);
    if (found != data_.partNames.end()) return size_t(found - data_.partNames.begin());
    auto* part = findPart(*data_.root, name);
    if (!part) throw LayoutError("the layout has no node with this name: " + name);
    data_.partNames.push_back(name);
    data_.restPoses.emplace_back(*part);
    return data_.partNames.size() - 1;
  }

  SkeletonData& data_;
  std::string file_;
};

}  // namespace

Ref<SkeletonData> SkeletonData::get(std::string_view name) {
  static std::map<std::string, Weak<SkeletonData>> loadedData;
  const auto dataName = replaceExtension(name, "");
  if (auto* data = loadedData[dataName].get()) return Ref(data);
  // The slash makes sure that the whole file name matches: "fish" finds "sea/fish", but not
  // "sea/bigfish". Entries whose data is gone stay in the map, so they are skipped.
  if (dataName.find('/') == dataName.npos)
    for (auto& [path, data] : loadedData)
      if (data && path.ends_with("/" + dataName)) return Ref(data.get());
  static std::set<std::string> loadingNames;
  // The layout may contain skeletons, whose loading calls get() again. The data is entered in the
  // map only when it is complete, so a skeleton within itself would be loaded without end.
  if (!loadingNames.insert(dataName).second)
    throw LayoutError("the skeleton contains itself: " + dataName);
  // Removes the name even if loading throws, so that it can be tried again. It comes after the
  // check, because a refused inner call must not remove the name of the outer one.
  const struct LoadingScope {
    const std::string& dataName;
    ~LoadingScope() { loadingNames.erase(dataName); }
  } loadingScope{dataName};
  auto data = make<SkeletonData>(dataName);
  loadedData[dataName] = data;
  return data;
}

SkeletonData::SkeletonData(std::string_view name) : name(name) {
  pictures().loadSheet(name);  // the parts may come from one sprite sheet
  const auto file = this->name + ".skeleton";
  // A file that can't be read counts as empty, which leads to the placeholder.
  Reader(*this, file).read(files().read(file).value_or(""));
}

const SkeletonAnimation& SkeletonData::animation(std::string_view animationName) {
  if (animationName.empty() && !animations.empty()) return animations.front();
  const auto found = std::ranges::find(animations, animationName, &SkeletonAnimation::name);
  if (found != animations.end()) return *found;

  auto& manifest = artManifest();
  const double seconds = manifest.animationSeconds(
      textf("%s/%.*s", name.c_str(), int(animationName.size()), animationName.data()),
      manifest.animationSeconds(name, 1));
  const auto& restNumbers = restPoses[0].numbers;
  auto pulseKeyframe = [&](double time, float scale) {
    return SkeletonAnimation::Keyframe{
        time, {restNumbers[Pose::ScaleX] * scale, restNumbers[Pose::ScaleY] * scale}};
  };
  // It is kept, so the next call finds it. Skeletons hold pointers to animations, which stay valid
  // because a deque doesn't move its elements when one is added at the end.
  animations.push_back(
      {.name = std::string(animationName), .durationSeconds = seconds, .loops = true});
  // Starts and ends with the rest scale, so the loop has no jump. A root with the scale 0.5 grows
  // to 0.53 and back.
  animations.back().propertyTracks = {
      {0,
       Pose::ScaleX,
       2,
       false,
       {pulseKeyframe(0, 1), pulseKeyframe(seconds / 2, 1.06f), pulseKeyframe(seconds, 1)}}};
  return animations.back();
}

// Searches a node before its children, and these in order. If several nodes have the name, the
// first one found counts.
Node* findPart(Node& root, std::string_view name) {
  if (root.getName() == name) return &root;
  for (auto& child : root.getChildren())
    if (auto* found = findPart(*child, name)) return found;
  return nullptr;
}
