/*
 * Turns a table row into a run of the game against the test server and reports where the outcome
 * differs. SetUp puts the row's facts into the server. The test body then starts an EventRecorder,
 * applies the other given fields, opens the place and performs the steps one by one. Requests,
 * sounds and effects are collected from the recorder's creation on, while visible nodes and the
 * topmost window are read from the scene after the last step. The checks return an empty string
 * for success and a message otherwise, and the test joins the messages into one failure at the
 * row's source line.
 */
#include "test/ScenarioTest.h"

#include <algorithm>
#include <limits>
#include <set>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/Canvas.h"
#include "engine/file/Json.h"
#include "engine/sound/Audio.h"
#include "engine/ui/Control.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/data/PlayerSettings.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/mvc/ViewRegistry.h"
#include "peer/Commands.h"
#include "peer/room/RoomServer.h"
#include "peer/server/PeerTables.h"
#include "test/Approved.h"

namespace {

using Lines = Scenario::Lines;

constexpr const char kPrizeWindow[] = "CurrentAwardView";

// Without a space, find gives npos, which std::min turns into the size: the word is the whole line
// and "" remains. "popup popupsetting {…}" gives "popup" and leaves "popupsetting {…}".
std::string takeWord(std::string& line) {  // removes the first word from the line
  const size_t space = std::min(line.find(' '), line.size());
  const std::string word = line.substr(0, space);
  line = trim(line.substr(space));
  return word;
}

std::string join(const Lines& lines, const char* separator = ", ") {
  std::string text;
  for (const std::string& line : lines) text += (text.empty() ? "" : separator) + line;
  return text;
}

// --- Seen ---

Vec2 centerOf(const Node& node) { return worldBox(node).center(); }

// "Text_count@Image_needle": of all nodes with this name, returns the one nearest to the needle.
Node* findNode(const std::string& name) {
  const size_t separator = name.find('@');
  if (separator == name.npos) return findVisible(name);
  const Node* const neighbour = findVisible(name.substr(separator + 1));
  Node* nearest = nullptr;
  float minDistance = std::numeric_limits<float>::max();
  // Nodes with the same name are numbered from 1, as in "Text_count#1", so the first number
  // without a node ends the search. Without a neighbour the loop doesn't run, and the null result
  // is reported as not visible.
  for (int i = 1; neighbour; ++i) {
    Node* const node = findVisible(name.substr(0, separator) + "#" + std::to_string(i));
    if (!node) break;
    const float distance = centerOf(*node).distance(centerOf(*neighbour));
    if (distance < minDistance) minDistance = distance, nearest = node;
  }
  return nearest;
}

std::string textsOf(const Node& node) {
  std::string texts = node.describeSelf();
  for (const auto& child : node.getChildren())
    if (const std::string childText = child->isVisible() ? textsOf(*child) : ""; !childText.empty())
      texts += (texts.empty() ? "" : " | ") + childText;
  return texts;
}

bool canBePressed(const Node& node) {
  // A node that isn't a Control can't be pressed either, so "(off)" also holds for it.
  const auto* control = dynamic_cast<const Control*>(&node);
  return control && control->isEnabled() && control->isBright();
}

// A child of a node, to find out whether the node is drawn in grey, whatever the reason.
class Probe : public Node {
 public:
  bool isGrey = false;

