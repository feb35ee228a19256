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
  bool fillsSpace;  // uses all available space if it has no size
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
Ref<Node> makeDefault(const LayoutLine&) {
  return make<T>();
}
template <class T>
Ref<Node> makeWithPicture(const LayoutLine& line) {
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
    {"Node", {false, makeDefault<Node>}},
    {"Panel", {true, makePanel}},
    {"Image",
     {true, [](auto& line) -> Ref<Node> { return make<Sprite>(line.picture(0), line.size); }}},
    {"Swaying", {true, makeWithPicture<Swaying>}},
    {"Label", {false, makeLabel}},
    {"BitmapLabel", {false, makeBitmapLabel}},
    {"RichText", {false, [](auto& line) -> Ref<Node> { return make<RichText>(line.size.width); }}},
    {"Button", {false, makeButton}},
    {"CheckBox",
     {false,
      [](auto& line) -> Ref<Node> { return make<CheckBox>(line.picture(0), line.picture(1)); }}},
    {"Slider", {false, makeSlider}},
    {"TextField", {false, makeTextField}},
    {"LoadingBar", {false, makeWithPicture<LoadingBar>}},
    {"RadialProgress", {false, makeWithPicture<RadialProgress>}},
    {"Skeleton", {false, makeSkeleton}},
    {"Particles", {false, makeWithPicture<Particles>}},
    {"ScrollView", {true, makeDefault<ScrollView>}},
    {"ListView", {true, makeDefault<ListView>}},
    {"PageView", {true, makeDefault<PageView>}},
};

// --- Attributes ---

// The value of an attribute, and its line.
struct AttributeValue {
  const LayoutLine& line;
  const std::string& text;

  bool isOn() const { return text != "false"; }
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
  std::string piece(size_t index) const {
    auto parts = split(text, ",");
    return index < parts.size() ? parts[index] : "";
  }
  Color color(size_t index = 0) const {
    if (auto color = Color::tryParse(piece(index))) return *color;
    throw LayoutError("not a colour: " + piece(index));
  }
  template <class Choice>
  Choice choice(size_t index, const std::map<std::string_view, Choice>& choices) const {
    auto found = choices.find(piece(index));
    if (found == choices.end()) throw LayoutError("unknown value: " + text);
    return found->second;
  }
  // The edges that aren't stretched: one number for all, two for the sides and for top and bottom,
  // or four for left, bottom, right and top. Returns the middle part of the picture.
  Rect caps() const {
    auto edges = readNumbers(text);
    for (size_t i = edges.size(); i < 4; ++i) edges.push_back(edges[i == 1 ? 0 : i - 2]);
    const Size pictureSize = pictures().get(line.picture(0))->size;
    return {edges[0], edges[1], pictureSize.width - edges[0] - edges[2],
            pictureSize.height - edges[1] - edges[3]};
  }
};

// False if the node doesn't have this attribute.
using Setter = std::function<bool(Node&, const AttributeValue&)>;

template <class T>
Setter on(void (*setter)(T&, const AttributeValue&)) {
  return [setter](Node& node, const AttributeValue& value) {
    auto* target = dynamic_cast<T*>(&node);
    if (target) setter(*target, value);
    return bool(target);
  };
}

// For a label and for the caption of a button.
Setter onText(void (*setter)(Label&, const AttributeValue&)) {
  return [setter](Node& node, const AttributeValue& value) {
    auto* button = dynamic_cast<Button*>(&node);
    return on<Label>(setter)(button ? button->caption() : node, value);
  };
}

void setAnchor(Node& node, const AttributeValue& value) {
  static const std::map<std::string_view, Vec2> kSides{
      {"left", {0, 0.5f}}, {"right", {1, 0.5f}}, {"top", {0.5f, 1}}, {"bottom", {0.5f, 0}}};
  auto side = kSides.find(value.text);
  node.setAnchorPoint(side != kSides.end() ? side->second : value.pair());
}

