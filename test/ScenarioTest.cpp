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
#include "module/game/settings/PlayerSettings.h"
#include "module/kelpora/script/Kelpora.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/ViewRegistry.h"
#include "peer/Commands.h"
#include "peer/PeerTables.h"
#include "peer/room/RoomServer.h"
#include "test/Approved.h"

namespace {

using Lines = Scenario::Lines;

constexpr const char kWon[] = "CurrentAwardView";

std::string takeWord(std::string& line) {  // removes the first word from the line
  const size_t space = std::min(line.find(' '), line.size());
  const std::string word = line.substr(0, space);
  line = trim(line.substr(space));
  return word;
}

std::string join(const Lines& lines, const char* between = ", ") {
  std::string text;
  for (const std::string& line : lines) text += (text.empty() ? "" : between) + line;
  return text;
}

// --- Seen ---

Vec2 centerOf(const Node& node) { return worldBox(node).center(); }

// "Text_count@Image_needle": of all nodes with this name, returns the one nearest to the needle.
Node* find(const std::string& name) {
  const size_t mark = name.find('@');
  if (mark == name.npos) return findVisible(name);
  const Node* const goal = findVisible(name.substr(mark + 1));
  Node* nearest = nullptr;
  float least = std::numeric_limits<float>::max();
  for (int nth = 1; goal; ++nth) {
    Node* const node = findVisible(name.substr(0, mark) + "#" + std::to_string(nth));
    if (!node) break;
    const float distance = centerOf(*node).distance(centerOf(*goal));
    if (distance < least) least = distance, nearest = node;
  }
  return nearest;
}

std::string textsOf(const Node& node) {
  std::string texts = node.describeSelf();
  for (const auto& child : node.getChildren())
    if (const std::string more = child->isVisible() ? textsOf(*child) : ""; !more.empty())
      texts += (texts.empty() ? "" : " | ") + more;
  return texts;
}

bool canBePressed(const Node& node) {
  const auto* control = dynamic_cast<const Control*>(&node);
  return control && control->isEnabled() && control->isBright();
}

// A child of a node, to find out whether the node is drawn in grey, whatever the reason.
class Probe : public Node {
 public:
  bool isGrey = false;

 protected:
  void draw(Canvas& canvas) override { isGrey = canvas.state.grey; }
};
bool isGrey(Node& node) {
  const Ref<Probe> probe = make<Probe>();
  node.addChild(probe);
  director().drawAll(true);
  director().step(0);
  director().drawAll(false);
  probe->removeFromParent();
  return probe->isGrey;
}

// Returns "" if the player sees this, and otherwise what he sees instead.
std::string insteadOf(const std::string& seen) {
  if (seen.starts_with("!")) return insteadOf(seen.substr(1)).empty() ? "it is visible" : "";
  const size_t space = std::min(seen.find(' '), seen.size());
  Node* const node = find(seen.substr(0, space));
  if (!node) return "it is not visible";
  if (space == seen.size()) return "";
  const std::string text = seen.substr(space + 1);
  if (text == "(off)") return canBePressed(*node) ? "it can be pressed" : "";
  if (text == "(grey)") return isGrey(*node) ? "" : "it is not grey";
  return showsText(*node, text) ? "" : "its text is " + textsOf(*node);
}

std::string topWindow() {
  const auto& nodes = director().getRunningScene()->getChildren();
  for (auto node = nodes.end(); node != nodes.begin();)
    if (dynamic_cast<const ViewBase*>((--node)->get())) return (*node)->getName();
  return "";
}

// The part of the tree with the topmost window, without what is below it.
std::string topOf(const std::string& tree) {
  const std::string window = topWindow();
  const size_t top = window.empty() ? tree.npos : tree.rfind("\n  " + window + " ");
  return top == tree.npos ? tree : tree.substr(top + 1);
}

// --- Sent ---

std::string nameIn(const std::string& line) { return line.substr(0, line.find(' ')); }

bool isSame(const std::string& line, const std::string& expected) {
  return expected.ends_with(" …") ? line.starts_with(expected.substr(0, expected.rfind(" …")))
                                  : line == expected;
}

// Repeats lines with a number: "kvor_bullet_create … x10" becomes ten lines.
Lines eachOf(const Lines& lines) {
  Lines each;
  for (const std::string& line : lines) {
    const size_t mark = std::min(line.rfind(" x"), line.size());
    const auto times = size_t(mark < line.size() ? toNumber(line.substr(mark + 2)) : 0);
    each.insert(each.end(), std::max<size_t>(times, 1), times ? line.substr(0, mark) : line);
  }
  return each;
}

std::string missingOf(const Lines& lines, const Lines& sent) {
  const Lines expected = eachOf(lines);
  std::string missing;
  std::set<std::string> compared;
  for (const std::string& line : expected) {
    const std::string name = nameIn(line.substr(line.starts_with("!")));
    if (!compared.insert(name).second) continue;
    const auto isNamed = [&](const std::string& one) { return nameIn(one) == name; };
    Lines mine, wanted;
    std::ranges::copy_if(sent, std::back_inserter(mine), isNamed);
    std::ranges::copy_if(expected, std::back_inserter(wanted), isNamed);
    if (!std::ranges::equal(mine, wanted, isSame))
      missing += "sent: " + join(mine) + "\n  instead of " + join(wanted) + "\n";
  }
  return missing;
}

}  // namespace

