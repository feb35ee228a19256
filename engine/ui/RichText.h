// A text with several colours and sizes, and with pictures and nodes between the words. It wraps at
// its width: between Chinese characters, and at spaces in Latin text. Its size is updated whenever
// something is added.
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

  explicit RichText(float width = 0);  // 0: doesn't wrap

  void setWidth(float width);
  void setAlign(Align align);
  void addText(std::string_view text, const Style& style);  // "\n" breaks the line
  void addPicture(std::string_view picture, Size size = {});
  void addNode(Ref<Node> node);
  void clear();
  // Calls 'add', and then arranges everything that it has added in one step.
  void fill(const std::function<void()>& add);

  std::string describeSelf() const override;

 protected:
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  struct Run {
    std::u32string text;
    Style style;
    Ref<Node> node;  // instead of a text
  };
  void arrange();

  std::vector<Run> runs_;
  float width_;
  bool isFilling_ = false;
  Align align_ = Align::Left;
};
