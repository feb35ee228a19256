// A text with several colours and sizes, and with pictures and nodes between the words. It wraps at
// its width: between Chinese characters, and at spaces in Latin text. Its size is updated whenever
// something is added.
#pragma once

#include "engine/node/Label.h"

class RichText : public Node {
 public:
  struct Style {
    Color color;
    float fontSize = 24;
    Color outlineColor;
    float outlineWidth = 0;
  };

  explicit RichText(float width = 0);  // 0: doesn't wrap

  void setWidth(float width);
  void setAlign(Align align);
  void addText(std::string_view text, const Style& style);  // "\n" breaks the line
  void addPicture(std::string_view picture, Size size = {});
  void addNode(Ref<Node> node);
  void clear();
  // Calls 'addContent', and then arranges everything that it has added in one step.
  void addInOneStep(const std::function<void()>& addContent);

  std::string describeSelf() const override;

 protected:
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  struct Piece {
    std::u32string text;
    Style style;
    Ref<Node> node;  // instead of a text
  };
  void arrange();

  std::vector<Piece> pieces_;
  float wrapWidth_;
  bool isAddingContent_ = false;
  Align align_ = Align::Left;
};
