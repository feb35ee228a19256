/*
 * Plays a script line by line and stops at the first failure. The first word of a line selects a
 * function from the table of steps, which gets the rest of the line and returns "" or the reason
 * for its failure. Steps that look for a node by its name repeat their check through
 * Walk::waitFor, which runs frames in between, and those that touch share one finger. Logged
 * errors are collected after each step and end the walk too, unless the next line is an error
 * step.
 */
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
void runWindowFrames(double seconds) {
  const double endAt = steadySeconds() + seconds;
  // At least one frame runs, even for 0 seconds, so that input is handled and a closed window is
  // noticed.
  do {
    Engine::current().runFrame();
    if (director().isQuitting())
      throw std::runtime_error("the window was closed before the end of the walk");
  } while (steadySeconds() < endAt);
}

// Runs frames as fast as possible, with short pauses for sockets and other threads. With external
// servers, or in a window, they take their real time.
void runFrames(double seconds,
               std::chrono::microseconds pausePerFrame = std::chrono::microseconds(50)) {
  if (Engine::current().window) return runWindowFrames(seconds);
  if (Walk::runsInRealTime) pausePerFrame = std::chrono::microseconds(int(kFrameSeconds * 1e6));
  // Subtracting half a frame rounds to the nearest number of frames and absorbs rounding errors.
  // For 1/60 s, 1/120 is left before the first step and -1/120 after it: exactly one frame. Less
  // than half a frame gives none.
  for (double remainingSeconds = seconds - kFrameSeconds / 2; remainingSeconds > 0;
       remainingSeconds -= kFrameSeconds) {
    director().step(kFrameSeconds);
    std::this_thread::sleep_for(pausePerFrame);
  }
}

std::string takeWord(std::string& line) {
  // Cuts the first word off the line, so that a step reads its arguments by repeated calls:
  // "Slider 30 0" returns "Slider" and leaves "30 0". At the end of the line, it returns "".
  const size_t space = std::min(line.find(' '), line.size());
  std::string word = line.substr(0, space);
  line = trim(line.substr(space));
  return word;
}

// --- Fingers ---

Vec2 centerOf(const Node& node) { return worldBox(node).center(); }

// A control must get the touch itself. For a text or a picture, it is enough if a node around it
// does.
bool countsAsTouched(const Node& node, const Node& touchHolder) {
  // A holder inside the node counts too, such as a control in a panel that is touched at its
  // centre.
  if (&touchHolder == &node || touchHolder.isDescendantOf(node)) return true;
  return node.isDescendantOf(touchHolder) && !dynamic_cast<const Control*>(&node);
}

// Touches a node. Returns "" if it got the touch. Otherwise cancels the touch and returns the
// reason.
std::string putFingerOn(Node& node, Vec2 point, bool isForTap) {
  // Handlers of the touch may remove the node from the scene. The reference keeps it alive for the
  // checks that follow.
  Ref<Node> nodeRef(&node);
  finger.down(point);
  if (!node.isRunning()) return "";  // removed by the touch itself
  const auto holders = finger.touchHolders();
  const auto holder = std::ranges::find_if(
      holders, [&](auto* candidate) { return countsAsTouched(node, *candidate); });
  std::string failure;
  if (holders.empty())
    failure = "no node accepts a touch there: " + describeNode(node);
  else if (holder == holders.end())
    failure = "covered by: " + describeNode(*holders.back());
  else if (const auto* control = dynamic_cast<const Control*>(*holder);
           isForTap && control && !control->isEnabled())
    failure = "disabled: " + describeNode(*control);
  // Ends the touch, so that the next attempt begins with the finger lifted.
  if (!failure.empty()) finger.cancel();
  return failure;
}