void PrintTo(const Scenario& row, std::ostream* out) {
  *out << row.at.name << " " << row.given << " " << join(row.steps);
}

std::string nameOfRow(const testing::TestParamInfo<Scenario>& row) {
  std::string name = row.param.at.name;
  std::ranges::replace_if(name, [](char letter) { return !std::isalnum(letter); }, '_');
  return name + "_" + std::to_string(row.index);
}

EventRecorder::EventRecorder(GameServer& game) : game_(game) {
  game.onRequest = [this](const std::string& request, const Value& record) {
    sent_.emplace_back(request, record);
  };
  audio().begins.connect(ear_.get(), [this](const std::string& file) {
    played_.push_back(file.substr(file.rfind('/') + 1));
  });
  effectBegins.connect(ear_.get(),
                       [this](const Effect& effect) { played_.push_back(effect.name); });
}

std::string EventRecorder::missing(const Scenario& row) const {
  std::string missing;
  for (const std::string& seen : row.seen)
    if (const std::string instead = insteadOf(seen); !instead.empty())
      missing += "seen: " + seen + "\n  but " + instead + "\n";
  Lines sent;
  for (const auto& [request, record] : sent_) sent.push_back(requestText(request, record));
  missing += missingOf(row.sent, sent);
  if (!row.opened.empty() && topWindow() != row.opened)
    missing += "opened: " + topWindow() + "\n  instead of " + row.opened + "\n";
  for (const std::string& played : row.played) {
    const bool isNone = played.starts_with("!");
    if (isNone == (std::ranges::count(played_, played.substr(isNone)) > 0))
      missing += "played: " + played + "\n  but there was " + join(played_) + "\n";
  }
  return missing;
}

// --- Steps ---

void ScenarioTest::SetUp() {
  testServers->game.facts.merge({{"guests", 0}, {"underWay", 0}});
  given_ = *GetParam().given ? parseJson(GetParam().given, "given") : Value();
  testServers->game.facts.merge(given_["facts"]);
  ActivityFixture::SetUp();
}

void ScenarioTest::go(const std::string& at) {
  std::string rest = at;
  const std::string word = takeWord(rest);
  if (word == "activity") {
    const int type = std::stoi(rest);
    ASSERT_TRUE(open(centreOf(type), Value::list({entry(type)})));
  } else if (word == "room") {
    enter(std::stoi(rest));
  } else if (word == "popup") {
    enter(1);
    const std::string key = takeWord(rest);
    ASSERT_TRUE(showPopup(key, rest.empty() ? Value() : parseJson(rest, at)));
  } else if (word == "window") {
    const std::string key = takeWord(rest);
    for (const Value& zone : roomTable("zones"))
      if (zone["window"] == key) enter(int(zone["id"].toInt()));
    ASSERT_TRUE(showPopup(key, {{"tab", std::stoi(rest)}}));
  } else if (word != "lobby") {
    ViewRegistry::find(word) ? &hall().addView(word) : hall().open(word);
  }
  runFor(0.5);
}