 protected:
  void draw(Canvas& canvas) override { isGrey = canvas.state.isGrey; }
};
// Grey is read from the canvas state, so the probe has to be drawn once as a child of the node.
// The frame lasts 0 s to keep the scene's time from moving on. The Ref keeps the probe alive after
// it has left the tree.
bool isGrey(Node& node) {
  const Ref<Probe> probe = make<Probe>();
  node.addChild(probe);
  director().setDrawsEveryFrame(true);
  director().step(0);
  director().setDrawsEveryFrame(false);
  probe->removeFromParent();
  return probe->isGrey;
}

// Returns "" if the player sees this, and otherwise what he sees instead.
std::string differenceFrom(const std::string& expected) {
  // This negates every form: "!Button_get (grey)" fails if the check for "Button_get (grey)" finds
  // no difference.
  if (expected.starts_with("!"))
    return differenceFrom(expected.substr(1)).empty() ? "it is visible" : "";
  const size_t space = std::min(expected.find(' '), expected.size());
  Node* const node = findNode(expected.substr(0, space));
  if (!node) return "it is not visible";
  if (space == expected.size()) return "";
  const std::string text = expected.substr(space + 1);
  if (text == "(off)") return canBePressed(*node) ? "it can be pressed" : "";
  if (text == "(grey)") return isGrey(*node) ? "" : "it is not grey";
  return showsText(*node, text) ? "" : "its text is " + textsOf(*node);
}

std::string topWindowName() {
  const auto& nodes = director().getRunningScene()->getChildren();
  for (auto node = nodes.end(); node != nodes.begin();)
    if (dynamic_cast<const ViewBase*>((--node)->get())) return (*node)->getName();
  return "";
}

// The part of the tree with the topmost window, without what is below it.
std::string treeOfTopWindow(const std::string& tree) {
  const std::string windowName = topWindowName();
  // The pattern matches only a line indented by exactly two spaces, and the space after the name
  // keeps "VipView" from matching a longer name. If nothing matches, the whole tree is returned.
  const size_t windowStart = windowName.empty() ? tree.npos : tree.rfind("\n  " + windowName + " ");
  return windowStart == tree.npos ? tree : tree.substr(windowStart + 1);
}

// --- Sent ---

std::string requestNameIn(const std::string& line) { return line.substr(0, line.find(' ')); }

bool isMatch(const std::string& line, const std::string& expected) {
  return expected.ends_with(" …") ? line.starts_with(expected.substr(0, expected.rfind(" …")))
                                  : line == expected;
}

// Repeats lines with a number: "kvor_bullet_create … x10" becomes ten lines.
Lines withRepeats(const Lines& lines) {
  Lines result;
  for (const std::string& line : lines) {
    // For "kvor_bullet_create … x10" the count starts at " x10". It is cut off, so the ten copies
    // end with " …" again, as isMatch needs. If no number follows the " x", times is 0 and the
    // line is kept once, unchanged.
    const size_t countStart = std::min(line.rfind(" x"), line.size());
    const auto times = size_t(countStart < line.size() ? toNumber(line.substr(countStart + 2)) : 0);
    result.insert(result.end(), std::max<size_t>(times, 1),
                  times ? line.substr(0, countStart) : line);
  }
  return result;
}

// Takes one request name at a time: all sent lines with this name must match the expected ones in
// number and order. The order between different names isn't checked, and names that the row
// doesn't mention are ignored.
std::string compareRequests(const Lines& expected, const Lines& sent) {
  const Lines expectedLines = withRepeats(expected);
  std::string failures;
  std::set<std::string> comparedNames;
  for (const std::string& line : expectedLines) {
    // For "!vip_award_get" the name is "vip_award_get", but the expected line itself keeps its "!"
    // and so doesn't count as having this name. The expected list stays empty, and any sent
    // request with the name is a failure.
    const std::string name = requestNameIn(line.substr(line.starts_with("!")));
    if (!comparedNames.insert(name).second) continue;
    const auto isNamed = [&](const std::string& text) { return requestNameIn(text) == name; };
    Lines sentWithName, expectedWithName;
    std::ranges::copy_if(sent, std::back_inserter(sentWithName), isNamed);
    std::ranges::copy_if(expectedLines, std::back_inserter(expectedWithName), isNamed);
    if (!std::ranges::equal(sentWithName, expectedWithName, isMatch))
      failures += "sent: " + join(sentWithName) + "\n  instead of " + join(expectedWithName) + "\n";
  }
  return failures;
}

}  // namespace

void PrintTo(const Scenario& row, std::ostream* out) {
  *out << row.at.name << " " << row.given << " " << join(row.steps);
}

// GoogleTest allows only letters, digits and underscores in these names, and they must be unique.
// "activity 44" with index 3 becomes "activity_44_3", so several rows can share a place.
std::string nameOfRow(const testing::TestParamInfo<Scenario>& row) {
  std::string name = row.param.at.name;
  std::ranges::replace_if(name, [](char letter) { return !std::isalnum(letter); }, '_');
  return name + "_" + std::to_string(row.index);
}

// The request callback holds a pointer to this recorder, which is why the destructor resets
// onRequest.
EventRecorder::EventRecorder(GameServer& game) : game_(game) {
  game.onRequest = [this](const std::string& request, const Value& record) {
    sentRequests_.emplace_back(request, record);
  };
  audio().onSoundStart.connect(listener_.get(), [this](const std::string& file) {
    // Without a "/", npos + 1 is 0 and the whole name is kept.
    playedNames_.push_back(file.substr(file.rfind('/') + 1));
  });
  effectStarted.connect(listener_.get(),
                        [this](const Effect& effect) { playedNames_.push_back(effect.name); });
}

