#include "test/Approved.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>

#include "engine/anim/Particles.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/Text.h"
#include "engine/draw/Clip.h"
#include "engine/draw/Sprite.h"
#include "engine/file/Json.h"
#include "engine/scene/Director.h"
#include "engine/ui/RichText.h"
#include "engine/ui/ScrollView.h"
#include "engine/walk/Visible.h"
#include "module/game/ui/view/VQMatchView.h"
#include "module/public/script/utils/Random.h"

namespace {

using Lines = std::vector<std::string>;
using Texts = std::vector<std::pair<const Node*, std::string>>;

std::string join(const Lines& lines) {
  std::string joined;
  for (const std::string& line : lines) joined += (joined.empty() ? "" : " | ") + line;
  return joined;
}

// Whether the program has chosen this picture, such as an item, an avatar or a gun. Other pictures
// are not recorded: those that a layout names are always there, and those in public/ are frames.
bool isChosen(const std::string& picture) {
  static const std::set<std::string> layoutWords = [] {
    std::set<std::string> names;
    for (const auto& file : std::filesystem::recursive_directory_iterator("module"))
      if (file.path().extension() == ".layout") {
        std::ifstream layout(file.path());
        for (std::string word; layout >> word;) names.insert(word);
      }
    return names;
  }();
  return picture.starts_with("Items/") ||
         (!layoutWords.contains(picture) && !picture.starts_with("public/"));
}

bool isFigure(const Node& node) {
  return dynamic_cast<const Skeleton*>(&node) || dynamic_cast<const Particles*>(&node);
}
// Whether the children of a node are skipped. A reel, for example, also has pictures that can't be
// seen.
bool skipsChildren(const Node& node) {
  return isFigure(node) || dynamic_cast<const RichText*>(&node) || typeid(node) == typeid(ClipNode);
}

std::string textOf(const Node& node) {
  constexpr size_t kMaxLetters = 40;
  const std::string text = node.describeSelf();
  if (isFigure(node) || dynamic_cast<const Sprite*>(&node))
    return !text.empty() && isChosen(text) ? "<" + text + ">" : "";
  const std::u32string letters = decodeUtf8(replaceAll(text, "\n", " "));
  return letters.size() > kMaxLetters ? encodeUtf8(letters.substr(0, kMaxLetters)) + "…"
                                      : encodeUtf8(letters);
}

// Whether a text has a duration, such as "剩余2天23时59分". Its minutes change too, but not always
// within the second that unchangedTexts() waits.
bool isDuration(const std::string& text) {
  static const std::regex duration("[0-9](小时|时|分钟|秒|天[0-9])");
  return std::regex_search(text, duration);
}

// Collects the texts in the order of the tree. It skips texts that a child repeats, and nodes
// outside the clipping node around them, unless this is a list. It also skips rooms, which change
// by themselves.
void collect(const Node& node, const std::string& parentText, const Node* window, Texts& texts) {
  if (!isItselfVisible(node) || dynamic_cast<const VQMatchView*>(&node)) return;
  const std::string text = textOf(node);
  const bool isSeen = !window || worldBox(*window).contains(worldBox(node).center());
  if (!text.empty() && text != parentText && isSeen && !isDuration(text))
    texts.emplace_back(&node, text);
  if (skipsChildren(node)) return;
  if (node.isClipping()) window = dynamic_cast<const ScrollView*>(&node) ? nullptr : &node;
  for (const auto& child : node.getChildren()) collect(*child, text, window, texts);
}
Texts textsOn(const Node& node) {
  Texts texts;
  collect(node, "", nullptr, texts);
  return texts;
}

// The texts that are still the same a second later, at the same horizontal position.
Texts unchangedTexts(const Node& root) {
  const auto textAndX = [](const auto& text) {
    return std::pair(text.second, std::lround(text.first->convertToWorldSpace({}).x));
  };
  std::set<std::pair<std::string, long>> previousTexts;
  for (const auto& text : textsOn(root)) previousTexts.insert(textAndX(text));
  director().step(1);
  Texts texts = textsOn(root);
  std::erase_if(texts, [&](const auto& text) { return !previousTexts.contains(textAndX(text)); });
  return texts;
}

// Joins the texts of a node and its children in one line, unless it would be too long.
Lines print(const Node& node, const Texts& texts, size_t& next) {
  constexpr size_t kWidth = 110;
  Lines lines;
  if (next < texts.size() && texts[next].first == &node) lines.push_back(texts[next++].second);
  for (const auto& child : node.getChildren())
    for (std::string& line : print(*child, texts, next)) lines.push_back(std::move(line));
  size_t width = 0;
  for (const std::string& line : lines) width += line.size() + 3;
  return lines.size() < 2 || width > kWidth ? lines : Lines{join(lines)};
}

Node& scene() { return *director().getRunningScene(); }

}  // namespace

