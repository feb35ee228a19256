// Text of several colours and sizes, with pictures and nodes between the words. Wraps at its width,
// between Chinese characters and at the spaces of Latin text; its size is right as soon as a run is
// added.
#pragma once

#include "engine/draw/Label.h"

class RichText : public Node {
 public:
  struct Style {
    Color color;
    float fontSize = 24;
    Color outline;
    float outlineWidth = 0;
  };

  explicit RichText(float width = 0);  // 0: one line, as wide as it gets

  void setWidth(float width);
  void setAlign(Align align);
  void addText(std::string_view text, const Style& style);  // "\n" breaks the line
  void addPicture(std::string_view picture, Size size = {});
  void addNode(Ref<Node> node);
  void clear();
  // Arranges once for all that the call adds, not with each run.
  void fill(const std::function<void()>& add);

  std::string describeSelf() const override;

 protected:
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  struct Run {
    std::u32string text;
    Style style;
    Ref<Node> node;  // in place of a text
  };
  void arrange();

  std::vector<Run> runs_;
  float width_;
  bool filling_ = false;
  Align align_ = Align::Left;
};
