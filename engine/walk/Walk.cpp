#include "engine/walk/Walk.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <random>
#include <stdexcept>
#include <thread>

#include "engine/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/scene/Director.h"
#include "engine/ui/Control.h"
#include "engine/walk/Finger.h"
#include "engine/walk/Visible.h"

namespace {

constexpr double kFrame = 1 / 60.;
constexpr double kPatience = 5;  // seconds of the program's time

Finger finger;

// Closing the window ends the walk.
void runWindow(double seconds) {
  const double end = steadySeconds() + seconds;
  do {
    Engine::current().frame();
    if (director().isQuitting())
      throw std::runtime_error("the window was closed before the end of the walk");
  } while (steadySeconds() < end);
}

// Runs frames as fast as possible, with short pauses for sockets and other threads. With external
// servers, or in a window, they take their real time.
void runFrames(double seconds, std::chrono::microseconds rest = std::chrono::microseconds(50)) {
  if (Engine::current().window) return runWindow(seconds);
  if (Walk::inRealTime) rest = std::chrono::microseconds(int(kFrame * 1e6));
  for (double end = seconds - kFrame / 2; end > 0; end -= kFrame) {
    director().step(kFrame);
    std::this_thread::sleep_for(rest);
  }
}

std::string takeWord(std::string& rest) {
  const size_t space = std::min(rest.find(' '), rest.size());
  std::string word = rest.substr(0, space);
  rest = trim(rest.substr(space));
  return word;
}

// --- Fingers ---

Vec2 middleOf(const Node& node) { return worldBox(node).center(); }

// A control must get the touch itself. For a text or a picture, it is enough if a node around it
// does.
bool isTouchedBy(const Node& node, const Node& holder) {
  if (&holder == &node || holder.isInside(node)) return true;
  return node.isInside(holder) && !dynamic_cast<const Control*>(&node);
}

// Touches a node. Returns "" if it got the touch. Otherwise cancels the touch and returns the
// reason.
std::string putFinger(Node& node, Vec2 point, bool toTap) {
  Ref<Node> kept(&node);
  finger.down(point);
  if (!node.isRunning()) return "";  // removed by the touch itself
  const auto holders = finger.holders();
  const auto holder =
      std::ranges::find_if(holders, [&](auto* one) { return isTouchedBy(node, *one); });
  std::string failure;
  if (holders.empty())
    failure = "no node accepts a touch there: " + describeNode(node);
  else if (holder == holders.end())
    failure = "covered by: " + describeNode(*holders.back());
  else if (const auto* control = dynamic_cast<const Control*>(*holder);
           toTap && control && !control->isEnabled())
    failure = "disabled: " + describeNode(*control);
  if (!failure.empty()) finger.cancel();
  return failure;
}

// Waits until the node exists and can be touched, then moves the finger and lifts it.
std::string touch(const std::string& name, std::function<Vec2(Node&)> place, Vec2 way = {}) {
  Vec2 point;
  auto failure = Walk::waitFor([&]() -> std::string {
    auto* node = findVisible(name);
    if (!node) return "not found: " + name;
    return putFinger(*node, point = place(*node), way == Vec2{});
  });
  if (!failure.empty()) return failure;
  constexpr int kMoves = 12;
  for (int i = 1; i <= kMoves && way != Vec2{}; ++i) {
    runFrames(kFrame);
    finger.move(point + way * (float(i) / kMoves));
  }
  runFrames(kFrame);
  finger.up(point + way);
  runFrames(kFrame);
  return "";
}

// --- Steps ---

std::string tap(std::string rest) {
  const auto name = takeWord(rest);
  if (rest.empty()) return touch(name, middleOf);
  const Vec2 place{float(toNumber(takeWord(rest))), float(toNumber(rest))};
  return touch(name, [place](Node& node) { return node.convertToWorldSpace(place); });
}

std::string drag(std::string rest) {
  const auto name = takeWord(rest);
  const Vec2 way{float(toNumber(takeWord(rest))), float(toNumber(rest))};
  return touch(name, middleOf, way);
}

std::string expect(std::string rest) {
  const auto name = takeWord(rest);
  return Walk::waitFor([&]() -> std::string {
    auto* node = findVisible(name);
    if (!node) return "not found: " + name;
    if (rest.empty() || showsText(*node, rest)) return "";
    return "it displays another text: " + describeNode(*node);
  });
}

// Touches a point of the screen, whatever is there, for some seconds or until a node is visible.
std::string hold(std::string rest) {
  Vec2 point;
  point.x = float(toNumber(takeWord(rest)));
  point.y = float(toNumber(takeWord(rest)));
  Walk::waitFor([] { return std::string(); });  // until no transition is running
  finger.down(point);
  std::string failure;
  if (rest.starts_with("until "))
    for (int patience = 6; patience; --patience) {
      failure = expect(rest.substr(rest.find(' ') + 1));
      if (failure.empty()) break;
    }
  else
    runFrames(toNumber(rest));
  finger.up(point);
  runFrames(kFrame);
  return failure;
}

// Random input: touches, mostly on nodes that accept them and are in front, but also swipes, texts
// and the back key. The same number gives the same input.
std::string fumble(std::string rest) {
  const double end = steadySeconds() + toNumber(takeWord(rest));
  std::minstd_rand chance(unsigned(toNumber(rest)));
  const auto any = [&](double most) { return std::uniform_real_distribution(0., most)(chance); };
  while (steadySeconds() < end) {
    const auto [width, height] = director().getDesignSize();
    Vec2 point{float(any(width)), float(any(height))}, way;
    const auto things = tappable(*director().getRunningScene());
    const auto behind = size_t(std::pow(any(1), 2) * double(things.size()));
    if (any(1) < 0.8 && behind < things.size())
      point = middleOf(*things[things.size() - 1 - behind]);
    if (any(1) < 0.1) way = Vec2{float(any(600)), float(any(600))} - Vec2{300, 300};
    const double press = any(0.2), pause = any(0.8);

    finger.down(point);
    const auto holders = finger.holders();
    if (!holders.empty()) logInfo("touched: %s", describeNode(*holders.front()).c_str());
    runFrames(press);
    finger.move(point + way);
    finger.up(point + way);
    if (director().textFocus()) director().textTyped("小明 138");
    if (any(1) < 0.03) director().keyReleased(Key::Back);
    runFrames(pause);
  }
  return "";
}

std::string type(std::string rest) {
  const auto name = takeWord(rest);
  auto failure = touch(name, middleOf);
  if (failure.empty() && !director().textFocus()) return "not a text field: " + name;
  director().textEdited(TextEdit::All);
  director().textTyped(rest);
  return failure;
}

std::string gone(const std::string& name) {
  return Walk::waitFor([&]() -> std::string {
    auto* node = findVisible(name);
    return node ? "still visible: " + describeNode(*node) : "";
  });
}

std::string wait(const std::string& seconds) {
  runFrames(toNumber(seconds));
  return "";
}

// Lets much time pass in few frames, of half a second each.
std::string later(const std::string& seconds) {
  constexpr double kStride = 0.5;
  for (double left = toNumber(seconds); left > 0; left -= kStride) {
    director().step(std::min(kStride, left));
    std::this_thread::sleep_for(std::chrono::microseconds(50));
  }
  return "";
}

std::string back(const std::string&) {
  director().keyReleased(Key::Back);
  runFrames(kFrame);
  return "";
}

std::string background(const std::string& seconds) {
  director().enterBackground();
  director().step(toNumber(seconds));
  director().enterForeground();
  runFrames(kFrame);
  return "";
}

std::string watch(const std::string& until) {
  director().drawAll(until != "off");
  return "";
}

std::string tree(const std::string&) {
  logInfo("%s", visibleTree().c_str());
  return "";
}

}  // namespace

