/*
 * Loads a skeleton from its text file, shares it by name and looks up its animations. get() hands
 * out the one that is still in use or constructs a new one, whose constructor lets Reader fill it
 * in: the layout becomes the node tree, and the lines after it become animations, whose tracks
 * refer to parts by index. Such an index leads into partNames and restPoses alike, with the root
 * at 0. A missing layout is replaced by a single sprite, and an unknown animation by a pulsing
 * scale.
 */
#include "engine/anim/SkeletonData.h"

#include <map>
#include <set>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/file/Files.h"
#include "engine/layout/Layout.h"
#include "engine/layout/LayoutLine.h"

namespace {

double readNumber(std::string_view text) { return readNumbers(text)[0]; }

// Several spaces in a row count as one. Blank lines and comments both give an empty list, which
// the callers take as nothing to read.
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

  void read(std::string_view text) {
    const auto lines = split(text, "\n");
    const auto isAnimation = [](auto& line) { return line.starts_with("Animation "); };
    const auto firstAnimation = std::ranges::find_if(lines, isAnimation);
    // The layout has to come first, because tracks look up their parts among its nodes. It is read
    // outside the try block, so a LayoutError in it ends the whole load, while a bad animation
    // line is logged and skipped.
    readLayout({lines.begin(), firstAnimation});
    for (auto line = firstAnimation; line != lines.end(); ++line) {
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
      const Size size = artManifest().size(data_.name);
      data_.root = make<Sprite>(data_.name + ".svg", size.empty() ? Size{120, 80} : size);
    }
    // Registers the root as part 0 before any track can register another part. animation() relies
    // on this for its pulse.
    partIndex(data_.root->getName());
  }

  void readAnimationLine(const std::vector<std::string>& words) {
    // The animation is opened before the line is checked, so the tracks below an incomplete header
    // go into it and not into the animation before.
    if (words[0] == "Animation") data_.animations.emplace_back();
    if (words.size() < 3) throw LayoutError("the line is incomplete");
    auto& animation = data_.animations.back();
    if (words[0] == "Animation") {
      animation.name = words[1];
      animation.seconds = readNumber(words[2]);
      animation.loops = words.size() > 3 && words[3] == "loop";
    } else if (words[0] == "event") {
      animation.cues.push_back({readNumber(words[2]), words[1]});
    } else {
      readTrack(words);
    }
  }

  // Example: tail rotation 0:-12 0.5:12 1:-12 even
  void readTrack(const std::vector<std::string>& words) {
    struct Property {
      int firstNumber, count;
    };
    // A count of 0 marks a track of pictures instead of numbers.
    static const std::map<std::string_view, Property> kProperties{
        {"place", {Pose::X, 2}},
        {"scale", {Pose::ScaleX, 2}},
        {"rotation", {Pose::Rotation, 1}},
        {"opacity", {Pose::Opacity, 1}},
        {"picture", {0, 0}},
    };
    const auto property = kProperties.find(words[1]);
    if (property == kProperties.end()) throw LayoutError("unknown property: " + words[1]);
    SkeletonAnimation::Track track{partIndex(words[0]), property->second.firstNumber,
                                   property->second.count, words.back() == "even"};
    // A closing "even" isn't a key. isLinear then counts as 1, so the six words of the example
    // give three keys, from words 2 to 4.
    for (size_t i = 2; i < words.size() - track.isLinear; ++i) {
      const auto colon = words[i].find(':');
      if (colon == std::string::npos)
        throw LayoutError("a key is written as time:value, not " + words[i]);
      const auto value = words[i].substr(colon + 1);
      SkeletonAnimation::Key key{readNumber(words[i].substr(0, colon))};
      if (track.count == 0) {
        key.picture = pictures().get(value);
      } else {
        const auto numbers = readNumbers(value);
        // A single number fills both entries, so "scale 0:2" scales both axes alike.
        key.numbers[0] = numbers.front();
        key.numbers[1] = numbers.back();
      }
      track.keys.push_back(key);
    }
    // Reached only if each key could be read, so a faulty line adds no partial track. A line
    // without keys, such as "tail rotation even", adds none either.
    if (!track.keys.empty()) data_.animations.back().tracks.push_back(track);
  }

  // Returns the index of a part and registers the part on first use. Both lists grow together, so
  // that one index fits the name and the rest pose.
  size_t partIndex(const std::string& name) {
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
  static std::map<std::string, Weak<SkeletonData>> cached;
  const auto stem = replaceExtension(name, "");
  if (auto* data = cached[stem].get()) return Ref(data);
  if (stem.find('/') == stem.npos)
    for (auto& [path, data] : cached)
      if (data && path.ends_with("/" + stem)) return Ref(data.get());
  static std::set<std::string> loading;
  // Loading can lead to further skeletons. Without this set, one that leads back to itself would
  // recurse without end.
  if (!loading.insert(stem).second) throw LayoutError("the skeleton contains itself: " + stem);
  // The destructor also runs on an exception, so a load that failed can be tried again.
  const struct End {
    const std::string& stem;
    ~End() { loading.erase(stem); }
  } end{stem};
  auto data = make<SkeletonData>(stem);
  cached[stem] = data;
  return data;
}

SkeletonData::SkeletonData(std::string_view name) : name(name) {
  pictures().loadSheet(name);  // the parts may come from one sprite sheet
  const auto file = this->name + ".skeleton";
  Reader(*this, file).read(files().read(file).value_or(""));
}

const SkeletonAnimation& SkeletonData::animation(std::string_view animationName) {
  if (animationName.empty() && !animations.empty()) return animations.front();
  const auto found = std::ranges::find(animations, animationName, &SkeletonAnimation::name);
  if (found != animations.end()) return *found;

  auto& manifest = artManifest();
  const double seconds = manifest.seconds(
      textf("%s/%.*s", name.c_str(), int(animationName.size()), animationName.data()),
      manifest.seconds(name, 1));
  const auto& restPose = restPoses[0].numbers;
  // With 2 seconds and a rest scale of 0.5, the scale is 0.5 at 0, 0.53 at 1 and 0.5 again at 2.
  // It ends as it begins, so the loop doesn't jump.
  auto pulse = [&](double time, float scale) {
    return SkeletonAnimation::Key{time,
                                  {restPose[Pose::ScaleX] * scale, restPose[Pose::ScaleY] * scale}};
  };
  // Stored under the requested name, so the next call finds it in the search above.
  animations.push_back({.name = std::string(animationName), .seconds = seconds, .loops = true});
  animations.back().tracks = {
      {0, Pose::ScaleX, 2, false, {pulse(0, 1), pulse(seconds / 2, 1.06f), pulse(seconds, 1)}}};
  return animations.back();
}

// Searches depth-first and tests a node before its children. The first of several nodes with the
// same name wins.
Node* findPart(Node& root, std::string_view name) {
  if (root.getName() == name) return &root;
  for (auto& child : root.getChildren())
    if (auto* found = findPart(*child, name)) return found;
  return nullptr;
}