void ScenarioTest::enter(int zone) {
  constexpr int64_t kNeighbour = 900'000;
  roomEntry().enter({Kelpora::kId, zone});
  ASSERT_TRUE(waitUntil([] { return Room::current() && Room::current()->ownSeat(); }))
      << visibleTree();
  testServers->rooms.anyRoom()->enter(kNeighbour, 0)->isBot = true;
  const Zone& here = Room::current()->zone;
  if (!here.guideSetting.empty())  // the player has been here before
    PlayerSetting<int>{here.guideSetting.c_str()}.set(data().player.getPlayerId(),
                                                      here.guideSteps[1]);
  runFor(0.5);
}

void ScenarioTest::give() {
  GameServer& game = testServers->game;
  Value counts = Value::list();
  for (const Field& count : given_["has"].fields()) {
    const int id = idOf(count.name);
    serverInventory()[id] = count.value.toInt();
    counts.push({{"growId", id}, {"value", count.value}});
  }
  if (!counts.empty()) push("PUSH_UPDATE_GROW_ACKC", {{"growList", counts}});
  for (const Field& part : given_.fields()) {
    const std::string request(part.name);
    if (request == "has" || request == "facts") continue;
    const auto before = game.handlers[request];
    game.handlers[request] = [&game, before, facts = game.facts, fields = part.value](
                                 const Value& record, Value replies) {
      if (before) replies = before(record, std::move(replies));
      if (fields.has("resultId") || fields.has("result"))
        game.facts = facts;  // a refused request costs nothing
      if (replies.fields().empty())
        logError("The test server has no reply to change. Send it in a step: server NAME {…}");
      else
        replies.at(replies.fields().front().name).merge(fields);
      return replies;
    };
  }
}

std::string ScenarioTest::act(const std::string& step) {
  std::string rest = step;
  const std::string name = takeWord(rest);
  if (name == "server" || name == "catch") return runCommand(*testServers, step);
  if (const double seconds = toNumber(name)) return runFor(seconds), "";
  if (name == "sea") {
    const auto numbers = split(rest, " ");
    hold({float(toNumber(numbers.at(0))), float(toNumber(numbers.at(1)))},
         numbers.size() > 2 ? toNumber(numbers[2]) : 0);
    return "";
  }
  if (!waitForNode(name)) return "it is not visible";
  tap(*findVisible(name));
  if (!rest.empty()) director().textTyped(rest);
  return "";
}

// The frames are as short as on a phone, because a gun counts them.
void ScenarioTest::hold(Vec2 place, double seconds) {
  const Vec2 pixel = director().designToFrame().apply(place);
  const double usual = std::exchange(frame, 1 / 60.);
  director().touchDown(0, pixel);
  runFor(seconds);
  director().touchUp(0, pixel);
  frame = usual;
}

void ScenarioTest::closeWon() {
  if (!hall().getView(kWon)) return;
  runFor(1.2);
  press("But_ok");
  runFor(0.5);
}

TEST_P(ScenarioTest, MeetsExpectations) {
  const Scenario& row = GetParam();
  const EventRecorder recorder(testServers->game);
  give();
  go(row.at.name);
  std::string missing;
  for (const std::string& step : row.steps) {
    closeWon();
    if (const std::string failure = act(step); !failure.empty())
      missing += "step: " + step + "\n  but " + failure + "\n";
    runFor(0.5);
  }
  if (row.opened != kWon) closeWon();
  missing += recorder.missing(row);
  if (row.at.name.starts_with("activity ") &&
      bool(findVisible("Button_item/red_dot")) != row.hasRedDot)
    missing +=
        row.hasRedDot ? "hasRedDot: there is no red dot\n" : "hasRedDot: there is a red dot\n";
  if (const std::string errors = takeErrors(); !errors.empty()) missing += "log: " + errors;
  if (!missing.empty())
    ADD_FAILURE_AT(row.at.file, row.at.line) << missing << "on screen:\n" << topOf(visibleTree());
}