std::string Walk::waitFor(const std::function<std::string()>& check) {
  for (double waited = 0;; waited += kFrame) {
    auto failure =
        director().isInTransition() ? "a transition between scenes is still running" : check();
    if (failure.empty() || waited >= kPatience) return failure;
    runFrames(kFrame, std::chrono::microseconds(250));
  }
}

Walk::Walk(std::string text, std::string name, std::string pictureFolder)
    : text_(std::move(text)),
      name_(std::move(name)),
      pictureFolder_(std::move(pictureFolder)),
      steps_{
          {"tap", tap},
          {"drag", drag},
          {"hold", hold},
          {"fumble", fumble},
          {"type", type},
          {"expect", expect},
          {"gone", gone},
          {"wait", wait},
          {"later", later},
          {"back", back},
          {"background", background},
          {"watch", watch},
          {"tree", tree},
          {"picture", [this](auto& file) { return picture(file); }},
          {"film", [this](auto& words) { return film(words); }},
          {"error", [this](auto& text) { return expectError(text); }},
      } {}

void Walk::addStep(std::string word, Step step) { steps_[std::move(word)] = std::move(step); }

std::string Walk::play(const std::string& line) {
  std::string rest = line;
  auto step = steps_.find(takeWord(rest));
  if (step == steps_.end()) return "unknown step";
  try {
    return step->second(rest);
  } catch (const std::exception& error) {
    return error.what();
  }
}

Walk::Result Walk::run() {
  std::vector<std::pair<int, std::string>> lines;  // without comments and empty lines
  int number = 0;
  for (auto& line : split(text_, "\n")) {
    ++number;
    const auto step = trim(std::string_view(line).substr(0, line.find(" # ")));
    if (!step.empty() && step[0] != '#') lines.emplace_back(number, step);
  }
  for (size_t i = 0; i < lines.size(); ++i) {
    auto& [number, line] = lines[i];
    auto failure = play(line);
    errors_ += takeErrors();
    const bool errorsNext = i + 1 < lines.size() && lines[i + 1].second.starts_with("error ");
    if (failure.empty() && (errors_.empty() || errorsNext)) continue;
    if (!failure.empty()) failure += "\n";
    if (!errors_.empty()) failure += "In the log:\n" + errors_;
    return {false, textf("%s:%d: %s\n%sOn screen:\n%s", name_.c_str(), number, line.c_str(),
                         failure.c_str(), visibleTree().c_str())};
  }
  return {true, ""};
}

std::string Walk::picture(const std::string& file) {
  bool saved = false;
  director().capture(pictureFolder_ + "/" + file, [&](bool done) { saved = done; });
  runFrames(kFrame);
  return saved ? "" : "the picture can't be saved";
}

std::string Walk::film(std::string words) {
  const double seconds = toNumber(takeWord(words)), every = std::max(toNumber(words), kFrame);
  for (double at = 0; at < seconds + kTimeSlack; at += every) {
    if (at > 0) runFrames(every - kFrame);  // taking a picture is a frame, too
    auto failure = picture(textf("film%03d.png", ++filmed_));
    if (!failure.empty()) return failure;
  }
  return "";
}

std::string Walk::expectError(const std::string& text) {
  return waitFor([&]() -> std::string {
    errors_ += takeErrors();
    size_t found = errors_.find(text);
    if (found == errors_.npos) return "no such error was logged";
    for (; found != errors_.npos; found = errors_.find(text)) {
      const size_t start = errors_.rfind('\n', found) + 1;  // npos + 1 is 0
      errors_.erase(start, errors_.find('\n', found) + 1 - start);
    }
    return "";
  });
}
