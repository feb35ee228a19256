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

constexpr double kFrameSeconds = 1 / 60.;
constexpr double kStepTimeout = 5;  // seconds of the program's time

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
void runFrames(double seconds, std::chrono::microseconds pause = std::chrono::microseconds(50)) {
  if (Engine::current().window) return runWindow(seconds);
  if (Walk::inRealTime) pause = std::chrono::microseconds(int(kFrameSeconds * 1e6));
  for (double end = seconds - kFrameSeconds / 2; end > 0; end -= kFrameSeconds) {
    director().step(kFrameSeconds);
    std::this_thread::sleep_for(pause);
  }
}

std::string takeWord(std::string& line) {
  const size_t space = std::min(line.find(' '), line.size());
  std::string word = line.substr(0, space);
  line = trim(line.substr(space));
  return word;
}

// --- Fingers ---

Vec2 centerOf(const Node& node) { return worldBox(node).center(); }

// A control must get the touch itself. For a text or a picture, it is enough if a node around it
// does.
bool isTouchedBy(const Node& node, const Node& holder) {
  if (&holder == &node || holder.isInside(node)) return true;
  return node.isInside(holder) && !dynamic_cast<const Control*>(&node);
}

// Touches a node. Returns "" if it got the touch. Otherwise cancels the touch and returns the
// reason.
std::string putFinger(Node& node, Vec2 point, bool isForTap) {
  Ref<Node> nodeRef(&node);
  finger.down(point);
  if (!node.isRunning()) return "";  // removed by the touch itself
  const auto holders = finger.holders();
  const auto holder =
      std::ranges::find_if(holders, [&](auto* candidate) { return isTouchedBy(node, *candidate); });
  std::string failure;
  if (holders.empty())
    failure = "no node accepts a touch there: " + describeNode(node);
  else if (holder == holders.end())
    failure = "covered by: " + describeNode(*holders.back());
  else if (const auto* control = dynamic_cast<const Control*>(*holder);
           isForTap && control && !control->isEnabled())
    failure = "disabled: " + describeNode(*control);
  if (!failure.empty()) finger.cancel();
  return failure;
}

// Waits until the node exists and can be touched, then moves the finger and lifts it.
std::string touch(const std::string& name, std::function<Vec2(Node&)> pointOf, Vec2 movement = {}) {
  Vec2 point;
  auto failure = Walk::waitFor([&]() -> std::string {
    auto* node = findVisible(name);
    if (!node) return "not found: " + name;
    return putFinger(*node, point = pointOf(*node), movement == Vec2{});
  });
  if (!failure.empty()) return failure;
  constexpr int kMoveSteps = 12;
  for (int i = 1; i <= kMoveSteps && movement != Vec2{}; ++i) {
    runFrames(kFrameSeconds);
    finger.move(point + movement * (float(i) / kMoveSteps));
  }
  runFrames(kFrameSeconds);
  finger.up(point + movement);
  runFrames(kFrameSeconds);
  return "";
}

// --- Steps ---

std::string tap(std::string arguments) {
  const auto name = takeWord(arguments);
  if (arguments.empty()) return touch(name, centerOf);
  const Vec2 position{float(toNumber(takeWord(arguments))), float(toNumber(arguments))};
  return touch(name, [position](Node& node) { return node.convertToWorldSpace(position); });
}

std::string drag(std::string arguments) {
  const auto name = takeWord(arguments);
  const Vec2 movement{float(toNumber(takeWord(arguments))), float(toNumber(arguments))};
  return touch(name, centerOf, movement);
}

std::string expect(std::string arguments) {
  const auto name = takeWord(arguments);
  return Walk::waitFor([&]() -> std::string {
    auto* node = findVisible(name);
    if (!node) return "not found: " + name;
    if (arguments.empty() || showsText(*node, arguments)) return "";
    return "it displays another text: " + describeNode(*node);
  });
}

// Touches a point of the screen, whatever is there, for some seconds or until a node is visible.
std::string hold(std::string arguments) {
  Vec2 point;
  point.x = float(toNumber(takeWord(arguments)));
  point.y = float(toNumber(takeWord(arguments)));
  Walk::waitFor([] { return std::string(); });  // until no transition is running
  finger.down(point);
  std::string failure;
  if (arguments.starts_with("until "))
    for (int attempts = 6; attempts; --attempts) {
      failure = expect(arguments.substr(arguments.find(' ') + 1));
      if (failure.empty()) break;
    }
  else
    runFrames(toNumber(arguments));
  finger.up(point);
  runFrames(kFrameSeconds);
  return failure;
}