std::string EventRecorder::findFailures(const Scenario& row) const {
  std::string failures;
  for (const std::string& expected : row.seen)
    if (const std::string difference = differenceFrom(expected); !difference.empty())
      failures += "seen: " + expected + "\n  but " + difference + "\n";
  Lines sentTexts;
  for (const auto& [request, record] : sentRequests_)
    sentTexts.push_back(requestText(request, record));
  failures += compareRequests(row.sent, sentTexts);
  if (!row.opened.empty() && topWindowName() != row.opened)
    failures += "opened: " + topWindowName() + "\n  instead of " + row.opened + "\n";
  for (const std::string& expected : row.played) {
    const bool isForbidden = expected.starts_with("!");
    // For "bomb", isForbidden is false and the row fails if the count is 0. For "!tide" it is
    // true, which also cuts off the "!", and the row fails if the count is above 0.
    if (isForbidden == (std::ranges::count(playedNames_, expected.substr(isForbidden)) > 0))
      failures += "played: " + expected + "\n  but there was " + join(playedNames_) + "\n";
  }
  return failures;
}

// --- Steps ---

void ScenarioTest::SetUp() {
  // The defaults go in first so that the row's facts can replace them, and both are in place
  // before the base SetUp runs.
  testServers->game.playerFacts.merge({{"guests", 0}, {"underWay", 0}});
  given_ = *GetParam().given ? parseJson(GetParam().given, "given") : Value();
  testServers->game.playerFacts.merge(given_["facts"]);
  ActivityFixture::SetUp();
}

void ScenarioTest::goTo(const std::string& place) {
  std::string rest = place;
  const std::string firstWord = takeWord(rest);
  if (firstWord == "activity") {
    const int type = std::stoi(rest);
    ASSERT_TRUE(openCentre(centreOf(type), Value::list({endedActivityEntry(type)})));
  } else if (firstWord == "room") {
    enterZone(std::stoi(rest));
  } else if (firstWord == "popup") {
    enterZone(1);
    const std::string popupKey = takeWord(rest);
    ASSERT_TRUE(showPopup(popupKey, rest.empty() ? Value() : parseJson(rest, place)));
  } else if (firstWord == "window") {
    const std::string popupKey = takeWord(rest);
    // The window belongs to a zone, so the room of the zone that names it is entered before the
    // popup is shown.
    for (const Value& zone : roomTable("zones"))
      if (zone["window"] == popupKey) enterZone(int(zone["id"].toInt()));
    ASSERT_TRUE(showPopup(popupKey, {{"tab", std::stoi(rest)}}));
  } else if (firstWord != "lobby") {
    // A registered view name is added to the hall directly, any other word is passed to open().
    ViewRegistry::find(firstWord) ? &hall().addView(firstWord) : hall().open(firstWord);
  }
  runFor(0.5);
}

void ScenarioTest::enterZone(int zone) {
  constexpr int64_t kIdlePlayerId = 900'000;
  roomEntry().enter({Kelpora::kId, zone});
  ASSERT_TRUE(waitUntil([] { return Room::current() && Room::current()->ownSeat(); }))
      << visibleTree();
  testServers->rooms.anyRoom()->enter(kIdlePlayerId, 0)->isBot = true;
  const Zone& roomZone = Room::current()->zone;
  if (!roomZone.guideSettingName.empty())  // the player has been here before
    PlayerSetting<int>{roomZone.guideSettingName.c_str()}.set(data().player.getPlayerId(),
                                                              roomZone.guideStepRange[1]);
  runFor(0.5);
}

