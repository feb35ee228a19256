/*
 * Creates the node for a layout line and applies its attributes, both by means of tables. One
 * table maps a kind to the function that creates the node, which then gets its size from the line,
 * the available space or its picture. The other maps an attribute to one or more setters, which
 * are tried in order until one fits the class of the node. Sizes are set before attributes are
 * applied, so a setter can change what the creation has set. Unknown kinds, attributes and values
 * throw a LayoutError, which the layout builder logs with the line number before it continues.
 */
#include "engine/layout/LayoutNodes.h"

#include <functional>
#include <map>

#include "engine/core/Text.h"
#include "engine/layout/Layout.h"
#include "engine/layout/Skeleton.h"
#include "engine/node/Particles.h"
#include "engine/node/Swaying.h"
#include "engine/ui/Widgets.h"

namespace {

// --- Kinds ---

struct NodeKind {
  bool fillsSpace;  // uses all available space if it has no size
  // A plain function pointer, so the lambdas in the table can't capture anything. What they need
  // must come from the line.
  Ref<Node> (*make)(const LayoutLine&);
};

Ref<Node> makePanel(const LayoutLine& line) {
  auto panel = make<Panel>();
  // This uses the whole picture. If the line also has "caps", its setter sets the background again
  // with the area that is stretched.
  if (!line.fileNames.empty()) panel->setBackground(line.fileName(0));
  return panel;
}

Ref<Node> makeSlider(const LayoutLine& line) {
  auto slider = make<Slider>();
  // The order of the files in the line decides their roles. fileName() gives "" for those that the
  // line doesn't name.
  slider->setPictures(line.fileName(0), line.fileName(1), line.fileName(2));
  return slider;
}

Ref<Node> makeTextField(const LayoutLine& line) {
  auto field = make<TextField>(line.text);
  if (!line.fileNames.empty()) field->setBackground(line.fileName(0));
  return field;
}

Ref<Node> makeButton(const LayoutLine& line) {
  auto button = make<Button>(line.fileName(0), line.fileName(1), line.fileName(2));
  button->setText(line.text);
  return button;
}

// A bitmap font, or a picture cut into cells: digits.png cell=20x30 first=0
Ref<Node> makeBitmapLabel(const LayoutLine& line) {
  // The cell size selects the constructor, so "cell" and "first" are read here, before attributes
  // are applied. Their rows in kAttributes do nothing, but without them these attributes would be
  // logged as unknown.
  auto cell = readSize(line.attribute("cell"));
  if (!cell) return make<BitmapLabel>(line.fileName(0), line.text);
  const auto firstCharacter = line.attribute("first");
  return make<BitmapLabel>(line.fileName(0), *cell,
                           firstCharacter.empty() ? '0' : firstCharacter[0], line.text);
}

// This and the next template give classes with simple constructors the function signature that
// NodeKind needs.
template <class T>
Ref<Node> makeDefault(const LayoutLine&) {
  return make<T>();
}
template <class T>
Ref<Node> makeFromFile(const LayoutLine& line) {
  return make<T>(line.fileName(0));
}

Ref<Node> makeSkeleton(const LayoutLine& line) {
  auto skeleton = make<Skeleton>(line.fileName(0));
  skeleton->play();
  return skeleton;
}

// Texts are light, with a dark outline that makes them readable on any background. A line can
// change both.
Ref<Node> makeLabel(const LayoutLine& line) {
  auto label = make<Label>(line.text);
  // Set at creation, so that an "outline" attribute, which is applied later, replaces it.
  label->setOutline({4, 16, 44}, 2);
  return label;
}

// A kind in this table takes priority over a layout file of the same name: with the row "Panel", a
// line that starts with Panel doesn't include Panel.layout. The flag of a row matters only for
// lines without a size.
const std::map<std::string_view, NodeKind> kNodeKinds{
    {"Node", {false, makeDefault<Node>}},
    {"Panel", {true, makePanel}},
    {"Image",
     {true, [](auto& line) -> Ref<Node> { return make<Sprite>(line.fileName(0), line.size); }}},
    {"Swaying", {true, makeFromFile<Swaying>}},
    {"Label", {false, makeLabel}},
    {"BitmapLabel", {false, makeBitmapLabel}},
    {"RichText", {false, [](auto& line) -> Ref<Node> { return make<RichText>(line.size.width); }}},
    {"Button", {false, makeButton}},
    {"CheckBox",
     {false,
      [](auto& line) -> Ref<Node> { return make<CheckBox>(line.fileName(0), line.fileName(1)); }}},
    {"Slider", {false, makeSlider}},
    {"TextField", {false, makeTextField}},
    {"LoadingBar", {false, makeFromFile<LoadingBar>}},
    {"RadialProgress", {false, makeFromFile<RadialProgress>}},
    {"Skeleton", {false, makeSkeleton}},
    {"Particles", {false, makeFromFile<Particles>}},
    {"ScrollView", {true, makeDefault<ScrollView>}},
    {"ListView", {true, makeDefault<ListView>}},
    {"PageView", {true, makeDefault<PageView>}},
};

// --- Attributes ---

// The value of an attribute, and its line.
struct AttributeValue {
  // Both members are references, so this object may only be used during the call that applies the
  // attribute.
  const LayoutLine& line;
  const std::string& text;

