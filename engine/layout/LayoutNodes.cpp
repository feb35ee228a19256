#include "engine/layout/LayoutNodes.h"

#include <functional>
#include <map>

#include "engine/anim/Particles.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/Text.h"
#include "engine/draw/Swaying.h"
#include "engine/layout/Layout.h"
#include "engine/ui/Widgets.h"

namespace {

// --- Kinds ---

struct Kind {
  bool fills;  // uses all available space if it has no size
  Ref<Node> (*make)(const LayoutLine&);
};

Ref<Node> makePanel(const LayoutLine& line) {
  auto panel = make<Panel>();
  if (!line.pictures.empty()) panel->setBackground(line.picture(0));
  return panel;
}

Ref<Node> makeSlider(const LayoutLine& line) {
  auto slider = make<Slider>();
  slider->setPictures(line.picture(0), line.picture(1), line.picture(2));
  return slider;
}

Ref<Node> makeTextField(const LayoutLine& line) {
  auto field = make<TextField>(line.text);
  if (!line.pictures.empty()) field->setBackground(line.picture(0));
  return field;
}

Ref<Node> makeButton(const LayoutLine& line) {
  auto button = make<Button>(line.picture(0), line.picture(1), line.picture(2));
  button->setText(line.text);
  return button;
}

// A bitmap font, or a picture cut into cells: digits.png cell=20x30 first=0
Ref<Node> makeBitmapLabel(const LayoutLine& line) {
  auto cell = readSize(line.attribute("cell"));
  if (!cell) return make<BitmapLabel>(line.picture(0), line.text);
  const auto first = line.attribute("first");
  return make<BitmapLabel>(line.picture(0), *cell, first.empty() ? '0' : first[0], line.text);
}

template <class T>
Ref<Node> makePlain(const LayoutLine&) {
  return make<T>();
}
template <class T>
Ref<Node> makePictured(const LayoutLine& line) {
  return make<T>(line.picture(0));
}

Ref<Node> makeSkeleton(const LayoutLine& line) {
  auto skeleton = make<Skeleton>(line.picture(0));
  skeleton->play();
  return skeleton;
}

// Texts are light, with a dark outline that makes them readable on any background. A line can
// change both.
Ref<Node> makeLabel(const LayoutLine& line) {
  auto label = make<Label>(line.text);
  label->setOutline({4, 16, 44}, 2);
  return label;
}

const std::map<std::string_view, Kind> kKinds{
    {"Node", {false, makePlain<Node>}},
    {"Panel", {true, makePanel}},
    {"Image",
     {true, [](auto& line) -> Ref<Node> { return make<Sprite>(line.picture(0), line.size); }}},
    {"Swaying", {true, makePictured<Swaying>}},
    {"Label", {false, makeLabel}},
    {"BitmapLabel", {false, makeBitmapLabel}},
    {"RichText", {false, [](auto& line) -> Ref<Node> { return make<RichText>(line.size.width); }}},
    {"Button", {false, makeButton}},
    {"CheckBox",
     {false,
      [](auto& line) -> Ref<Node> { return make<CheckBox>(line.picture(0), line.picture(1)); }}},
    {"Slider", {false, makeSlider}},
    {"TextField", {false, makeTextField}},
    {"LoadingBar", {false, makePictured<LoadingBar>}},
    {"RadialProgress", {false, makePictured<RadialProgress>}},
    {"Skeleton", {false, makeSkeleton}},
    {"Particles", {false, makePictured<Particles>}},
    {"ScrollView", {true, makePlain<ScrollView>}},
    {"ListView", {true, makePlain<ListView>}},
    {"PageView", {true, makePlain<PageView>}},
};

// --- Attributes ---

// The value of an attribute, and its line.
struct Given {
  const LayoutLine& line;
  const std::string& text;