void setFit(Node& node, const AttributeValue& value) {
  for (size_t i = 0; !value.piece(i).empty(); ++i)
    fitToScreen(node,
                value.choice<Fit>(
                    i, {{"top", Fit::Top}, {"middle", Fit::Middle}, {"height", Fit::Height}}));
}

void setAlign(Label& label, const AttributeValue& value) {
  label.setAlign(
      value.choice<Align>(
          0, {{"left", Align::Left}, {"center", Align::Center}, {"right", Align::Right}}),
      value.choice<VerticalAlign>(1, {{"", VerticalAlign::Top},
                                      {"top", VerticalAlign::Top},
                                      {"center", VerticalAlign::Center},
                                      {"bottom", VerticalAlign::Bottom}}));
}

void setDirection(ScrollView& view, const AttributeValue& value) {
  view.setDirection(
      value.choice<ScrollView::Direction>(0, {{"vertical", ScrollView::Direction::Vertical},
                                              {"horizontal", ScrollView::Direction::Horizontal},
                                              {"both", ScrollView::Direction::Both}}));
}

void setFrom(LoadingBar& bar, const AttributeValue& value) {
  bar.setDirection(value.choice<LoadingBar::From>(0, {{"left", LoadingBar::From::Left},
                                                      {"right", LoadingBar::From::Right},
                                                      {"bottom", LoadingBar::From::Bottom}}));
}

// Uses a picture of one pixel in this colour, for example for masks and lines.
void fillImage(Sprite& image, const AttributeValue& value) {
  const Color color = value.color();
  image.setPicture(pictures().fromPixels(&color, 1, 1));
}