  // Everything except "false" counts as on, even "0" or an empty text. A flag without a value has
  // the text "true".
  bool isOn() const { return text != "false"; }
  // Further numbers are ignored: "5,7" gives 5.
  float number() const { return readNumbers(text)[0]; }
  // Two numbers, or one for both.
  Vec2 pair() const {
    // "2,3" gives {2, 3}. With "2", front and back are the same number, which gives {2, 2}.
    auto numbers = readNumbers(text);
    return {numbers.front(), numbers.back()};
  }
  Size size() const {
    if (auto size = readSize(text)) return *size;
    throw LayoutError("not a size: " + text);
  }
  // The parts between commas; "" if there is no such part.
  std::string piece(size_t index) const {
    // Missing and empty parts look the same to the caller. setFit() uses this to find the end of
    // its list, and setAlign() to choose a default.
    auto pieces = split(text, ",");
    return index < pieces.size() ? pieces[index] : "";
  }
  Color color(size_t index = 0) const {
    if (auto color = Color::tryParse(piece(index))) return *color;
    throw LayoutError("not a colour: " + piece(index));
  }
  template <class Choice>
  Choice choice(size_t index, const std::map<std::string_view, Choice>& choices) const {
    auto found = choices.find(piece(index));
    // The message shows the whole value, not only the part that is unknown.
    if (found == choices.end()) throw LayoutError("unknown value: " + text);
    return found->second;
  }
  // The edges that aren't stretched: one number for all, two for the sides and for top and bottom,
  // or four for left, bottom, right and top. Returns the middle part of the picture.
  Rect stretchedArea() const {
    auto edges = readNumbers(text);
    // Missing edges are copied from the opposite side, and a missing second one from the first.
    // "10" becomes 10,10,10,10, and "40,20" becomes 40,20,40,20.
    for (size_t i = edges.size(); i < 4; ++i) edges.push_back(edges[i == 1 ? 0 : i - 2]);
    // Only the first picture of the line is measured. If it is 100 x 60, the edges 40,20,40,20
    // leave the area {40, 20, 20, 20}.
    const Size pictureSize = pictures().get(line.fileName(0))->size;
    return {edges[0], edges[1], pictureSize.width - edges[0] - edges[2],
            pictureSize.height - edges[1] - edges[3]};
  }
};

// False if the node doesn't have this attribute.
using AttributeSetter = std::function<bool(Node&, const AttributeValue&)>;

// Turns a function for one class into a setter for nodes in general. If the cast fails, nothing is
// changed, and the returned false lets setLayoutAttribute() try the next row. The cast also
// accepts derived classes, so a row for Node fits all nodes. T is written out at each use, which
// lets a generic lambda convert to the function pointer.
template <class T>
AttributeSetter setter(void (*apply)(T&, const AttributeValue&)) {
  return [apply](Node& node, const AttributeValue& value) {
    auto* target = dynamic_cast<T*>(&node);
    if (target) apply(*target, value);
    return bool(target);
  };
}

// For a label and for the caption of a button.
AttributeSetter textSetter(void (*apply)(Label&, const AttributeValue&)) {
  return [apply](Node& node, const AttributeValue& value) {
    auto* button = dynamic_cast<Button*>(&node);
    // A button is replaced by its caption before the type is tested. For a node that is neither a
    // button nor a label the result is false, so later rows with the same key still get their
    // turn.
    return setter<Label>(apply)(button ? button->caption() : node, value);
  };
}

void setAnchor(Node& node, const AttributeValue& value) {
  static const std::map<std::string_view, Vec2> kSides{
      {"left", {0, 0.5f}}, {"right", {1, 0.5f}}, {"top", {0.5f, 1}}, {"bottom", {0.5f, 0}}};
  // Names are tried first, and other values are read as numbers: "top" gives {0.5, 1}, "0,1" gives
  // {0, 1} and "1" gives {1, 1}. An unknown word throws the error for invalid numbers.
  auto side = kSides.find(value.text);
  node.setAnchorPoint(side != kSides.end() ? side->second : value.pair());
}

void setFit(Node& node, const AttributeValue& value) {
  // Several adaptations can be combined, as in "height,top", and are applied in their order; the
  // first empty part ends the list. They change the position that the node already has, so the
  // position must be set before. On a screen 800 points high, "top" moves the node up by 80 points
  // and "middle" by 40, and "height" scales it by 800 / 720.
  for (size_t i = 0; !value.piece(i).empty(); ++i)
    fitToScreen(node,
                value.choice<Fit>(
                    i, {{"top", Fit::Top}, {"middle", Fit::Middle}, {"height", Fit::Height}}));
}

void setAlign(Label& label, const AttributeValue& value) {
  // The first part is required. The second may be missing, as in "align=center"; its text is then
  // "", which has its own entry and means the top.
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

void setStartSide(LoadingBar& bar, const AttributeValue& value) {
  // Only these three sides are accepted; "from=top" throws a LayoutError.
  bar.setStartSide(
      value.choice<LoadingBar::StartSide>(0, {{"left", LoadingBar::StartSide::Left},
                                              {"right", LoadingBar::StartSide::Right},
                                              {"bottom", LoadingBar::StartSide::Bottom}}));
}

// Uses a picture of one pixel in this colour, for example for masks and lines.
void fillImage(Sprite& image, const AttributeValue& value) {
  const Color color = value.color();
  // This replaces a picture that the line names, because attributes are applied after the node is
  // created.
  image.setPicture(pictures().fromPixels(&color, 1, 1));
}

// If several rows have the same key, the first one that fits the node is used.
const std::multimap<std::string_view, AttributeSetter> kAttributes{
    {"anchor", setter<Node>(setAnchor)},
    {"scale",
     setter<Node>([](auto& node, auto& value) { node.setScale(value.pair().x, value.pair().y); })},
    {"rotation", setter<Node>([](auto& node, auto& value) { node.setRotation(value.number()); })},
    {"opacity",
     setter<Node>([](auto& node, auto& value) { node.setOpacity(int(value.number())); })},
    {"z", setter<Node>([](auto& node, auto& value) { node.setLocalZOrder(int(value.number())); })},
    {"tag", setter<Node>([](auto& node, auto& value) { node.setTag(int(value.number())); })},
    {"hidden", setter<Node>([](auto& node, auto& value) { node.setVisible(!value.isOn()); })},
    {"touch", setter<Node>([](auto& node, auto& value) { node.setTouchEnabled(value.isOn()); })},
    {"grey", setter<Node>([](auto& node, auto& value) { node.setGrey(value.isOn()); })},
    {"flipx", setter<Node>([](auto& node, auto& value) { node.setFlippedX(value.isOn()); })},
    {"flipy", setter<Node>([](auto& node, auto& value) { node.setFlippedY(value.isOn()); })},
    {"fit", setter<Node>(setFit)},

    {"size", textSetter([](auto& label, auto& value) { label.setFontSize(value.number()); })},
    {"size",
     setter<TextField>([](auto& field, auto& value) { field.setFontSize(value.number()); })},
    {"color", textSetter([](auto& label, auto& value) { label.setTextColor(value.color()); })},
    {"color",
     setter<TextField>([](auto& field, auto& value) { field.setTextColor(value.color()); })},
    {"color", setter<Node>([](auto& node, auto& value) { node.setColor(value.color()); })},
    {"font", textSetter([](auto& label, auto& value) { label.setFont(value.text); })},
    {"outline", textSetter([](auto& label, auto& value) {
       // The number after the colour is optional. If it is missing, piece() gives "", and
       // toNumber() has 1 as its fallback.
       label.setOutline(value.color(), float(toNumber(value.piece(1), 1)));
     })},
    {"shadow", textSetter([](auto& label, auto& value) {
       // Two optional numbers follow the colour, with the fallbacks 2 and -2. Each can be left out
       // separately, since they are read by their index.
       label.setShadow(value.color(),
                       {float(toNumber(value.piece(1), 2)), float(toNumber(value.piece(2), -2))});
     })},
    {"align", textSetter(setAlign)},
    {"ellipsis", textSetter([](auto& label, auto& value) { label.setEllipsis(value.isOn()); })},
    {"spacing", textSetter([](auto& label, auto& value) { label.setLineSpacing(value.number()); })},
    // These are read when the node or its children are created.
    {"cell", setter<BitmapLabel>([](auto&, auto&) {})},
    {"first", setter<BitmapLabel>([](auto&, auto&) {})},
    {"full", setter<Node>([](auto&, auto&) {})},
    {"inside", setter<Node>([](auto&, auto&) {})},
    {"caption", setter<Node>([](auto&, auto&) {})},
    {"tinted", setter<Node>([](auto&, auto&) {})},
    {"tint", setter<Node>([](auto&, auto&) {})},
    {"password",
     setter<TextField>([](auto& field, auto& value) { field.setPassword(value.isOn()); })},
    {"wrap", setter<TextField>([](auto& field, auto& value) { field.setWrapping(value.isOn()); })},
    {"max",
     setter<TextField>([](auto& field, auto& value) { field.setMaxLength(int(value.number())); })},

    {"fill", setter<Sprite>(fillImage)},
    {"fill", setter<Panel>([](auto& panel, auto& value) {
       // With one colour, both arguments are the same. A second colour after a comma is used for
       // the second argument.
       panel.setFill(value.color(), value.color(value.piece(1).empty() ? 0 : 1));
     })},
    {"clip", setter<Panel>([](auto& panel, auto& value) { panel.setClipping(value.isOn()); })},
    {"swells",
     setter<Panel>([](auto& panel, auto& value) { panel.setGrowAnimation(value.isOn()); })},
    {"tiled", setter<Sprite>([](auto& image, auto& value) { image.setTiled(value.isOn()); })},
    {"glow", setter<Sprite>([](auto& image, auto& value) {
       // "glow=false" sets the normal blending again, which is useful where an earlier attribute
       // has changed it.
       image.setBlend(value.isOn() ? Blend::Add : Blend::Normal);
     })},
    {"sway",
     setter<Swaying>([](auto& image, auto& value) { image.setSwayDistance(value.number()); })},
    {"caps", setter<Sprite>(
                 [](auto& image, auto& value) { image.setStretchedArea(value.stretchedArea()); })},
    {"caps", setter<Button>([](auto& button, auto& value) {
       // The button gets a single area, measured on its first picture, so its other pictures
       // should have the same size and edges.
       button.setStretchedArea(value.stretchedArea());
     })},
    {"caps", setter<LoadingBar>(
                 [](auto& bar, auto& value) { bar.setStretchedArea(value.stretchedArea()); })},
    {"caps", setter<Slider>([](auto& slider, auto& value) {
       // As for a button, the area comes from the first file of the line.
       slider.setStretchedArea(value.stretchedArea());
     })},
    {"caps", setter<Panel>([](auto& panel, auto& value) {
       // Sets the background for the second time: makePanel() has already set the same picture,
       // but without an area.
       panel.setBackground(value.line.fileName(0), value.stretchedArea());
     })},
    {"caps", setter<TextField>([](auto& field, auto& value) {
       // Like the row for panels, this repeats the call of makeTextField() with the area added.
       field.setBackground(value.line.fileName(0), value.stretchedArea());
     })},

    {"zoom",
     setter<Control>([](auto& control, auto& value) { control.setPressZoom(value.number()); })},
    {"enabled",
     setter<Control>([](auto& control, auto& value) { control.setEnabled(value.isOn()); })},
    {"bright",
     setter<Control>([](auto& control, auto& value) { control.setBright(value.isOn()); })},
    {"selected", setter<CheckBox>([](auto& box, auto& value) { box.setSelected(value.isOn()); })},
    {"percent", setter<Progress>([](auto& bar, auto& value) { bar.setPercent(value.number()); })},
    {"percent",
     setter<Slider>([](auto& slider, auto& value) { slider.setPercent(value.number()); })},
    {"from", setter<LoadingBar>(setStartSide)},

    {"direction", setter<ScrollView>(setDirection)},
    {"inner",
     setter<ScrollView>([](auto& view, auto& value) { view.setMinInnerSize(value.size()); })},
    {"bounce", setter<ScrollView>([](auto& view, auto& value) { view.setBounce(value.isOn()); })},
    {"margin", setter<ListView>([](auto& list, auto& value) { list.setMargin(value.number()); })},
};

}  // namespace

// The layout builder asks this before it searches for a layout file with the name of the kind, so
// built-in kinds need no file access.
bool isLayoutKind(std::string_view kind) { return kNodeKinds.contains(kind); }

Ref<Node> makeLayoutNode(const LayoutLine& line, Size availableSize) {
  auto kind = kNodeKinds.find(line.kind);
  // The caller logs this error and keeps an empty node in place of the unknown one, so that the
  // children of the line still have a parent.
  if (kind == kNodeKinds.end()) throw LayoutError("unknown kind of node: " + line.kind);
  auto node = kind->second.make(line);
  // A size in the line has priority. Negative sizes are already resolved by the caller: -40x50 in
  // a space 300 wide arrives as 260x50. Only 0x0 counts as no size, so 0x30 is used as it is. Next
  // come "full" and space-filling kinds without a picture, which take the available space. A
  // space-filling kind with a picture takes the picture's size: an Image of 64 x 32 gets 64 x 32.
  // Other nodes keep the size they were created with.
  if (line.size != Size{})
    node->setContentSize(line.size);
  else if (line.attribute("full") == "true" || (kind->second.fillsSpace && line.fileNames.empty()))
    node->setContentSize(availableSize);
  else if (kind->second.fillsSpace)
    node->setContentSize(pictures().get(line.fileName(0))->size);
  return node;
}

void setLayoutAttribute(Node& node, const LayoutLine& line, const std::string& key,
                        const std::string& value) {
  // A multimap keeps rows with equal keys in the order in which they were inserted, so the order
  // in the table is the order of the attempts. A row for a general class must come after those for
  // special ones: if the Node row of "color" were first, labels and text fields would not reach
  // their own.
  auto [row, end] = kAttributes.equal_range(key);
  for (; row != end; ++row)
    if (row->second(node, {line, value})) return;
  // Reached for an unknown key and also for a known one that doesn't fit this class, such as
  // "margin" on a Label.
  throw LayoutError(line.kind + " has no attribute \"" + key + "\"");
}