  bool on() const { return text != "false"; }
  float number() const { return readNumbers(text)[0]; }
  // Two numbers, or one for both.
  Vec2 pair() const {
    auto numbers = readNumbers(text);
    return {numbers.front(), numbers.back()};
  }
  Size size() const {
    if (auto size = readSize(text)) return *size;
    throw LayoutError("not a size: " + text);
  }
  // The parts between commas; "" if there is no such part.
  std::string part(size_t index) const {
    auto parts = split(text, ",");
    return index < parts.size() ? parts[index] : "";
  }
  Color color(size_t index = 0) const {
    if (auto color = Color::tryParse(part(index))) return *color;
    throw LayoutError("not a colour: " + part(index));
  }
  template <class Choice>
  Choice one(size_t index, const std::map<std::string_view, Choice>& choices) const {
    auto found = choices.find(part(index));
    if (found == choices.end()) throw LayoutError("unknown value: " + text);
    return found->second;
  }
  // The edges that aren't stretched: one number for all, two for the sides and for top and bottom,
  // or four for left, bottom, right and top. Returns the middle part of the picture.
  Rect caps() const {
    auto edges = readNumbers(text);
    for (size_t i = edges.size(); i < 4; ++i) edges.push_back(edges[i == 1 ? 0 : i - 2]);
    const Size whole = pictures().get(line.picture(0))->size;
    return {edges[0], edges[1], whole.width - edges[0] - edges[2],
            whole.height - edges[1] - edges[3]};
  }
};

// False if the node doesn't have this attribute.
using Setter = std::function<bool(Node&, const Given&)>;

template <class T>
Setter on(void (*set)(T&, const Given&)) {
  return [set](Node& node, const Given& given) {
    auto* fitting = dynamic_cast<T*>(&node);
    if (fitting) set(*fitting, given);
    return bool(fitting);
  };
}

// For a label and for the caption of a button.
Setter onText(void (*set)(Label&, const Given&)) {
  return [set](Node& node, const Given& given) {
    auto* button = dynamic_cast<Button*>(&node);
    return on<Label>(set)(button ? button->caption() : node, given);
  };
}

void setAnchor(Node& node, const Given& given) {
  static const std::map<std::string_view, Vec2> kSides{
      {"left", {0, 0.5f}}, {"right", {1, 0.5f}}, {"top", {0.5f, 1}}, {"bottom", {0.5f, 0}}};
  auto side = kSides.find(given.text);
  node.setAnchorPoint(side != kSides.end() ? side->second : given.pair());
}

void setFit(Node& node, const Given& given) {
  for (size_t i = 0; !given.part(i).empty(); ++i)
    fitToScreen(
        node,
        given.one<Fit>(i, {{"top", Fit::Top}, {"middle", Fit::Middle}, {"height", Fit::Height}}));
}

void setAlign(Label& label, const Given& given) {
  label.setAlign(
      given.one<Align>(0,
                       {{"left", Align::Left}, {"center", Align::Center}, {"right", Align::Right}}),
      given.one<VerticalAlign>(1, {{"", VerticalAlign::Top},
                                   {"top", VerticalAlign::Top},
                                   {"center", VerticalAlign::Center},
                                   {"bottom", VerticalAlign::Bottom}}));
}

void setDirection(ScrollView& view, const Given& given) {
  view.setDirection(
      given.one<ScrollView::Direction>(0, {{"vertical", ScrollView::Direction::Vertical},
                                           {"horizontal", ScrollView::Direction::Horizontal},
                                           {"both", ScrollView::Direction::Both}}));
}

void setFrom(LoadingBar& bar, const Given& given) {
  bar.setDirection(given.one<LoadingBar::From>(0, {{"left", LoadingBar::From::Left},
                                                   {"right", LoadingBar::From::Right},
                                                   {"bottom", LoadingBar::From::Bottom}}));
}

// Uses a picture of one pixel in this colour, for example for masks and lines.
void fillImage(Sprite& image, const Given& given) {
  const Color color = given.color();
  image.setPicture(pictures().fromPixels(&color, 1, 1));
}

// If several rows have the same key, the first one that fits the node is used.
const std::multimap<std::string_view, Setter> kAttributes{
    {"anchor", on<Node>(setAnchor)},
    {"scale",
     on<Node>([](auto& node, auto& given) { node.setScale(given.pair().x, given.pair().y); })},
    {"rotation", on<Node>([](auto& node, auto& given) { node.setRotation(given.number()); })},
    {"opacity", on<Node>([](auto& node, auto& given) { node.setOpacity(int(given.number())); })},
    {"z", on<Node>([](auto& node, auto& given) { node.setLocalZOrder(int(given.number())); })},
    {"tag", on<Node>([](auto& node, auto& given) { node.setTag(int(given.number())); })},
    {"hidden", on<Node>([](auto& node, auto& given) { node.setVisible(!given.on()); })},
    {"touch", on<Node>([](auto& node, auto& given) { node.setTouchEnabled(given.on()); })},
    {"grey", on<Node>([](auto& node, auto& given) { node.setGrey(given.on()); })},
    {"flipx", on<Node>([](auto& node, auto& given) { node.setFlippedX(given.on()); })},
    {"flipy", on<Node>([](auto& node, auto& given) { node.setFlippedY(given.on()); })},
    {"fit", on<Node>(setFit)},

    {"size", onText([](auto& label, auto& given) { label.setFontSize(given.number()); })},
    {"size", on<TextField>([](auto& field, auto& given) { field.setFontSize(given.number()); })},
    {"color", onText([](auto& label, auto& given) { label.setTextColor(given.color()); })},
    {"color", on<TextField>([](auto& field, auto& given) { field.setTextColor(given.color()); })},
    {"color", on<Node>([](auto& node, auto& given) { node.setColor(given.color()); })},
    {"font", onText([](auto& label, auto& given) { label.setFont(given.text); })},
    {"outline", onText([](auto& label, auto& given) {
       label.setOutline(given.color(), float(toNumber(given.part(1), 1)));
     })},
    {"shadow", onText([](auto& label, auto& given) {
       label.setShadow(given.color(),
                       {float(toNumber(given.part(1), 2)), float(toNumber(given.part(2), -2))});
     })},
    {"align", onText(setAlign)},
    {"ellipsis", onText([](auto& label, auto& given) { label.setEllipsis(given.on()); })},
    {"spacing", onText([](auto& label, auto& given) { label.setLineSpacing(given.number()); })},
    // These are read when the node or its children are created.
    {"cell", on<BitmapLabel>([](auto&, auto&) {})},
    {"first", on<BitmapLabel>([](auto&, auto&) {})},
    {"full", on<Node>([](auto&, auto&) {})},
    {"inside", on<Node>([](auto&, auto&) {})},
    {"caption", on<Node>([](auto&, auto&) {})},
    {"tinted", on<Node>([](auto&, auto&) {})},
    {"tint", on<Node>([](auto&, auto&) {})},
    {"password", on<TextField>([](auto& field, auto& given) { field.setPassword(given.on()); })},
    {"wrap", on<TextField>([](auto& field, auto& given) { field.setWrapping(given.on()); })},
    {"max",
     on<TextField>([](auto& field, auto& given) { field.setMaxLength(int(given.number())); })},

    {"fill", on<Sprite>(fillImage)},
    {"fill", on<Panel>([](auto& panel, auto& given) {
       panel.setFill(given.color(), given.color(given.part(1).empty() ? 0 : 1));
     })},
    {"clip", on<Panel>([](auto& panel, auto& given) { panel.setClipping(given.on()); })},
    {"swells", on<Panel>([](auto& panel, auto& given) { panel.setGrowAnimation(given.on()); })},
    {"tiled", on<Sprite>([](auto& image, auto& given) { image.setTiled(given.on()); })},
    {"glow", on<Sprite>([](auto& image, auto& given) {
       image.setBlend(given.on() ? Blend::Add : Blend::Normal);
     })},
    {"sway", on<Swaying>([](auto& image, auto& given) { image.setSway(given.number()); })},
    {"caps", on<Sprite>([](auto& image, auto& given) { image.setCaps(given.caps()); })},
    {"caps", on<Button>([](auto& button, auto& given) { button.setCaps(given.caps()); })},
    {"caps", on<LoadingBar>([](auto& bar, auto& given) { bar.setCaps(given.caps()); })},
    {"caps", on<Slider>([](auto& slider, auto& given) { slider.setCaps(given.caps()); })},
    {"caps", on<Panel>([](auto& panel, auto& given) {
       panel.setBackground(given.line.picture(0), given.caps());
     })},
    {"caps", on<TextField>([](auto& field, auto& given) {
       field.setBackground(given.line.picture(0), given.caps());
     })},

    {"zoom", on<Control>([](auto& control, auto& given) { control.setPressZoom(given.number()); })},
    {"enabled", on<Control>([](auto& control, auto& given) { control.setEnabled(given.on()); })},
    {"bright", on<Control>([](auto& control, auto& given) { control.setBright(given.on()); })},
    {"selected", on<CheckBox>([](auto& box, auto& given) { box.setSelected(given.on()); })},
    {"percent", on<Progress>([](auto& bar, auto& given) { bar.setPercent(given.number()); })},
    {"percent", on<Slider>([](auto& slider, auto& given) { slider.setPercent(given.number()); })},
    {"from", on<LoadingBar>(setFrom)},

    {"direction", on<ScrollView>(setDirection)},
    {"inner", on<ScrollView>([](auto& view, auto& given) { view.setInnerSize(given.size()); })},
    {"bounce", on<ScrollView>([](auto& view, auto& given) { view.setBounce(given.on()); })},
    {"margin", on<ListView>([](auto& list, auto& given) { list.setMargin(given.number()); })},
};

}  // namespace

bool isLayoutKind(std::string_view kind) { return kKinds.contains(kind); }

Ref<Node> makeLayoutNode(const LayoutLine& line, Size room) {
  auto kind = kKinds.find(line.kind);
  if (kind == kKinds.end()) throw LayoutError("unknown kind of node: " + line.kind);
  auto node = kind->second.make(line);
  if (line.size != Size{})
    node->setContentSize(line.size);
  else if (line.attribute("full") == "true" || (kind->second.fills && line.pictures.empty()))
    node->setContentSize(room);
  else if (kind->second.fills)
    node->setContentSize(pictures().get(line.picture(0))->size);
  return node;
}

void setLayoutAttribute(Node& node, const LayoutLine& line, const std::string& key,
                        const std::string& value) {
  auto [row, end] = kAttributes.equal_range(key);
  for (; row != end; ++row)
    if (row->second(node, {line, value})) return;
  throw LayoutError(line.kind + " has no attribute \"" + key + "\"");
}