// Waits until the node exists and can be touched, then moves the finger and lifts it.
std::string touch(const std::string& name, std::function<Vec2(Node&)> pointOf, Vec2 movement = {}) {
  Vec2 point;
  // The node is searched and its point computed again at each attempt, because it may still be
  // moving or not exist yet. Afterwards, point is where the finger was put down successfully, and
  // the movement starts there.
  auto failure = Walk::waitFor([&]() -> std::string {
    auto* node = findVisible(name);
    if (!node) return "not found: " + name;
    return putFingerOn(*node, point = pointOf(*node), movement == Vec2{});
  });
  if (!failure.empty()) return failure;
  constexpr int kMoveSteps = 12;
  // Spreads the movement over 12 frames: 120 to the right becomes steps of 10. The last one is the
  // whole movement, so the finger is lifted where it already is.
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
  // Braces evaluate from left to right, which matters here: takeWord removes x from the arguments
  // before the rest is read as y.
  const Vec2 pointInNode{float(toNumber(takeWord(arguments))), float(toNumber(arguments))};
  return touch(name, [pointInNode](Node& node) { return node.convertToWorldSpace(pointInNode); });
}

std::string drag(std::string arguments) {
  const auto name = takeWord(arguments);
  const Vec2 movement{float(toNumber(takeWord(arguments))), float(toNumber(arguments))};
  return touch(name, centerOf, movement);
}

std::string expectVisible(std::string arguments) {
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
  // Unlike touch, this doesn't check who gets the touch.
  finger.down(point);
  std::string failure;
  if (arguments.starts_with("until "))
    for (int remainingAttempts = 6; remainingAttempts; --remainingAttempts) {
      // Each attempt already waits for up to kStepTimeout, so the finger stays down for about 30 s
      // at most.
      failure = expectVisible(arguments.substr(arguments.find(' ') + 1));
      if (failure.empty()) break;
    }
  else
    runFrames(toNumber(arguments));
  // The finger is lifted after a failure, too. Otherwise the touch would last into whatever
  // follows.
  finger.up(point);
  runFrames(kFrameSeconds);
  return failure;
}

// Random input: touches, mostly on nodes that accept them and are in front, but also swipes, texts
// and the back key. The same number gives the same input.
std::string sendRandomInput(std::string arguments) {
  const double endAt = steadySeconds() + toNumber(takeWord(arguments));
  std::minstd_rand generator(unsigned(toNumber(arguments)));
  const auto randomUpTo = [&](double max) {
    return std::uniform_real_distribution(0., max)(generator);
  };
  while (steadySeconds() < endAt) {
    const auto [width, height] = director().getDesignSize();
    Vec2 point{float(randomUpTo(width)), float(randomUpTo(height))}, movement;
    const auto nodes = tappableNodes(*director().getRunningScene());
    // The square favours small indexes: of 20 nodes, a random 0.5 selects index 5, so half of the
    // choices are among the first quarter. tappableNodes lists parents before their children, so
    // counting starts at the end of its list. Without nodes, the index isn't below the size, and
    // the random point remains.
    const auto indexFromFront = size_t(std::pow(randomUpTo(1), 2) * double(nodes.size()));
    if (randomUpTo(1) < 0.8 && indexFromFront < nodes.size())
      point = centerOf(*nodes[nodes.size() - 1 - indexFromFront]);
    // One touch in ten is a swipe, by -300 to 300 in each direction.
    if (randomUpTo(1) < 0.1)
      movement = Vec2{float(randomUpTo(600)), float(randomUpTo(600))} - Vec2{300, 300};
    const double pressSeconds = randomUpTo(0.2), pauseSeconds = randomUpTo(0.8);

    finger.down(point);
    const auto holders = finger.touchHolders();
    if (!holders.empty()) logInfo("touched: %s", describeNode(*holders.front()).c_str());
    runFrames(pressSeconds);
    finger.move(point + movement);
    finger.up(point + movement);
    if (director().focusedField()) director().typeText("小明 138");
    if (randomUpTo(1) < 0.03) director().handleKey(Key::Back);
    runFrames(pauseSeconds);
  }
  return "";
}

