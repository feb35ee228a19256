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
    const auto isMovement = [](auto& line) { return line.starts_with("Animation "); };
    const auto movements = std::ranges::find_if(lines, isMovement);
    readFigure({lines.begin(), movements});
    for (auto line = movements; line != lines.end(); ++line) {
      try {
        if (const auto words = readWords(*line); !words.empty()) readMovement(words);
      } catch (const LayoutError& error) {
        logError("%s:%d: %s", file_.c_str(), int(line - lines.begin()) + 1, error.what());
      }
    }
  }

 private:
  void readFigure(const std::vector<std::string>& lines) {
    std::string layout;
    for (auto& line : lines) layout += line + "\n";
    const bool drawn = !std::ranges::all_of(lines, &std::vector<std::string>::empty, readWords);
    if (drawn) data_.figure = parseLayout(layout, file_);
    if (!data_.figure) {
      const Size known = artManifest().size(data_.name);
      data_.figure = make<Sprite>(data_.name + ".svg", known.empty() ? Size{120, 80} : known);
    }
    movingPart(data_.figure->getName());
  }

  void readMovement(const std::vector<std::string>& words) {
    if (words[0] == "Animation") data_.movements.emplace_back();
    if (words.size() < 3) throw LayoutError("the line is incomplete");
    auto& movement = data_.movements.back();
    if (words[0] == "Animation") {
      movement.name = words[1];
      movement.seconds = readNumber(words[2]);
      movement.loops = words.size() > 3 && words[3] == "loop";
    } else if (words[0] == "event") {
      movement.cues.push_back({readNumber(words[2]), words[1]});
    } else {
      readTrack(words);
    }
  }

  // Example: tail rotation 0:-12 0.5:12 1:-12 even
  void readTrack(const std::vector<std::string>& words) {
    struct Property {
      int first, count;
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
    SkeletonAnimation::Track track{movingPart(words[0]), property->second.first,
                                   property->second.count, words.back() == "even"};
    for (size_t i = 2; i < words.size() - track.even; ++i) {
      const auto colon = words[i].find(':');
      if (colon == std::string::npos)
        throw LayoutError("a key is written as time:value, not " + words[i]);
      const auto value = words[i].substr(colon + 1);
      SkeletonAnimation::Key key{readNumber(words[i].substr(0, colon))};
      if (track.count == 0) {
        key.picture = pictures().get(value);
      } else {
        const auto numbers = readNumbers(value);
        key.numbers[0] = numbers.front();
        key.numbers[1] = numbers.back();
      }
      track.keys.push_back(key);
    }
    if (!track.keys.empty()) data_.movements.back().tracks.push_back(track);
  }

  size_t movingPart(const std::string& name) {
    const auto known = std::ranges::find(data_.parts, name);
    if (known != data_.parts.end()) return size_t(known - data_.parts.begin());
    auto* part = findPart(*data_.figure, name);
    if (!part) throw LayoutError("the layout has no node with this name: " + name);
    data_.parts.push_back(name);
    data_.rest.emplace_back(*part);
    return data_.parts.size() - 1;
  }

  SkeletonData& data_;
  std::string file_;
};

}  // namespace

Ref<SkeletonData> SkeletonData::get(std::string_view name) {
  static std::map<std::string, Weak<SkeletonData>> known;
  const auto stem = replaceExtension(name, "");
  if (auto* data = known[stem].get()) return Ref(data);
  if (stem.find('/') == stem.npos)
    for (auto& [path, data] : known)
      if (data && path.ends_with("/" + stem)) return Ref(data.get());
  static std::set<std::string> reading;
  if (!reading.insert(stem).second) throw LayoutError("the skeleton contains itself: " + stem);
  const struct End {
    const std::string& stem;
    ~End() { reading.erase(stem); }
  } end{stem};
  auto data = make<SkeletonData>(stem);
  known[stem] = data;
  return data;
}

SkeletonData::SkeletonData(std::string_view name) : name(name) {
  pictures().loadSheet(name);  // the parts may come from one sprite sheet
  const auto file = this->name + ".skeleton";
  Reader(*this, file).read(files().read(file).value_or(""));
}

const SkeletonAnimation& SkeletonData::movement(std::string_view wanted) {
  if (wanted.empty() && !movements.empty()) return movements.front();
  const auto known = std::ranges::find(movements, wanted, &SkeletonAnimation::name);
  if (known != movements.end()) return *known;

  auto& manifest = artManifest();
  const double seconds = manifest.seconds(
      textf("%s/%.*s", name.c_str(), int(wanted.size()), wanted.data()), manifest.seconds(name, 1));
  const auto& restPose = rest[0].numbers;
  auto breath = [&](double time, float size) {
    return SkeletonAnimation::Key{time,
                                  {restPose[Pose::ScaleX] * size, restPose[Pose::ScaleY] * size}};
  };
  movements.push_back({.name = std::string(wanted), .seconds = seconds, .loops = true});
  movements.back().tracks = {
      {0, Pose::ScaleX, 2, false, {breath(0, 1), breath(seconds / 2, 1.06f), breath(seconds, 1)}}};
  return movements.back();
}

Node* findPart(Node& figure, std::string_view name) {
  if (figure.getName() == name) return &figure;
  for (auto& child : figure.getChildren())
    if (auto* found = findPart(*child, name)) return found;
  return nullptr;
}
