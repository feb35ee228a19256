/*
 * Builds an SVG text for a picture from nothing but its name and size. The name is matched against
 * a table of words to get a kind, which decides the shape, the colours and whether a short label
 * is drawn. placeholderSvg() writes the gradients first, and the shapes of svgContent() then refer
 * to them by id. Labels are drawn as outlines from the font, so the SVG contains no text elements.
 */
#include "engine/draw/Placeholder.h"

#include "engine/core/Text.h"
#include "engine/draw/Font.h"

namespace {

enum class Kind { Box, Button, Background, Mask, Glow, Text, Icon };

// The first rule with a word of the picture's name is used. "_" is the start or end of a word.
struct KindRule {
  Kind kind;
  Size defaultSize;
  std::vector<std::string_view> words;
};
// The order of the rules matters: "btn_bg" is a button, as that rule comes before the backgrounds.
// Words without "_" are also found inside longer ones, so "base" matches "database".
const std::vector<KindRule>& kindRules() {
  static const std::vector<KindRule> rules{
      {Kind::Button, {160, 60}, {"btn", "button", "anniu", "_but_", "_an_", "_tab"}},
      {Kind::Mask, {1280, 720}, {"mask", "black", "shade"}},
      {Kind::Glow, {200, 200}, {"light", "guang", "glow", "flash", "shine", "halo"}},
      {Kind::Text, {200, 50}, {"title", "txt", "text", "word", "font", "_zi_"}},
      {Kind::Background,
       {640, 400},
       {"bg", "di_", "back", "base", "frame", "panel", "kuang", "progress", "_bar", "line"}},
      {Kind::Icon, {80, 80}, {"icon", "items_", "head", "avatar"}},
  };
  return rules;
}

// "ui/btn_ok.png" gives "btn_ok"; without a dot the whole file name stays. The result is a view
// into the name, which has to outlive it.
std::string_view stemOf(std::string_view name) {
  name = name.substr(name.rfind('/') + 1);  // npos + 1 is 0
  return name.substr(0, name.rfind('.'));
}

const KindRule* findRule(std::string_view name) {
  // The added "_" let a rule such as "_an_" match at either end of the name. Digits become "_"
  // too: "an1.png" turns into "_an__" and is still a button.
  auto normalizedName = textf("_%s_", lower(stemOf(name)).c_str());
  for (char& c : normalizedName)
    if (c < 'a' || c > 'z') c = '_';
  for (auto& rule : kindRules())
    for (auto word : rule.words)
      if (normalizedName.find(word) != normalizedName.npos) return &rule;
  return nullptr;
}

Kind kindOf(std::string_view name, Size size) {
  if (auto* rule = findRule(name)) return rule->kind;
  // Without a rule the shape decides: 80 x 80 is an icon, 200 x 200 is too wide for one and
  // becomes a box.
  float ratio = size.width / size.height;
  return size.width <= 160 && ratio > 0.7f && ratio < 1.4f ? Kind::Icon : Kind::Box;
}

// A byte of a non-ASCII character. Chinese words in a name are always meaningful.
bool isNonAscii(char c) { return uint8_t(c) >= 0x80; }

// The meaningful part of a name: "queding" for "picV212_game_btn_queding", nothing for "btny3-1".
std::string shortName(std::string_view name) {
  static const std::vector<std::string_view> ignoredPrefixes{
      "btn", "img", "image", "icon", "txt", "title", "font", "gray", "pic", "new"};
  // This searches the whole name, folders included, before any piece is looked at.
  if (lower(name).find("close") != std::string::npos) return "×";
  std::string result;
  for (auto& piece : split(replaceAll(std::string(stemOf(name)), "-", "_"), "_")) {
    std::string_view word = piece;
    // Each prefix is tried once, in the order of the list. So "btnimage" loses both and leaves
    // nothing, but "newbtn" loses only "new", because "btn" had its turn before.
    for (auto prefix : ignoredPrefixes)
      if (lower(word).starts_with(prefix)) word.remove_prefix(prefix.size());
    auto letterCount =
        std::ranges::count_if(word, [](char c) { return isalpha(uint8_t(c)) || isNonAscii(c); });
    // Later pieces replace earlier ones, so the last one with two letters wins. Bytes are counted,
    // so a single Chinese character is enough.
    if (letterCount >= 2) result = word;
  }
  return result;
}

std::string initials(std::string_view name) {
  // Cuts bytes, not characters: common Chinese characters take three bytes in UTF-8, and a shorter
  // cut would leave a broken one.
  if (auto word = shortName(name); !word.empty())
    return upper(word.substr(0, isNonAscii(word[0]) ? 3 : 2));  // one character in Chinese
  auto stem = stemOf(name);  // often a number: its end distinguishes it from similar names
  // "12345" gives "45". The minimum keeps the start from wrapping below zero for a stem of one
  // character or none.
  return upper(stem.substr(stem.size() - std::min<size_t>(2, stem.size())));
}

// The colours of a gradient. They depend on the name, but not on numbers in it, so all frames of an
// animation look the same.
struct Gradient {
  std::string topColor, bottomColor;
};
Gradient gradientOf(std::string_view name, Kind kind) {
  if (lower(name).find("gray") != std::string::npos) return {"#8d9aa5", "#5f6b76"};
  uint32_t hash = 2166136261u;
  for (char c : stemOf(name))
    if (!isdigit(uint8_t(c))) hash = (hash ^ uint8_t(c)) * 16777619u;
  // Different bits of the hash give a brightness from -8 to 7 and a greenness from -3 to 4.
  int brightness = int(hash >> 8 & 15) - 8, greenness = int(hash >> 16 & 7) - 3;
  auto variedColor = [&](int r, int g, int b) {
    // Each channel has to stay within 0 to 255 to fit two hex digits. The base colours below leave
    // enough margin: the lowest red is 12 - 4 = 8.
    return textf("#%02x%02x%02x", r + brightness / 2, g + brightness + greenness, b + brightness);
  };
  if (kind == Kind::Button) return {variedColor(84, 172, 220), variedColor(30, 98, 152)};
  if (kind == Kind::Background) return {variedColor(26, 74, 110), variedColor(12, 42, 70)};
  return {variedColor(62, 128, 170), variedColor(26, 76, 116)};
}

std::string centredText(const std::string& text, Size size, float maxFontSize,
                        const char* attributes) {
  auto characters = decodeUtf8(text);
  auto& font = fonts().get();
  float relativeTextWidth = 0;
  for (auto character : characters) relativeTextWidth += font.relativeWidth(character);
  // Covers an empty label, and keeps the next step from dividing by zero.
  if (relativeTextWidth == 0) return {};
  // The tightest of three limits wins. A label of relative width 2 on a 160 x 60 button gets
  // min(24, 37.2, 57.6) = 24.
  float fontSize =
      std::min({maxFontSize, size.height * 0.62f, size.width * 0.72f / relativeTextWidth});
  if (fontSize < 10) return {};  // too small to read
  // y points down in SVG: the line is centred on the middle of the box, and the baseline lies
  // above its lower edge.
  Vec2 baselineStart{
      (size.width - relativeTextWidth * fontSize) / 2,
      size.height / 2 + fontSize * (Font::kRelativeLineHeight / 2 - Font::kRelativeBaseline)};
  return textf("<path %s d='%s'/>", attributes,
               font.svgPathData(characters, baselineStart, fontSize).c_str());
}

std::string roundedBox(Size size, float radius, float borderOpacity) {
  // Half of the 1.5 wide stroke lies outside the rectangle, so the inset of 1 keeps the border
  // within the picture.
  return textf(
      "<rect x='1' y='1' width='%.2f' height='%.2f' rx='%.2f' fill='url(#sea)' "
      "stroke='#a9d8ee' stroke-width='1.5' stroke-opacity='%.2f'/>",
      std::max(size.width - 2, 1.f), std::max(size.height - 2, 1.f), radius, borderOpacity);
}

std::string plainBox(Size size, const char* attributes) {
  return textf("<rect width='%.2f' height='%.2f' %s/>", size.width, size.height, attributes);
}

std::string svgContent(std::string_view name, Size size) {
  constexpr auto kTextFillAttribute = "fill='#e3f3fc'";
  const float shortSide = std::min(size.width, size.height);
  const auto kind = kindOf(name, size);
  switch (kind) {
    case Kind::Mask:
      return plainBox(size, "fill='#000' fill-opacity='0.7'");
    case Kind::Glow:
      return plainBox(size, "fill='url(#glow)'");
    case Kind::Text:
      // No box behind it: a name without a meaningful part, such as "title.png", gives an empty
      // picture.
      return centredText(shortName(name), size, 40, "fill='#ffe6a8'");
    case Kind::Background:
      // Wide backgrounds fill the picture to its edges, without border or round corners.
      if (size.width >= 1000) return plainBox(size, "fill='url(#sea)'");
      return roundedBox(size, std::min(14.f, shortSide * 0.2f), 0.35f);
    case Kind::Button:
      return roundedBox(size, std::min(16.f, shortSide * 0.3f), 0.9f) +
             centredText(shortName(name), size, 24, "fill='#fff'");
    case Kind::Icon:
      return roundedBox(size, shortSide * 0.22f, 0.6f) +
             centredText(initials(name), size, shortSide * 0.42f, kTextFillAttribute);
    case Kind::Box:
      return roundedBox(size, std::min(12.f, shortSide * 0.2f), 0.6f) +
             centredText(shortName(name), size, 20, kTextFillAttribute);
  }
  return {};
}

}  // namespace

Size defaultPlaceholderSize(std::string_view name) {
  // Asks for the rule directly, since kindOf() would need the size that is wanted here.
  auto* rule = findRule(name);
  return rule ? rule->defaultSize : Size{100, 100};
}

std::string placeholderSvg(std::string_view name, Size size) {
  auto gradient = gradientOf(name, kindOf(name, size));
  // Percent signs are doubled only inside this format. The content is appended afterwards and
  // isn't formatted again.
  return textf(R"(<svg xmlns='http://www.w3.org/2000/svg' width='%.2f' height='%.2f'>
<linearGradient id='sea' x1='0%%' y1='0%%' x2='0%%' y2='100%%'>
<stop offset='0' stop-color='%s'/><stop offset='1' stop-color='%s'/></linearGradient>
<radialGradient id='glow'><stop offset='0' stop-color='#d8f4ff' stop-opacity='0.75'/>
<stop offset='1' stop-color='#7fc8ee' stop-opacity='0'/></radialGradient>)",
               size.width, size.height, gradient.topColor.c_str(), gradient.bottomColor.c_str()) +
         svgContent(name, size) + "</svg>";
}