std::string typeText(std::string arguments) {
  const auto name = takeWord(arguments);
  auto failure = touch(name, centerOf);
  // Text goes to the focused field, not to a node by name, so the tap must have led to a focus.
  if (failure.empty() && !director().focusedField()) return "not a text field: " + name;
  director().editText(TextEdit::SelectAll);
  director().typeText(arguments);
  return failure;
}

std::string expectGone(const std::string& name) {
  return Walk::waitFor([&]() -> std::string {
    // Succeeds as soon as the search finds nothing: the node may be removed, hidden, or mostly
    // outside the visible area.
    auto* node = findVisible(name);
    return node ? "still visible: " + describeNode(*node) : "";
  });
}

std::string wait(const std::string& seconds) {
  runFrames(toNumber(seconds));
  return "";
}

// Lets much time pass in few frames, of half a second each.
std::string skipTime(const std::string& seconds) {
  constexpr double kLongFrameSeconds = 0.5;
  // The last frame is only as long as the rest: 1.2 s becomes 0.5, 0.5 and 0.2.
  for (double remaining = toNumber(seconds); remaining > 0; remaining -= kLongFrameSeconds) {
    director().step(std::min(kLongFrameSeconds, remaining));
    std::this_thread::sleep_for(std::chrono::microseconds(50));
  }
  return "";
}

std::string pressBack(const std::string&) {
  director().handleKey(Key::Back);
  runFrames(kFrameSeconds);
  return "";
}

std::string stayInBackground(const std::string& seconds) {
  director().enterBackground();
  // The whole absence is a single step, however long it is.
  director().step(toNumber(seconds));
  director().enterForeground();
  runFrames(kFrameSeconds);
  return "";
}

std::string setDrawEveryFrame(const std::string& mode) {
  // Any word but "off" switches it on, also none.
  director().setDrawsEveryFrame(mode != "off");
  return "";
}

std::string logTree(const std::string&) {
  logInfo("%s", visibleTree().c_str());
  return "";
}

}  // namespace

std::string Walk::waitFor(const std::function<std::string()>& check) {
  for (double waitedSeconds = 0;; waitedSeconds += kFrameSeconds) {
    // During a transition the check isn't called at all, so that no step acts on a scene that is
    // just changing. The check comes before the time limit, so it has a chance even if the wait is
    // already at its end.
    auto failure =
        director().isInTransition() ? "a transition between scenes is still running" : check();
    // Counts frames instead of reading a clock: about 300 of them make up the 5 s. Time that the
    // check itself takes isn't included. The failure returned is that of the last attempt.
    if (failure.empty() || waitedSeconds >= kStepTimeout) return failure;
    // While something is awaited, other threads get a pause five times as long as usual.
    runFrames(kFrameSeconds, std::chrono::microseconds(250));
  }
}

// The three lambdas in the table hold this, so a copied Walk would still take its pictures and
// check its errors through the object it was copied from.
Walk::Walk(std::string script, std::string name, std::string pictureFolder)
    : script_(std::move(script)),
      name_(std::move(name)),
      pictureFolder_(std::move(pictureFolder)),
      steps_{
          {"tap", tap},
          {"drag", drag},
          {"hold", hold},
          {"fumble", sendRandomInput},
          {"type", typeText},
          {"expect", expectVisible},
          {"gone", expectGone},
          {"wait", wait},
          {"later", skipTime},
          {"back", pressBack},
          {"background", stayInBackground},
          {"watch", setDrawEveryFrame},
          {"tree", logTree},
          {"picture", [this](auto& file) { return takePicture(file); }},
          {"film", [this](auto& arguments) { return takeFilm(arguments); }},
          {"error", [this](auto& text) { return expectError(text); }},
      } {}

// A step with an existing name replaces it, including the built-in ones.
void Walk::addStep(std::string name, Step step) { steps_[std::move(name)] = std::move(step); }

