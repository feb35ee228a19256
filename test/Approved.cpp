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

#include "engine/core/Text.h"
#include "engine/file/Json.h"
#include "engine/layout/Skeleton.h"
#include "engine/node/Clip.h"
#include "engine/node/Particles.h"
#include "engine/node/Sprite.h"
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
bool isChosenByProgram(const std::string& picture) {
  static const std::set<std::string> layoutWords = [] {
    std::set<std::string> words;
    for (const auto& file : std::filesystem::recursive_directory_iterator("module"))
      if (file.path().extension() == ".layout") {
        std::ifstream layout(file.path());
        for (std::string word; layout >> word;) words.insert(word);
      }
    return words;
  }();
  return picture.starts_with("Items/") ||
         (!layoutWords.contains(picture) && !picture.starts_with("public/"));
}

bool isAnimation(const Node& node) {
  return dynamic_cast<const Skeleton*>(&node) || dynamic_cast<const Particles*>(&node);
}
// Whether the children of a node are skipped. A reel, for example, also has pictures that can't be
// seen.
bool skipsChildren(const Node& node) {
  return isAnimation(node) || dynamic_cast<const RichText*>(&node) ||
         typeid(node) == typeid(ClipNode);
}

std::string textOf(const Node& node) {
  constexpr size_t kMaxLetters = 40;
  const std::string text = node.describeSelf();
  if (isAnimation(node) || dynamic_cast<const Sprite*>(&node))
    return !text.empty() && isChosenByProgram(text) ? "<" + text + ">" : "";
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
void collectTexts(const Node& node, const std::string& parentText, const Node* clippingNode,
                  Texts& texts) {
  if (!isItselfVisible(node) || dynamic_cast<const VQMatchView*>(&node)) return;
  const std::string text = textOf(node);
  const bool isInView = !clippingNode || worldBox(*clippingNode).contains(worldBox(node).center());
  if (!text.empty() && text != parentText && isInView && !isDuration(text))
    texts.emplace_back(&node, text);
  if (skipsChildren(node)) return;
  if (node.isClipping()) clippingNode = dynamic_cast<const ScrollView*>(&node) ? nullptr : &node;
  for (const auto& child : node.getChildren()) collectTexts(*child, text, clippingNode, texts);
}
Texts textsOn(const Node& node) {
  Texts texts;
  collectTexts(node, "", nullptr, texts);
  return texts;
}

// Runs the program for a second, and returns the texts that are still the same, at the same
// horizontal position.
Texts unchangedTexts(const Node& root) {
  const auto textAndX = [](const auto& nodeAndText) {
    return std::pair(nodeAndText.second, std::lround(nodeAndText.first->convertToWorldSpace({}).x));
  };
  std::set<std::pair<std::string, long>> previousTexts;
  for (const auto& nodeAndText : textsOn(root)) previousTexts.insert(textAndX(nodeAndText));
  director().step(1);
  Texts texts = textsOn(root);
  std::erase_if(texts, [&](const auto& nodeAndText) {
    return !previousTexts.contains(textAndX(nodeAndText));
  });
  return texts;
}

// Joins the texts of a node and its children in one line, unless it would be too long.
Lines linesOf(const Node& node, const Texts& texts, size_t& nextTextIndex) {
  constexpr size_t kMaxLineLength = 110;
  Lines lines;
  if (nextTextIndex < texts.size() && texts[nextTextIndex].first == &node)
    lines.push_back(texts[nextTextIndex++].second);
  for (const auto& child : node.getChildren())
    for (std::string& line : linesOf(*child, texts, nextTextIndex))
      lines.push_back(std::move(line));
  size_t lineLength = 0;
  for (const std::string& line : lines) lineLength += line.size() + 3;
  return lines.size() < 2 || lineLength > kMaxLineLength ? lines : Lines{join(lines)};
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
    sentRequests_.push_back(request == "login" ? request : requestText(request, record));
  };
}

void Approved::recordScreen(const Node& screen) {
  size_t nextTextIndex = 0;
  for (std::string& line : linesOf(screen, unchangedTexts(screen), nextTextIndex))
    recordedLines_.push_back(std::move(line));
}

void Approved::preparePress() {
  randomGenerator.seed(1);
  if (Node* tip = findVisible("Toast")) tip->removeFromParent();  // of the previous button
  previousTexts_.clear();
  for (const auto& [node, text] : textsOn(scene())) previousTexts_.insert(text);
  sentRequests_.clear();
}

void Approved::recordPress(const std::string& buttonName) {
  Lines newTexts;
  if (const Node* tip = findVisible("Toast"))
    newTexts.push_back(tip->child("Image_bg/Text_text").describeSelf());
  director().step(1);
  for (const auto& [node, text] : unchangedTexts(scene()))
    if (const auto found = previousTexts_.find(text); found != previousTexts_.end())
      previousTexts_.erase(found);
    else
      newTexts.push_back(text);
  if (sentRequests_.empty() && newTexts.empty()) return;
  std::string line = "  " + buttonName + ":";
  for (const std::string& request : sentRequests_) line += " " + request + ";";
  recordedLines_.push_back(line + (newTexts.empty() ? "" : " " + join(newTexts)));
}

void Approved::compareWithFile(const std::string& fileName, const std::string& screenName) const {
  if (getenv("MOOD")) return;  // then the servers reply differently
  const std::string path = "test/approved/" + fileName + ".txt";
  // Other processes may write, too.
  const int lockedFile = open(path.c_str(), O_RDONLY | O_CREAT, 0644);
  flock(lockedFile, LOCK_EX);
  std::map<std::string, Lines> blocks;
  std::ifstream in(path);
  std::string currentBlockName;
  for (std::string line; std::getline(in, line);)
    if (line.starts_with("== "))
      currentBlockName = line.substr(3);
    else if (!line.empty())
      blocks[currentBlockName].push_back(line);
  if (Lines& approvedLines = blocks[screenName]; approvedLines != recordedLines_) {
    if (getenv("APPROVE")) {
      approvedLines = recordedLines_;
      std::ofstream out(path);
      for (const auto& [blockName, lines] : blocks) {
        out << "== " << blockName << "\n";
        for (const std::string& line : lines) out << line << "\n";
        out << "\n";
      }
    } else {
      ADD_FAILURE() << path
                    << ": the screen has changed. If this is right, run the test with APPROVE=1.\n"
                    << testing::internal::edit_distance::CreateUnifiedDiff(approvedLines,
                                                                           recordedLines_);
    }
  }
  close(lockedFile);
}