std::string requestText(const std::string& request, const Value& record) {
  std::string line = request;
  for (const Field& field : record.fields()) {
    const bool isPlain = !field.value.isList() && !field.value.isRecord();
    line += " " + std::string(field.name) + "=" +
            (isPlain ? field.value.toText() : toJson(field.value));
  }
  return line;
}

Approved::Approved(GameServer& game) : game_(game) {
  game.onRequest = [this](const std::string& request, const Value& record) {
    if (request == "heart" || request.starts_with("kvor_")) return;  // no button sends these
    sent_.push_back(request == "login" ? request : requestText(request, record));
  };
}

void Approved::opened(const Node& screen) {
  size_t next = 0;
  for (std::string& line : print(screen, unchangedTexts(screen), next))
    lines_.push_back(std::move(line));
}

void Approved::pressing() {
  randomGenerator.seed(1);
  if (Node* tip = findVisible("Toast")) tip->removeFromParent();  // of the previous button
  previousTexts_.clear();
  for (const auto& [node, text] : textsOn(scene())) previousTexts_.insert(text);
  sent_.clear();
}

void Approved::pressed(const std::string& button) {
  Lines newTexts;
  if (const Node* tip = findVisible("Toast"))
    newTexts.push_back(tip->child("Image_bg/Text_text").describeSelf());
  director().step(1);
  for (const auto& [node, text] : unchangedTexts(scene()))
    if (const auto found = previousTexts_.find(text); found != previousTexts_.end())
      previousTexts_.erase(found);
    else
      newTexts.push_back(text);
  if (sent_.empty() && newTexts.empty()) return;
  std::string line = "  " + button + ":";
  for (const std::string& request : sent_) line += " " + request + ";";
  lines_.push_back(line + (newTexts.empty() ? "" : " " + join(newTexts)));
}

void Approved::compare(const std::string& file, const std::string& screen) const {
  if (getenv("MOOD")) return;  // then the servers reply differently
  const std::string path = "test/approved/" + file + ".txt";
  const int lock = open(path.c_str(), O_RDONLY | O_CREAT, 0644);  // other processes may write, too
  flock(lock, LOCK_EX);
  std::map<std::string, Lines> blocks;
  std::ifstream in(path);
  std::string name;
  for (std::string line; std::getline(in, line);)
    if (line.starts_with("== "))
      name = line.substr(3);
    else if (!line.empty())
      blocks[name].push_back(line);
  if (Lines& approved = blocks[screen]; approved != lines_) {
    if (getenv("APPROVE")) {
      approved = lines_;
      std::ofstream out(path);
      for (const auto& [name, lines] : blocks) {
        out << "== " << name << "\n";
        for (const std::string& line : lines) out << line << "\n";
        out << "\n";
      }
    } else {
      ADD_FAILURE() << path
                    << ": the screen has changed. If this is right, run the test with APPROVE=1.\n"
                    << testing::internal::edit_distance::CreateUnifiedDiff(approved, lines_);
    }
  }
  close(lock);
}