std::string Walk::playStep(const std::string& line) {
  std::string arguments = line;
  // takeWord also shortens arguments, which from here on holds only what follows the name of the
  // step.
  auto step = steps_.find(takeWord(arguments));
  if (step == steps_.end()) return "unknown step";
  // An exception becomes an ordinary failure, so that run can report it with its line and the
  // visible tree. The closed window in runWindowFrames arrives here, too.
  try {
    return step->second(arguments);
  } catch (const std::exception& error) {
    return error.what();
  }
}

Walk::Result Walk::run() {
  std::vector<std::pair<int, std::string>> lines;  // without comments and empty lines
  int lineNumber = 0;
  for (auto& line : split(script_, "\n")) {
    ++lineNumber;
    // A comment at the end of a line needs a space on both sides of its sign, so "tap Panel#2 #
    // second" keeps "tap Panel#2". Lines that are skipped are still counted, so that a failure
    // shows the number in the script.
    const auto step = trim(std::string_view(line).substr(0, line.find(" # ")));
    if (!step.empty() && step[0] != '#') lines.emplace_back(lineNumber, step);
  }
  for (size_t i = 0; i < lines.size(); ++i) {
    auto& [number, line] = lines[i];
    auto failure = playStep(line);
    unexpectedErrors_ += takeErrors();
    // Errors may stay for one more step if that step expects them. Several can be expected in a
    // row: after a step that logs two, the first error line removes one, and the other is
    // tolerated because a second error line follows. Whatever is left after the last of them ends
    // the walk.
    const bool isErrorStepNext = i + 1 < lines.size() && lines[i + 1].second.starts_with("error ");
    if (failure.empty() && (unexpectedErrors_.empty() || isErrorStepNext)) continue;
    if (!failure.empty()) failure += "\n";
    if (!unexpectedErrors_.empty()) failure += "In the log:\n" + unexpectedErrors_;
    return {false, textf("%s:%d: %s\n%sOn screen:\n%s", name_.c_str(), number, line.c_str(),
                         failure.c_str(), visibleTree().c_str())};
  }
  return {true, ""};
}

std::string Walk::takePicture(const std::string& file) {
  bool isSaved = false;
  director().saveScreenshot(pictureFolder_ + "/" + file, [&](bool success) { isSaved = success; });
  // The picture is only taken during a frame, so one has to run before isSaved is read.
  runFrames(kFrameSeconds);
  return isSaved ? "" : "the picture can't be saved";
}

std::string Walk::takeFilm(std::string arguments) {
  const double seconds = toNumber(takeWord(arguments)),
               intervalSeconds = std::max(toNumber(arguments), kFrameSeconds);
  // Takes a picture at both ends: 1 s with an interval of 0.5 s gives three, at 0, 0.5 and 1. The
  // tolerance keeps the last one when the sum of the intervals is slightly too large.
  for (double elapsed = 0; elapsed < seconds + kTimeTolerance; elapsed += intervalSeconds) {
    if (elapsed > 0)
      runFrames(intervalSeconds - kFrameSeconds);  // taking a picture is a frame, too
    // The count belongs to the Walk, so a second film continues the numbers instead of overwriting
    // the first.
    auto failure = takePicture(textf("film%03d.png", ++filmPictureCount_));
    if (!failure.empty()) return failure;
  }
  return "";
}

std::string Walk::expectError(const std::string& text) {
  return waitFor([&]() -> std::string {
    // Errors may be logged only while this step waits, for example by another thread, so they are
    // collected at each attempt.
    unexpectedErrors_ += takeErrors();
    size_t position = unexpectedErrors_.find(text);
    if (position == unexpectedErrors_.npos) return "no such error was logged";
    // Removes whole lines, and not just the first that contains the text. Other errors remain in
    // unexpectedErrors_, where run finds them after this step.
    for (; position != unexpectedErrors_.npos; position = unexpectedErrors_.find(text)) {
      const size_t lineStart = unexpectedErrors_.rfind('\n', position) + 1;  // npos + 1 is 0
      unexpectedErrors_.erase(lineStart, unexpectedErrors_.find('\n', position) + 1 - lineStart);
    }
    return "";
  });
}