// If several rows have the same key, the first one that fits the node is used.
const std::multimap<std::string_view, Setter> kAttributes{
    {"anchor", on<Node>(setAnchor)},
    {"scale",
     on<Node>([](auto& node, auto& value) { node.setScale(value.pair().x, value.pair().y); })},
    {"rotation", on<Node>([](auto& node, auto& value) { node.setRotation(value.number()); })},
    {"opacity", on<Node>([](auto& node, auto& value) { node.setOpacity(int(value.number())); })},
    {"z", on<Node>([](auto& node, auto& value) { node.setLocalZOrder(int(value.number())); })},
    {"tag", on<Node>([](auto& node, auto& value) { node.setTag(int(value.number())); })},
    {"hidden", on<Node>([](auto& node, auto& value) { node.setVisible(!value.isOn()); })},
    {"touch", on<Node>([](auto& node, auto& value) { node.setTouchEnabled(value.isOn()); })},
    {"grey", on<Node>([](auto& node, auto& value) { node.setGrey(value.isOn()); })},
    {"flipx", on<Node>([](auto& node, auto& value) { node.setFlippedX(value.isOn()); })},
    {"flipy", on<Node>([](auto& node, auto& value) { node.setFlippedY(value.isOn()); })},
    {"fit", on<Node>(setFit)},

    {"size", onText([](auto& label, auto& value) { label.setFontSize(value.number()); })},
    {"size", on<TextField>([](auto& field, auto& value) { field.setFontSize(value.number()); })},
    {"color", onText([](auto& label, auto& value) { label.setTextColor(value.color()); })},
    {"color", on<TextField>([](auto& field, auto& value) { field.setTextColor(value.color()); })},
    {"color", on<Node>([](auto& node, auto& value) { node.setColor(value.color()); })},
    {"font", onText([](auto& label, auto& value) { label.setFont(value.text); })},
    {"outline", onText([](auto& label, auto& value) {
       label.setOutline(value.color(), float(toNumber(value.piece(1), 1)));
     })},
    {"shadow", onText([](auto& label, auto& value) {
       label.setShadow(value.color(),
                       {float(toNumber(value.piece(1), 2)), float(toNumber(value.piece(2), -2))});
     })},
    {"align", onText(setAlign)},
    {"ellipsis", onText([](auto& label, auto& value) { label.setEllipsis(value.isOn()); })},
    {"spacing", onText([](auto& label, auto& value) { label.setLineSpacing(value.number()); })},
    // These are read when the node or its children are created.
    {"cell", on<BitmapLabel>([](auto&, auto&) {})},
    {"first", on<BitmapLabel>([](auto&, auto&) {})},
    {"full", on<Node>([](auto&, auto&) {})},
    {"inside", on<Node>([](auto&, auto&) {})},
    {"caption", on<Node>([](auto&, auto&) {})},
    {"tinted", on<Node>([](auto&, auto&) {})},
    {"tint", on<Node>([](auto&, auto&) {})},
    {"password", on<TextField>([](auto& field, auto& value) { field.setPassword(value.isOn()); })},
    {"wrap", on<TextField>([](auto& field, auto& value) { field.setWrapping(value.isOn()); })},
    {"max",
     on<TextField>([](auto& field, auto& value) { field.setMaxLength(int(value.number())); })},

    {"fill", on<Sprite>(fillImage)},
    {"fill", on<Panel>([](auto& panel, auto& value) {
       panel.setFill(value.color(), value.color(value.piece(1).empty() ? 0 : 1));
     })},
    {"clip", on<Panel>([](auto& panel, auto& value) { panel.setClipping(value.isOn()); })},
    {"swells", on<Panel>([](auto& panel, auto& value) { panel.setGrowAnimation(value.isOn()); })},
    {"tiled", on<Sprite>([](auto& image, auto& value) { image.setTiled(value.isOn()); })},
    {"glow", on<Sprite>([](auto& image, auto& value) {
       image.setBlend(value.isOn() ? Blend::Add : Blend::Normal);
     })},
    {"sway", on<Swaying>([](auto& image, auto& value) { image.setSway(value.number()); })},
    {"caps", on<Sprite>([](auto& image, auto& value) { image.setCaps(value.caps()); })},
    {"caps", on<Button>([](auto& button, auto& value) { button.setCaps(value.caps()); })},
    {"caps", on<LoadingBar>([](auto& bar, auto& value) { bar.setCaps(value.caps()); })},
    {"caps", on<Slider>([](auto& slider, auto& value) { slider.setCaps(value.caps()); })},
    {"caps", on<Panel>([](auto& panel, auto& value) {
       panel.setBackground(value.line.picture(0), value.caps());
     })},
    {"caps", on<TextField>([](auto& field, auto& value) {
       field.setBackground(value.line.picture(0), value.caps());
     })},

    {"zoom", on<Control>([](auto& control, auto& value) { control.setPressZoom(value.number()); })},
    {"enabled", on<Control>([](auto& control, auto& value) { control.setEnabled(value.isOn()); })},
    {"bright", on<Control>([](auto& control, auto& value) { control.setBright(value.isOn()); })},
    {"selected", on<CheckBox>([](auto& box, auto& value) { box.setSelected(value.isOn()); })},
    {"percent", on<Progress>([](auto& bar, auto& value) { bar.setPercent(value.number()); })},
    {"percent", on<Slider>([](auto& slider, auto& value) { slider.setPercent(value.number()); })},
    {"from", on<LoadingBar>(setFrom)},

    {"direction", on<ScrollView>(setDirection)},
    {"inner", on<ScrollView>([](auto& view, auto& value) { view.setInnerSize(value.size()); })},
    {"bounce", on<ScrollView>([](auto& view, auto& value) { view.setBounce(value.isOn()); })},
    {"margin", on<ListView>([](auto& list, auto& value) { list.setMargin(value.number()); })},
};

}  // namespace

bool isLayoutKind(std::string_view kind) { return kKinds.contains(kind); }

Ref<Node> makeLayoutNode(const LayoutLine& line, Size space) {
  auto kind = kKinds.find(line.kind);
  if (kind == kKinds.end()) throw LayoutError("unknown kind of node: " + line.kind);
  auto node = kind->second.make(line);
  if (line.size != Size{})
    node->setContentSize(line.size);
  else if (line.attribute("full") == "true" || (kind->second.fillsSpace && line.pictures.empty()))
    node->setContentSize(space);
  else if (kind->second.fillsSpace)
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