// Random input: touches, mostly on nodes that accept them and are in front, but also swipes, texts
// and the back key. The same number gives the same input.
std::string fumble(std::string arguments) {
  const double end = steadySeconds() + toNumber(takeWord(arguments));
  std::minstd_rand generator(unsigned(toNumber(arguments)));
  const auto random = [&](double max) {
    return std::uniform_real_distribution(0., max)(generator);
  };
  while (steadySeconds() < end) {
    const auto [width, height] = director().getDesignSize();
    Vec2 point{float(random(width)), float(random(height))}, movement;
    const auto nodes = tappable(*director().getRunningScene());
    const auto index = size_t(std::pow(random(1), 2) * double(nodes.size()));
    if (random(1) < 0.8 && index < nodes.size()) point = centerOf(*nodes[nodes.size() - 1 - index]);
    if (random(1) < 0.1) movement = Vec2{float(random(600)), float(random(600))} - Vec2{300, 300};
    const double pressSeconds = random(0.2), pauseSeconds = random(0.8);

    finger.down(point);
    const auto holders = finger.holders();
    if (!holders.empty()) logInfo("touched: %s", describeNode(*holders.front()).c_str());
    runFrames(pressSeconds);
    finger.move(point + movement);
    finger.up(point + movement);
    if (director().textFocus()) director().textTyped("小明 138");
    if (random(1) < 0.03) director().keyReleased(Key::Back);
    runFrames(pauseSeconds);
  }
  return "";
}

std::string type(std::string arguments) {
  const auto name = takeWord(arguments);
  auto failure = touch(name, centerOf);
  if (failure.empty() && !director().textFocus()) return "not a text field: " + name;
  director().textEdited(TextEdit::All);
  director().textTyped(arguments);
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
  constexpr double kLongFrameSeconds = 0.5;
  for (double remaining = toNumber(seconds); remaining > 0; remaining -= kLongFrameSeconds) {
    director().step(std::min(kLongFrameSeconds, remaining));
    std::this_thread::sleep_for(std::chrono::microseconds(50));
  }
  return "";
}

std::string back(const std::string&) {
  director().keyReleased(Key::Back);
  runFrames(kFrameSeconds);
  return "";
}

std::string background(const std::string& seconds) {
  director().enterBackground();
  director().step(toNumber(seconds));
  director().enterForeground();
  runFrames(kFrameSeconds);
  return "";
}

std::string watch(const std::string& mode) {
  director().drawAll(mode != "off");
  return "";
}

std::string tree(const std::string&) {
  logInfo("%s", visibleTree().c_str());
  return "";
}

}  // namespace

std::string Walk::waitFor(const std::function<std::string()>& check) {
  for (double waitedSeconds = 0;; waitedSeconds += kFrameSeconds) {
    auto failure =
        director().isInTransition() ? "a transition between scenes is still running" : check();
    if (failure.empty() || waitedSeconds >= kStepTimeout) return failure;
    runFrames(kFrameSeconds, std::chrono::microseconds(250));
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
          {"film", [this](auto& arguments) { return film(arguments); }},
          {"error", [this](auto& text) { return expectError(text); }},
      } {}

void Walk::addStep(std::string word, Step step) { steps_[std::move(word)] = std::move(step); }

std::string Walk::play(const std::string& line) {
  std::string arguments = line;
  auto step = steps_.find(takeWord(arguments));
  if (step == steps_.end()) return "unknown step";
  try {
    return step->second(arguments);
  } catch (const std::exception& error) {
    return error.what();
  }
}

Walk::Result Walk::run() {
  std::vector<std::pair<int, std::string>> lines;  // without comments and empty lines
  int lineNumber = 0;
  for (auto& line : split(text_, "\n")) {
    ++lineNumber;
    const auto step = trim(std::string_view(line).substr(0, line.find(" # ")));
    if (!step.empty() && step[0] != '#') lines.emplace_back(lineNumber, step);
  }
  for (size_t i = 0; i < lines.size(); ++i) {
    auto& [number, line] = lines[i];
    auto failure = play(line);
    errors_ += takeErrors();
    const bool expectsErrors = i + 1 < lines.size() && lines[i + 1].second.starts_with("error ");
    if (failure.empty() && (errors_.empty() || expectsErrors)) continue;
    if (!failure.empty()) failure += "\n";
    if (!errors_.empty()) failure += "In the log:\n" + errors_;
    return {false, textf("%s:%d: %s\n%sOn screen:\n%s", name_.c_str(), number, line.c_str(),
                         failure.c_str(), visibleTree().c_str())};
  }
  return {true, ""};
}

std::string Walk::picture(const std::string& file) {
  bool isSaved = false;
  director().capture(pictureFolder_ + "/" + file, [&](bool success) { isSaved = success; });
  runFrames(kFrameSeconds);
  return isSaved ? "" : "the picture can't be saved";
}

std::string Walk::film(std::string arguments) {
  const double seconds = toNumber(takeWord(arguments)),
               interval = std::max(toNumber(arguments), kFrameSeconds);
  for (double elapsed = 0; elapsed < seconds + kTimeSlack; elapsed += interval) {
    if (elapsed > 0) runFrames(interval - kFrameSeconds);  // taking a picture is a frame, too
    auto failure = picture(textf("film%03d.png", ++filmPictureCount_));
    if (!failure.empty()) return failure;
  }
  return "";
}

std::string Walk::expectError(const std::string& text) {
  return waitFor([&]() -> std::string {
    errors_ += takeErrors();
    size_t position = errors_.find(text);
    if (position == errors_.npos) return "no such error was logged";
    for (; position != errors_.npos; position = errors_.find(text)) {
      const size_t start = errors_.rfind('\n', position) + 1;  // npos + 1 is 0
      errors_.erase(start, errors_.find('\n', position) + 1 - start);
    }
    return "";
  });
}