// Has to run before goTo, so that the screen already opens with the row's items and replies.
void ScenarioTest::applyGiven() {
  GameServer& game = testServers->game;
  Value itemCounts = Value::list();
  for (const Field& item : given_["has"].fields()) {
    const int id = idOf(item.name);
    serverInventory()[id] = item.value.toInt();
    itemCounts.push({{"growId", id}, {"value", item.value}});
  }
  if (!itemCounts.empty()) pushFromServer("PUSH_UPDATE_GROW_ACKC", {{"growList", itemCounts}});
  for (const Field& changedReply : given_.fields()) {
    const std::string request(changedReply.name);
    if (request == "has" || request == "facts") continue;
    // For a request without a handler, operator[] creates an empty one, which the lambda skips.
    // The handler and the facts are copied now, because the entry is overwritten in the next
    // statement and the facts may change during the steps.
    const auto previousHandler = game.handlers[request];
    game.handlers[request] = [&game, previousHandler, previousFacts = game.playerFacts,
                              changedFields = changedReply.value](const Value& record,
                                                                  Value replies) {
      // The previous handler runs first, so that the row's fields are merged over its reply.
      if (previousHandler) replies = previousHandler(record, std::move(replies));
      if (changedFields.has("resultId") || changedFields.has("result"))
        game.playerFacts = previousFacts;  // a refused request costs nothing
      // Only the first reply gets the row's fields, further ones go out as they are.
      if (replies.fields().empty())
        logError("The test server has no reply to change. Send it in a step: server NAME {…}");
      else
        replies.at(replies.fields().front().name).merge(changedFields);
      return replies;
    };
  }
}

std::string ScenarioTest::performStep(const std::string& step) {
  std::string rest = step;
  const std::string firstWord = takeWord(rest);
  if (firstWord == "server" || firstWord == "catch") return runCommand(*testServers, step);
  // "4.5" waits 4.5 s. A word such as "Button_get" gives 0, which counts as false, and goes on to
  // the cases below.
  if (const double seconds = toNumber(firstWord)) return runFor(seconds), "";
  if (firstWord == "sea") {
    const auto numbers = split(rest, " ");
    // Both coordinates are required, since at() throws without them. The time is optional and 0 by
    // default.
    holdTouch({float(toNumber(numbers.at(0))), float(toNumber(numbers.at(1)))},
              numbers.size() > 2 ? toNumber(numbers[2]) : 0);
    return "";
  }
  if (!waitForNode(firstWord)) return "it is not visible";
  tap(*findVisible(firstWord));
  // The text is typed after the tap, which has to select the text box first.
  if (!rest.empty()) director().typeText(rest);
  return "";
}

// The frames are as short as on a phone, because a gun counts them.
void ScenarioTest::holdTouch(Vec2 position, double seconds) {
  // Rows give design coordinates, but the director takes touches in pixels of the frame.
  const Vec2 pixel = director().designToFrame().apply(position);
  // Holding for 2 s now takes about 120 frames. The old value is put back at the end, so that
  // later waits run at their usual frame length.
  const double previousFrameSeconds = std::exchange(frameSeconds, 1 / 60.);
  director().touchDown(0, pixel);
  runFor(seconds);
  director().touchUp(0, pixel);
  frameSeconds = previousFrameSeconds;
}

void ScenarioTest::closePrizeWindows() {
  if (!hall().getView(kPrizeWindow)) return;
  runFor(1.2);
  press("But_ok");
  runFor(0.5);
}

TEST_P(ScenarioTest, MeetsExpectations) {
  const Scenario& row = GetParam();
  // Created before the place is opened, so what the screen requests and plays while opening counts
  // too.
  const EventRecorder recorder(testServers->game);
  applyGiven();
  goTo(row.at.name);
  std::string failures;
  for (const std::string& step : row.steps) {
    // Prize windows are closed before a step and not after it, so the one from the last step is
    // still open when the loop ends. A row that expects it can then find it.
    closePrizeWindows();
    if (const std::string failure = performStep(step); !failure.empty())
      failures += "step: " + step + "\n  but " + failure + "\n";
    runFor(0.5);
  }
  if (row.opened != kPrizeWindow) closePrizeWindows();
  failures += recorder.findFailures(row);
  if (row.at.name.starts_with("activity ") &&
      bool(findVisible("Button_item/red_dot")) != row.hasRedDot)
    failures +=
        row.hasRedDot ? "hasRedDot: there is no red dot\n" : "hasRedDot: there is a red dot\n";
  // A logged error fails the row even if all its expectations are met. The errors are taken last,
  // to include those logged during the checks.
  if (const std::string errors = takeErrors(); !errors.empty()) failures += "log: " + errors;
  if (!failures.empty())
    ADD_FAILURE_AT(row.at.file, row.at.line) << failures << "on screen:\n"
                                             << treeOfTopWindow(visibleTree());
}
